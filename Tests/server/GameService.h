#pragma once
// A minimal service that hosts the server's shared library. It stores the players' states and documents in memory.
//
//     GameService service({{"collect_state", "data"}});
//     service.Create("42");
//     service.StartSession("42");
//     JsonValue answer = service.Send("42", client.TakeBatch());      // a repeated batch gets the same answer
#include "runtime/json/JsonValue.h"

#include <functional>

namespace Brackwen::Server {

using namespace Qz;

class GameService {
public:
    explicit GameService(JsonObject config = {});

    // Calls a function of the library, and returns its answer. Throws if the answer isn't a JSON object.
    static JsonValue Call(const char* entry, const std::vector<std::string>& texts);

    void Create(const std::string& player);
    JsonValue StartSession(const std::string& player, const JsonObject& data = {});
    JsonValue Send(const std::string& player, const std::string& batch);
    // Sends a server-first command. `fetch` names the documents that the command needs.
    JsonValue SendServerFirst(const std::string& player, const std::string& batch, const JsonObject& fetch);

    // Submits the changes that customer support has made on the player's admin page.
    JsonValue Edit(const std::string& player, const JsonValue& submittedPage);

    const std::string& StateOf(const std::string& player) const { return _states.At(player); }
    Dictionary<std::string, JsonValue> documents;

private:
    // Stores the player's new state, unless the answer is an error. Returns the answer.
    JsonValue Store(const std::string& player, JsonValue answer);

    Dictionary<std::string, std::string> _states;
    Dictionary<std::string, JsonValue> _answers; // answers by player and batch
};

} // namespace Brackwen::Server
