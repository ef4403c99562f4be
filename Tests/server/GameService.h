#pragma once
// A service as players reach it: it loads the server's library, and keeps states and documents in memory.
//
//     GameService service({{"collect_state", "data"}});
//     service.Create("42");
//     service.StartSession("42");
//     JsonValue answer = service.Send("42", client.TakeBatch());      // the same batch again: the same answer
#include "runtime/json/JsonValue.h"

#include <functional>

namespace Brackwen::Server {

using namespace Qz;

class GameService {
public:
    explicit GameService(JsonObject config = {});

    // A function of the library. Its answer is always an object.
    static JsonValue Call(const char* entry, const std::vector<std::string>& texts);

    void Create(const std::string& player);
    JsonValue StartSession(const std::string& player, const JsonObject& data = {});
    JsonValue Send(const std::string& player, const std::string& batch);
    // A command that the server applies first comes with the names of the documents that it needs.
    JsonValue SendServerFirst(const std::string& player, const std::string& batch, const JsonObject& fetch);

    // Submits what customer support fills in on the player's page.
    JsonValue Edit(const std::string& player, const JsonValue& submittedPage);

    const std::string& StateOf(const std::string& player) const { return _states.At(player); }
    Dictionary<std::string, JsonValue> documents;

private:
    // Stores the player's new state, unless the answer is an error. Returns the answer.
    JsonValue Store(const std::string& player, JsonValue answer);

    Dictionary<std::string, std::string> _states;
    Dictionary<std::string, JsonValue> _answers; // by batch
};

} // namespace Brackwen::Server
