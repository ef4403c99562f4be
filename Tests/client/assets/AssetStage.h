#pragma once
// A server that has bundles, on this machine, and a client that loads them.
//
//     AssetServer server;
//     server.AddBundle("town", {{"UI/Harbour", "{}"}});
//     AssetClient client(folder);
//     client.Assets->RemoteManifest["stable"] = server.Manifest();
//     client.Assets->AssetUrlBase = server.Url();
//     const OpenBundles town = client.Await(client.Assets->LoadAssetBundle("town"));
#include "client/assets/AssetManager.h"
#include "engine/LoopbackServer.h"
#include "runtime/io/Gzip.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/SystemClock.h"

#include <mutex>

namespace Brackwen::Client::Testing {

using Engine::Testing::LoopbackServer;

class AssetServer {
public:
    // Its hash is its name with "_1" behind it.
    void AddBundle(const std::string& name, const Dictionary<std::string, std::string>& assets,
                   const JsonArray& dependencies = {}, bool isPacked = true) {
        std::string content = PackAssets(assets);
        if (isPacked) {
            const auto packed = CompressGzip({reinterpret_cast<const uint8_t*>(content.data()), content.size()});
            content.assign(packed.begin(), packed.end());
        }
        JsonArray names;
        for (const auto& [asset, text] : assets) names.Add(asset);
        JsonObject entry = Add(name, content);
        entry.Set("packed", isPacked);
        entry.Set("assets", names);
        entry.Set("dependencies", dependencies);
        Bundles.Add(entry);
    }
    void AddPackage(const std::string& name, const std::vector<std::string>& bundles,
                    const Dictionary<std::string, std::string>& files) {
        std::string content;
        JsonArray names, entries;
        for (const std::string& bundle : bundles) {
            content += _files.At("/" + bundle + "_1");
            names.Add(bundle);
        }
        for (const auto& [path, text] : files) {
            content += text;
            entries.Add(JsonObject{{"key", path}, {"path", path}, {"size", text.size()}});
        }
        JsonObject entry = Add(name, content);
        entry.Set("bundles", names);
        entry.Set("files", entries);
        Packages.Add(entry);
    }
    std::string ManifestText() const {
        return JsonValue(JsonObject{{"streamingFiles", JsonArray()},
                                    {"bundles", Bundles},
                                    {"packages", Packages},
                                    {"groups", JsonObject()}})
            .ToJson();
    }
    Ref<AssetManifest> Manifest() const { return AssetManifest::Create(ManifestText()); }

    void Serve(const std::string& path, const std::string& content) {
        const std::lock_guard lock(_mutex);
        _files[path] = content;
    }
    // All that a game of version 0.1 asks for when it starts: first Url() + "config", and then what that names.
    void ServeStart() {
        Serve("/stable_1", ManifestText());
        Serve("/live_1", AssetServer().ManifestText());
        const std::string url = _http.Url();
        Serve("/version_mapping_linux_0.1.txt", R"({"versionManifestMappingDataCollection": {"0.1": {
            "StableManifest": "stable_1", "LiveopsManifest": "live_1"}}})");
        Serve("/config", JsonValue(JsonObject{{"supported_client", true},
                                              {"asset_url_base", url},
                                              {"version_mapping_path", url},
                                              {"localization", JsonObject{{"en", "_dev_load_local_"}}},
                                              {"protodata_app_version", "_dev_load_local_"}})
                             .ToJson());
    }
    std::string ContentOf(const std::string& hash) const { return _files.At("/" + hash); }
    std::string Url() const { return _http.Url() + "/"; }
    std::vector<std::string> Requests() { // since the last time
        const std::lock_guard lock(_mutex);
        return std::exchange(_requests, {});
    }

    std::atomic<int32_t> HangUps = 0;  // so many answers break off
    std::atomic<bool> IsStuck = false; // nobody gets any
    JsonArray Bundles, Packages;       // as the manifest has them

private:
    JsonObject Add(const std::string& name, const std::string& content) {
        Serve("/" + name + "_1", content);
        return {{"name", name}, {"hash", name + "_1"}, {"size", content.size()}};
    }
    std::string Reply(const LoopbackServer::Request& request) {
        while (IsStuck) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const std::lock_guard lock(_mutex);
        if (request.Line.empty()) return "";
        const std::string path(Split(request.Line, ' ')[1]);
        _requests.push_back(path);
        const std::string* content = _files.Find(path);
        const std::string answer = content ? LoopbackServer::Answer(200, *content) : LoopbackServer::Answer(404, "");
        return HangUps > 0 && HangUps-- > 0 ? answer.substr(0, answer.size() - 1) : answer;
    }

    std::mutex _mutex;
    Dictionary<std::string, std::string> _files;
    std::vector<std::string> _requests;
    const LoopbackServer _http{[this](const LoopbackServer::Request& request) { return Reply(request); }};
};

class AssetClient {
public:
    explicit AssetClient(const std::string& folder, AssetManager::Services services = {.Clock = sClock})
        : Assets(Make(folder, std::move(services))) {}
    AssetClient(const std::string& folder, const AssetServer& server) : AssetClient(folder) {
        Assets->AssetUrlBase = server.Url();
        Assets->RemoteManifest["stableManifest"] = server.Manifest();
    }
    ~AssetClient() { Assets->Shutdown(); }

    void Frame() {
        Assets->Downloader->Update(0);
        Main.Pump();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    template<class T> T Await(Task<T> task) {
        while (!task.HasEnded()) Frame();
        if constexpr (std::is_void_v<T>)
            task.ThrowUnlessSucceeded();
        else
            return task.Result();
    }

    static inline SystemClock sClock;
    SynchronizationContext Main;
    const SynchronizationContext::Scope Scope{Main};
    const Ref<AssetManager> Assets;

private:
    static Ref<AssetManager> Make(const std::string& folder, AssetManager::Services services) {
        services.PlayerFolder = folder;
        services.Http = New<Engine::HttpClient>();
        return New<AssetManager>(std::move(services));
    }
};

} // namespace Brackwen::Client::Testing
