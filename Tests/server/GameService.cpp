#include "server/GameService.h"

#include "runtime/Exception.h"
#include "runtime/io/Base64.h"
#include "server/GameClient.h"
#include "server/GameContent.h"

#include <dlfcn.h>

namespace Brackwen::Server {

// Returns an exported function of the server's library. As in a real service, the library is never unloaded.
static void* FindFunction(const char* entry) {
    void* const library = ::dlopen("./libqz_server.so", RTLD_NOW | RTLD_LOCAL);
    void* const found = library ? ::dlsym(library, entry) : nullptr;
    if (!found) throw IOException(::dlerror());
    return found;
}

JsonValue GameService::Call(const char* entry, const std::vector<std::string>& texts) {
    using C = const char*;
    void* const found = FindFunction(entry);
    const auto text = [&](size_t index) { return texts.at(index).c_str(); };
    char* const answer = [&] {
        switch (texts.size()) {
        case 0: return reinterpret_cast<char* (*)()>(found)();
        case 1: return reinterpret_cast<char* (*)(C)>(found)(text(0));
        case 2: return reinterpret_cast<char* (*)(C, C)>(found)(text(0), text(1));
        case 3: return reinterpret_cast<char* (*)(C, C, C)>(found)(text(0), text(1), text(2));
        default: return reinterpret_cast<char* (*)(C, C, C, C)>(found)(text(0), text(1), text(2), text(3));
        }
    }();
    const std::unique_ptr<char, void (*)(void*)> kept(answer, &std::free);
    return JsonValue::Parse(answer).As<JsonObject>();
}

GameService::GameService(JsonObject config) {
    config.Set("versions", JsonObject{{"serialization", TypeVersions()}});
    config.Set("game_sim", JsonObject{{"logging_level", "Error"}});
    config.Set("enable_debug_session", true);
    const JsonObject data{{"app", EncodeBase64(CompiledContent())}, {"app_staticHash", GameClient::cContent}};
    const JsonValue answer = Call("Init", {JsonValue(config).ToJson(), JsonValue(data).ToJson()});
    if (!answer["error"].IsNull()) throw InvalidOperationException(answer["error"].As<std::string>());
}

JsonValue GameService::Store(const std::string& player, JsonValue answer) {
    if (answer["error"].IsNull()) _states[player] = answer["data"].As<std::string>();
    return answer;
}

void GameService::Create(const std::string& player) {
    const JsonValue answer = Store(player, Call("CreateNewPlayerSaveData", {"FF", player, "{}"}));
    if (!answer["error"].IsNull()) throw InvalidOperationException(answer["error"].As<std::string>());
}

JsonValue GameService::StartSession(const std::string& player, const JsonObject& data) {
    return Store(player, Call("StartSession", {player, StateOf(player), JsonValue(data).ToJson(), ""}));
}

JsonValue GameService::Edit(const std::string& player, const JsonValue& submittedPage) {
    const std::string id = JsonValue(JsonObject{{"qzid", player}}).ToJson();
    return Store(player, Call("ProcessPlayerAdminDataInteraction", {StateOf(player), submittedPage.ToJson(), id}));
}

JsonValue GameService::Send(const std::string& player, const std::string& batch) {
    JsonValue& known = _answers[player + batch];
    if (known.IsNull()) known = Store(player, Call("RunSimCommands", {StateOf(player), batch, ""}));
    return known;
}

JsonValue GameService::SendServerFirst(const std::string& player, const std::string& batch, const JsonObject& fetch) {
    JsonObject fetched;
    for (const auto& [name, request] : fetch)
        if (const JsonValue* document = documents.Find(name)) fetched.Set(name, *document);
    const std::string state =
        Call("UpdateSessionData", {StateOf(player), JsonValue(fetched).ToJson()})["data"].As<std::string>();
    return Store(player, Call("RunSimCommands", {state, batch, JsonValue(JsonObject{{"fetch", fetch}}).ToJson()}));
}

} // namespace Brackwen::Server
