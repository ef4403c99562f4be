#pragma once
// The service around the game's server, on this machine: it keeps the player, and talks to his client over HTTP.
//
//     GameService service(clock);
//     auto config = New<QzConfig>(JsonObject{{"appUrl", service.Url()}, …});     // for CreateOnlineSession
//     EXPECT_THAT(service.Received(), ElementsAre("/game/simulate 0"));
#include "client/session/HeadlessClient.h"
#include "client/session/SimResult.h"
#include "engine/LoopbackServer.h"
#include "game/EventDomains.h"

#include <gmock/gmock.h>
#include <mutex>

namespace Brackwen::Client::Testing {

using Engine::Testing::LoopbackServer;
using testing::HasSubstr;

inline std::string Unescape(std::string_view text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] == '%')
            plain +=
                static_cast<char>(std::stoi(std::string(text.substr(std::exchange(i, i + 2) + 1, 2)), nullptr, 16));
        else
            plain += text[i];
    return plain;
}

class GameService {
public:
    explicit GameService(IClock& clock) : _clock(clock), _host(clock) {
        const std::vector<uint8_t> content = GameFiles().LoadStreamingAssetBytes("protoData_app.bytes");
        _host.Start(JsonObject{{"enable_debug_session", true}, {"collect_state", "hash"}}, content, "1a2b");
    }

    std::string Url() const { return _http.Url(); }
    std::string State() {
        const std::lock_guard lock(_mutex);
        return _state;
    }
    void SetState(std::string state) {
        const std::lock_guard lock(_mutex);
        _state = std::move(state);
    }
    std::vector<std::string> Received() { // the batches
        const std::lock_guard lock(_mutex);
        return _received;
    }
    std::vector<std::string> Sessions() { // what each said of its clock
        const std::lock_guard lock(_mutex);
        return _sessions;
    }
    std::vector<size_t> Applied() { // how many commands each batch had
        const std::lock_guard lock(_mutex);
        return _applied;
    }
    // {"boosts": {"global_powerups": …}}: a content patch by its files.
    void AddPatch(const std::string& hash, const JsonObject& files) {
        const std::lock_guard lock(_mutex);
        DCC::Shared::HashToConfigs configs;
        for (const auto& [name, json] : files) configs.Add(name, {name, name, json.ToJson()});
        _host.Versions().Add("1a2b", hash, configs, {});
    }
    void RemovePatch(const std::string& hash) {
        const std::lock_guard lock(_mutex);
        _host.RemoveDCC("1a2b", hash);
    }
    // As the customer support does.
    void Edit(const std::function<void(Sim::MetaSimulation&)>& change) {
        const std::lock_guard lock(_mutex);
        const auto apart = Sim::SimEventDomains::Meta()->StartQuarantinedSection(); // nobody here hears of it
        Server::PlayerServices& player = _host.Player();
        player.Open(_state);
        change(*player.Shared.MetaSim->Sim());
        _state = player.Shared.Store->RetrievePersistencyData();
        player.Shared.Store->EjectPersistencyRecord();
    }
    std::atomic<int32_t> HangUps = 0;                            // so many answers don't come
    std::string Headers;                                         // with each
    JsonObject Extra;                                            // in each answer to a batch
    std::atomic<int32_t> DeletedAccounts = 0;                    // so many sessions are refused for that
    std::function<std::string(const std::string& line)> Patches; // answers who asks for the current one
    // To other requests, by their paths. Who asked for what is in Received(), as "/game/scoreboard size=5&…".
    Dictionary<std::string, JsonObject> Answers;

private:
    std::string Reply(const LoopbackServer::Request& request) {
        const std::lock_guard lock(_mutex);
        Dictionary<std::string, std::string> form;
        for (const std::string_view field : Split(request.Content, '&')) {
            const size_t end = std::min(field.find('='), field.size());
            form[std::string(field.substr(0, end))] = Unescape(field.substr(std::min(end + 1, field.size())));
        }
        const std::string path(Split(request.Line, ' ')[1]);
        if (path == "/game/dcc/manifest" && Patches) return Patches(request.Line);
        if (path.starts_with("/game/simulate")) EXPECT_THAT(ToLower(request.Headers), HasSubstr("qz-version: 5"));
        const std::string content = path == "/now"           ? std::to_string(_clock.UtcNow().Ticks())
                                    : Answers.Contains(path) ? AnswerAsTold(path, request)
                                                             : JsonValue(Answer(path, form)).ToJson();
        return HangUps > 0 && HangUps-- > 0 ? "" : LoopbackServer::Answer(200, content, "Qz-Version: 5\r\n" + Headers);
    }

    std::string AnswerAsTold(const std::string& path, const LoopbackServer::Request& request) {
        const std::string own = request.Content.substr(0, request.Content.find("&bundle_id")); // not what all have
        _received.push_back(path + " " + Unescape(own));
        return JsonValue(Answers.At(path)).ToJson();
    }
    JsonObject Answer(const std::string& path, const Dictionary<std::string, std::string>& form) {
        if (path == "/game/create_session") return CreateSession(form);
        if (!form.Contains("batch_id")) return {}; // what it has no answer to
        _received.push_back(path + " " + form.At("batch_id"));
        if (form.At("batch_id") == _lastBatch) return {};
        const SimResult result(_host.RunSimCommands(_state, form.At("commands"), Fetched(form)));
        if (!result.Success())
            return {{"error", result.ErrorCode.empty() ? result.ErrorOrFailure() : result.ErrorCode}};
        _state = result.Data.As<std::string>();
        _lastBatch = form.At("batch_id");
        JsonObject reply = result.ResponseMap;
        _applied.push_back(reply["state_hashes"].As<JsonArray>().Count());
        for (const auto& [name, value] : Extra) reply.Set(name, value);
        return reply;
    }
    static std::string Fetched(const Dictionary<std::string, std::string>& form) {
        const std::string* fetch = form.Find("fetch");
        return fetch ? R"({"fetch": )" + *fetch + "}" : "";
    }
    JsonObject CreateSession(const Dictionary<std::string, std::string>& form) {
        _sessions.push_back(form.At("time_coord"));
        if (DeletedAccounts > 0 && DeletedAccounts-- > 0) return {{"error", "Account_Deleted"}};
        if (_state.empty()) _state = SimResult(_host.CreateNewPlayerSaveData("FF", "7", "{}")).Data.As<std::string>();
        const JsonValue data = JsonObject{{"time_coord", JsonValue::Parse(form.At("time_coord"))},
                                          {"averageIap2Week", "0"},
                                          {"dynamic_hash", form.At("dynamic_hash")},
                                          {"segmented_info", form.At("segmented_info")}};
        _state = SimResult(_host.StartSession("7", _state, data.ToJson(), "")).Data.As<std::string>();
        _lastBatch.clear();
        return {{"session_token", "token"}, {"sid", "sid"}, {"game_state", _state}, {"enable_debug_session", true}};
    }

    IClock& _clock;
    std::mutex _mutex;
    Server::ServerHost _host;
    std::string _state, _lastBatch;
    std::vector<std::string> _received, _sessions;
    std::vector<size_t> _applied;
    const LoopbackServer _http{[this](const LoopbackServer::Request& request) { return Reply(request); }};
};

} // namespace Brackwen::Client::Testing
