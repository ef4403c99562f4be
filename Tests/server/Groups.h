#pragma once
// Clubs in the format in which the service stores them: a JSON object that maps ids to groups.
//
//     {"7-9": {"id": "7-9", "name": "Aces", "chat_channel": "chat:7-9", "properties": {…}, "members": {"42": {…}}}}
//
//     const std::string refusal = UpdateGroup(groups, action["data"]);        // empty if the request succeeded
//
// Requests have the format of the server's actions (Source/server/actions/ClubActions.cpp). A refused request changes
// nothing. The returned reasons are those for which the game has a message.
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Server {

using namespace Qz;

// Sets the name of a group. Until the group has members, the name is only reserved for the player: for a limited time,
// or until the player reserves another name.
std::string SetGroupName(JsonObject& groups, const JsonValue& request, const std::string& player, DateTime now);
std::string UpdateGroup(JsonObject& groups, const JsonValue& request);

// Returns the reason why the name of a player or group isn't allowed, or an empty string if the name is valid.
std::string FindFaultInName(std::string_view name, const JsonValue& limits);

} // namespace Brackwen::Server
