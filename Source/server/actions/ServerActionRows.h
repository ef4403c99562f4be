#pragma once
// Each row converts an event of the simulation to an action for the backend. It specifies the event, the action, and
// how to create the action's record from the event and, if necessary, from the player's simulation.
//
//     const ServerActionRow cMailActions[] = {
//         AddedTo("delete_all_messages", [](const RequestDeleteAllMessages& event) {
//             return JsonObject{{"box_id", event.MessageBoxId}};
//         }),
//         DependsOn("set_name", [](const PlayerNamedEvent& event, MetaSimulation& sim) { … }),
//         HandledBy([](const ModifyGroupIdRequest& event, ServerActionHandler& actions) { … }), // custom handling
//     };
//
// If a server call requests the same action several times with DependsOn, only the last request counts, as for
// "set_name". Actions that do something else each time, such as sending a gift, must be in the list cEachCounts
// (ServerActionHandler.cpp). Otherwise, the earlier gifts are lost.
//
// Each table is defined in the file of its feature, and listed in ServerActionHandler.cpp. In offline play, there is no
// backend, and OfflineServerActions.cpp handles the actions instead. Actions without a handler there are skipped, and
// commands that depend on them fail.
#include "server/actions/ServerActionHandler.h"

namespace Brackwen::Server {

// Creates the event handler of a row. The handler must not outlive `actions`.
using ServerActionRow = std::function<Core::EventHandler(ServerActionHandler& actions)>;

namespace Detail {

template<class T> ServerActionRow HandledBy(void (*handle)(const T& event, ServerActionHandler& actions)) {
    return [handle](ServerActionHandler& actions) -> Core::EventHandler {
        return [handle, &actions](const T& event) { handle(event, actions); };
    };
}

using AddFunction = void (ServerActionHandler::*)(std::string_view action, JsonValue record);

template<class T>
ServerActionRow CreateRow(AddFunction add, std::string_view action, JsonObject (*write)(const T& event)) {
    return [=](ServerActionHandler& actions) -> Core::EventHandler {
        return [=, &actions](const T& event) { (actions.*add)(action, write(event)); };
    };
}
template<class T>
ServerActionRow CreateRow(AddFunction add, std::string_view action,
                          JsonObject (*write)(const T& event, MetaSimulation& sim)) {
    return [=](ServerActionHandler& actions) -> Core::EventHandler {
        return [=, &actions](const T& event) { (actions.*add)(action, write(event, actions.MetaSim())); };
    };
}

} // namespace Detail

template<class Handler> ServerActionRow HandledBy(Handler handle) { return Detail::HandledBy(+handle); }
template<class Write> ServerActionRow AddedTo(std::string_view action, Write write) {
    return Detail::CreateRow(&ServerActionHandler::Add, action, +write);
}
template<class Write> ServerActionRow DependsOn(std::string_view action, Write write) {
    return Detail::CreateRow(&ServerActionHandler::SetDependentAction, action, +write);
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
