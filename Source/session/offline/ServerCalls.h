#pragma once
// Runs a player's session and commands on the game's server, like the service around a real one. Before a command runs,
// adds the documents that it needs to the player's state. Afterwards, performs the actions that the command requests
// from other services.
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
    // `documents` contains the documents that `fetch` requests. The client receives them, and those that the command
    // has changed.
    SimResult RunServerFirst(const std::string& state, const std::string& batch, const JsonObject& fetch,
                             const JsonObject& documents) const;

    // Returns the documents for `requests`, such as {"shared_values": {"-1093231": null}, "group": {"type": "guild"}}.
    // The names of shared documents depend on `player`, such as {"qzid": 42, "groups": {"guild": "12"}}.
    using FindShared = std::function<JsonValue(const std::string& name)>;
    using FindOther = std::function<JsonValue(const std::string& kind, const JsonValue& request)>;
    JsonObject Fetch(const JsonObject& requests, const JsonObject& player, const FindShared& shared,
                     const FindOther& other) const;

private:
    SimResult RunServerActions(std::string_view answer) const;
};

} // namespace Brackwen::Client
