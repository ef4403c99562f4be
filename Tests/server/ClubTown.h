#pragma once
// A group of players, and a backend that stores their clubs and performs the actions that the server requests. Each
// player's game has its own copy of the club, which may be outdated. A server-first command that isn't allowed has no
// effect. Any other refusal throws an exception.
//
//     ClubTown town({"42", "43"});
//     town.Do("42", New<ReserveGuildNameCmd>("Aces"));
//     const JsonValue answer = town.Send("43", command);              // to make two players act at the same time,
//     town.Perform("43", answer);                                     // send both commands, then perform both answers
#include "server/GameClient.h"
#include "server/GameService.h"

namespace Brackwen::Server {

class ClubTown {
public:
    static constexpr const char* cBucket = "bucket 5"; // league bucket of all clubs

    explicit ClubTown(std::initializer_list<std::string> players);
    void StartSession(const std::string& player, const JsonObject& data);

    JsonValue Send(const std::string& player, const Ref<ISimCommand>& command);
    void Perform(const std::string& player, const JsonValue& answer);
    void Do(const std::string& player, const Ref<ISimCommand>& command) { Perform(player, Send(player, command)); }

    void Reset(const std::string& player);      // resets the player's state, and starts a new session
    JsonValue Erase(const std::string& player); // returns the actions that the server requests
    void EndClubs() { _groups = {}; }           // simulates the expiry of all clubs

    GameClient& ClientOf(const std::string& player) { return *_clients.At(player); }
    JsonObject ClubOf(const std::string& player) const;    // returns the club as stored by the backend
    std::string Document(const std::string& prefix) const; // returns the first document whose name starts with `prefix`

    std::string lastChat;

private:
    void Fetch(const std::string& player, const JsonObject& requests);
    void ChangeDocuments(const JsonValue& operation);

    GameService _service;
    Dictionary<std::string, std::unique_ptr<GameClient>> _clients;
    Dictionary<std::string, std::string> _clubs; // club ids by player
    JsonObject _groups, _documents;
};

} // namespace Brackwen::Server
