#pragma once
// Players, and a backend that keeps their clubs. It performs the actions that the server's answers request. Each
// player's game only knows what it was told of the others. A server-first command that isn't allowed does nothing;
// everything else that is refused throws.
//
//     ClubTown town({"42", "43"});
//     town.Do("42", New<ReserveGuildNameCmd>("Aces"));
//     const JsonValue answer = town.Send("43", command);              // if two players act at the same time,
//     town.Perform("43", answer);                                     // perform the actions of both afterwards
#include "server/GameClient.h"
#include "server/GameService.h"

namespace Brackwen::Server {

class ClubTown {
public:
    static constexpr const char* cBucket = "bucket 5"; // for clubs that play against one another

    explicit ClubTown(std::initializer_list<std::string> players);
    void StartSession(const std::string& player, const JsonObject& data);

    JsonValue Send(const std::string& player, const Ref<ISimCommand>& command);
    void Perform(const std::string& player, const JsonValue& answer);
    void Do(const std::string& player, const Ref<ISimCommand>& command) { Perform(player, Send(player, command)); }

    void Reset(const std::string& player);      // as the customer support does; a new session begins
    JsonValue Erase(const std::string& player); // returns the actions that the server requests
    void EndClubs() { _groups = {}; }           // as if they had expired

    GameClient& Of(const std::string& player) { return *_clients.At(player); }
    JsonObject ClubOf(const std::string& player) const;    // the club as the backend has it
    std::string Document(const std::string& prefix) const; // the first whose name begins with `prefix`

    std::string lastChat;

private:
    void Fetch(const std::string& player, const JsonObject& requests);
    void ChangeDocuments(const JsonValue& operation);

    GameService _service;
    Dictionary<std::string, std::unique_ptr<GameClient>> _clients;
    Dictionary<std::string, std::string> _clubs; // ids, by player
    JsonObject _groups, _documents;
};

} // namespace Brackwen::Server
