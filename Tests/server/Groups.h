#pragma once
// Clubs, as the service around the server keeps them: a JSON object of groups by their ids.
//
//     {"7-9": {"id": "7-9", "name": "Aces", "chat_channel": "chat:7-9", "properties": {…}, "members": {"42": {…}}}}
//
//     const std::string refusal = UpdateGroup(groups, action["data"]);        // empty: it is done
//
// The parameters are those of the server's actions (Source/server/actions/ClubActions.cpp). What is refused changes
// nothing; the reasons are those that the game's screens know.
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Server {

using namespace Qz;

// A name is there before its group has members. Until then it is the player's for some time, or until he takes another.
std::string SetGroupName(JsonObject& groups, const JsonValue& request, const std::string& player, DateTime now);
std::string UpdateGroup(JsonObject& groups, const JsonValue& request);

// Of players and groups. Empty if the name will do.
std::string FindFaultInName(std::string_view name, const JsonValue& limits);

} // namespace Brackwen::Server
