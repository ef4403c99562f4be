#pragma once
// Each row turns one event of the simulation into a task for the backend. It says which event, which action, and how to
// write the record from the event and, if needed, from the player's simulation.
//
//     const ServerActionRow cMailActions[] = {
//         AddedTo("delete_all_messages", [](const RequestDeleteAllMessages& event) {
//             return JsonObject{{"box_id", event.MessageBoxId}};
//         }),
//         DependsOn("set_name", [](const PlayerNamedEvent& event, MetaSimulation& sim) { … }),
//         Heard([](const ModifyGroupIdRequest& event, ServerActionHandler& actions) { … }),         // anything else
//     };
//
// Each table is in the file of its feature, and in the list in ServerActionHandler.cpp. Offline there is no backend:
// OfflineServerActions.cpp says what happens instead. Actions that it doesn't name are skipped, and a command that
// depends on one of them fails.
#include "server/actions/ServerActionHandler.h"

namespace Brackwen::Server {

// Creates the event handler of a row. The handler must not outlive `actions`.
using ServerActionRow = std::function<Core::EventHandler(ServerActionHandler& actions)>;

namespace Detail {

template<class T> ServerActionRow Heard(void (*hear)(const T& event, ServerActionHandler& actions)) {
    return [hear](ServerActionHandler& actions) -> Core::EventHandler {
        return [hear, &actions](const T& event) { hear(event, actions); };
    };
}

using Take = void (ServerActionHandler::*)(std::string_view action, JsonValue record);

template<class T> ServerActionRow Written(Take take, std::string_view action, JsonObject (*write)(const T& event)) {
    return [=](ServerActionHandler& actions) -> Core::EventHandler {
        return [=, &actions](const T& event) { (actions.*take)(action, write(event)); };
    };
}
template<class T>
ServerActionRow Written(Take take, std::string_view action, JsonObject (*write)(const T& event, MetaSimulation& sim)) {
    return [=](ServerActionHandler& actions) -> Core::EventHandler {
        return [=, &actions](const T& event) { (actions.*take)(action, write(event, actions.MetaSim())); };
    };
}

} // namespace Detail

template<class Hear> ServerActionRow Heard(Hear hear) { return Detail::Heard(+hear); }
template<class Write> ServerActionRow AddedTo(std::string_view action, Write write) {
    return Detail::Written(&ServerActionHandler::Add, action, +write);
}
template<class Write> ServerActionRow DependsOn(std::string_view action, Write write) {
    return Detail::Written(&ServerActionHandler::SetDependentAction, action, +write);
}

// The tables.
std::span<const ServerActionRow> ClubActions();
std::span<const ServerActionRow> MailActions();
std::span<const ServerActionRow> PlayerActions();
std::span<const ServerActionRow> PurchaseActions();
std::span<const ServerActionRow> ScoreboardActions();
std::span<const ServerActionRow> SharedOperationActions();
std::span<const ServerActionRow> TelemetryActions();

} // namespace Brackwen::Server
