#include "session/delivery/patches/OfflineManifestDownloader.h"

#include "content/patches/Logger.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Client {

namespace Logger = DCC::Shared::Logger;

std::string OfflineManifestDownloader::GetOfflineUA() const {
    const StreamingAssets& files = _services.Files;
    JsonValue player = JsonObject();
    if (files.Has(cUserAttributes))
        player =
            JsonValue::Parse(files.LoadStreamingAssetText(cUserAttributes))["multi_user_attributes"].As<JsonArray>()[0];
    const auto config = [&](std::string_view key) { return _services.Config->GetValue<std::string>(key); };
    return JsonValue(JsonObject{{"dabId", Replace(config("cirra.dab_in_app_id"), ".", "_")},
                                {"qzId", config("multiplayer.offline_QzID")},
                                {"attributes", JsonObject{{"_current", player}}},
                                {"cachedManifests", JsonArray()}})
        .ToJson();
}

// For some players, the service responds with status 400, but still sends a manifest.
Task<std::string> OfflineManifestDownloader::Request() const {
    const auto address =
        _services.Config->GetValue<std::string>("api.protocol") + _services.Config->GetValue<std::string>("api.domain");
    if (address.empty()) co_return "";
    try {
        const auto reply = co_await _services.Http->StartRequest(
            {.Url = address + "/Cirra/GetOfflineManifest",
             .Method = "POST",
             .Content = GetOfflineUA(),
             .Headers = {{"accept", "*/*"}, {"Content-Type", "application/json-patch+json"}},
             .Timeout = TimeSpan::FromSeconds(5)}); // short, because the patch is optional
        co_return reply.Content;
    } catch (const Engine::QzHttpException& e) {
        if (e.Response.ResponseCode == 400) co_return e.Response.Content;
        Logger::Log("There is no offline manifest: " + e.Message());
    }
    co_return "";
}

Task<> OfflineManifestDownloader::AddPatchToServer(Manifest manifest) {
    const auto session = _services.Sessions->Session().As<OfflineMetaServerSession>();
    if (!session) throw InvalidOperationException("There is no offline server yet.");
    if (co_await session->HasPatch(manifest.hash)) co_return;
    _services.Configs->OnPreDownloadConfigs(manifest);
    HashToConfigs configs = co_await _services.Configs->DownloadAllJsonData(manifest.configs);
    Logger::Log("OFFLINE DSC: Fetched DCC version " + manifest.hash + " successfully");
    co_await session->AddPatch(manifest.hash, std::move(configs), manifest.fileHashToSegment);
    Logger::Log("OFFLINE DSC: Patched DCC version " + manifest.hash + " successfully");
}

Task<Manifest> OfflineManifestDownloader::DownloadManifest() {
    try {
        const std::string reply = co_await Request();
        if (!reply.empty()) {
            Logger::Log("OfflineManifestDownloader, response.Content: " + reply);
            Manifest manifest = ReadServerManifest(reply);
            co_await AddPatchToServer(manifest);
            manifest.source = Manifest::Source::LATEST_ONLINE; // makes the client apply the patch, too
            co_return manifest;
        }
    } catch (const Exception& e) {
        Logger::LogError("Offline play goes on without a content patch: " + e.Message());
    }
    co_return Manifest{.source = Manifest::Source::LATEST_ONLINE};
}

} // namespace Brackwen::Client
