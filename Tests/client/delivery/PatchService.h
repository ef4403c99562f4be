#pragma once
// The services that deliver content patches, on this machine.
//
//     PatchService patches;
//     patches.Offer("v1", {{"rooms", JsonObject{…}}});        // from now on the players' patch, with all its files
//     patches.Withheld = "rooms";                             // this file isn't delivered
//     EXPECT_THAT(patches.Requests(), ElementsAre(1));        // how many files each request asked for
#include "client/session/GameService.h"
#include "core/config/QzConfig.h"
#include "core/hashing/FNVHasher.h"

namespace Brackwen::Client::Testing {

class PatchService {
public:
    void Offer(const std::string& version, const JsonObject& files) {
        const std::lock_guard lock(_mutex);
        _version = version;
        _files = files;
    }
    std::vector<size_t> Requests() {
        const std::lock_guard lock(_mutex);
        return std::exchange(_requests, {});
    }
    std::string Url() const { return _http.Url(); }
    Ref<Config::QzConfig> Config() const {
        return New<Config::QzConfig>(JsonObject{
            {"appUrl", Url()},
            {"api", JsonObject{{"protocol", "http://"}, {"domain", Url().substr(7)}, {"url", Url()}}},
            {"multiplayer", JsonObject{{"offline_QzID", 7}}},
            {"cirra", JsonObject{{"cdn", Url()}, {"product_id", "bingo"}, {"fallback_endpoint", "/fallback"}}}});
    }
    std::string Reply(const std::string& line) {
        const std::lock_guard lock(_mutex);
        static constexpr std::string_view cBatch = "GET /v3/configs/public/bingo/batch?p=";
        JsonObject reply;
        if (line.starts_with(cBatch)) {
            const std::string wanted = Unescape(Split(line.substr(cBatch.size()), ' ')[0]);
            const JsonValue hashes = JsonValue::Parse(wanted);
            _requests.push_back(hashes.As<JsonObject>().Count());
            for (const auto& [name, hash] : hashes.As<JsonObject>())
                if (const JsonValue* file = _files.Find(name); file && name != Withheld && hash == HashOf(*file))
                    reply.Set(name, JsonObject{{"Data", file->ToJson()}});
        } else if (line.starts_with("GET /fallback")) {
            JsonObject configs;
            for (const auto& [name, file] : _files) configs.Set(name, file.ToJson());
            reply = {{"data", JsonObject{{"configs", configs}}}};
        } else {
            JsonObject hashes;
            for (const auto& [name, file] : _files) hashes.Set(name, HashOf(file));
            const JsonObject manifest{{"hash", _version}, {"configHashes", hashes}};
            reply = {{"success", KnowsTheCurrentPatch},
                     {"data", JsonObject{{"manifest", manifest}, {"segments", JsonObject()}}}};
        }
        return LoopbackServer::Answer(200, JsonValue(reply).ToJson());
    }
    std::string Withheld;
    bool KnowsTheCurrentPatch = true; // else it offers all the same, but what it has itself

private:
    static std::string HashOf(const JsonValue& file) {
        return Format("{0:x8}/0", Hashing::HashingExt::FNVHash(file.ToJson()));
    }
    std::mutex _mutex;
    std::string _version;
    JsonObject _files;
    std::vector<size_t> _requests;
    const LoopbackServer _http{[this](const LoopbackServer::Request& request) { return Reply(request.Line); }};
};

} // namespace Brackwen::Client::Testing
