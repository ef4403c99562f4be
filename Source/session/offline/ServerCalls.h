#pragma once
// Does the work of a service around the game's server for a player's session and its commands: it puts the documents
// that a command needs into the player's state before the command runs, and does what a call wants from other services
// before the call's answer counts.
//
//     const ServerCalls server{host, actions};
//     SimResult result = server.StartSession("42", state, {{"country", "DE"}, …});
//     result = server.RunServerFirst(state, batch, fetch, documents);
//     if (result.Success()) state = result.Data.As<std::string>();        // result.ResponseMap is for the client
#include "server/ServerHost.h"
#include "session/offline/OfflineServerActions.h"

namespace Brackwen::Client {

struct ServerCalls {
    Server::ServerHost& Host;
    const OfflineServerActions& Actions;

    SimResult StartSession(const std::string& player, const std::string& state, const JsonObject& data) const;
    SimResult RunCommands(const std::string& state, const std::string& batch,
                          const std::string& additionalData = {}) const;
    // `documents` are those that `fetch` asks for. The client gets them, and those that have changed.
    SimResult RunServerFirst(const std::string& state, const std::string& batch, const JsonObject& fetch,
                             const JsonObject& documents) const;

    // The documents for requests such as {"shared_values": {"-1093231": null}, "group": {"type": "guild"}}. Those that
    // players share have names, which depend on the player: {"qzid": 42, "groups": {"guild": "12"}}.
    using FindShared = std::function<JsonValue(const std::string& name)>;
    using FindOther = std::function<JsonValue(const std::string& kind, const JsonValue& request)>;
    JsonObject Fetch(const JsonObject& requests, const JsonObject& player, const FindShared& shared,
                     const FindOther& other) const;

private:
    SimResult DoWhatItWants(std::string_view answer) const;
};

} // namespace Brackwen::Client
