#pragma once
// Clubs, as the service around the server keeps them: a JSON object of groups by their ids.
//
//     {"7-9": {"id": "7-9", "name": "Aces", "chat_channel": "chat:7-9", "properties": {…}, "members": {"42": {…}}}}
//
//     const std::string refusal = UpdateGroup(groups, action["data"]);        // empty if it was done
//
// The parameters are those of the server's actions (Source/server/actions/ClubActions.cpp). Refused requests change
// nothing, and the reasons are those that the game's screens know.
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Server {

using namespace Qz;

// Names a group, which may not have any members yet. Until it has some, the name is only reserved for the player, for
// some time or until the player takes another name.
std::string SetGroupName(JsonObject& groups, const JsonValue& request, const std::string& player, DateTime now);
std::string UpdateGroup(JsonObject& groups, const JsonValue& request);

// Checks the names of players and groups. Returns an empty string if the name is fine.
std::string FindFaultInName(std::string_view name, const JsonValue& limits);

} // namespace Brackwen::Server
