#include "session/delivery/patches/Manifests.h"

#include "content/patches/Logger.h"
#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "engine/device/KeptFiles.h"
#include "runtime/io/Files.h"
#include "runtime/text/Format.h"
#include "session/online/QzNetworkingExtensions.h"

namespace Brackwen::Client {

namespace Logger = DCC::Shared::Logger;
using enum Logger::ELogColor;

Manifest ReadManifest(const JsonObject& reply, bool isSuccess) {
    Manifest manifest = Manifest::From(GetAndConvertNested<JsonObject>(reply, "manifest/configHashes"),
                                       GetAndConvertNested<std::string>(reply, "manifest/hash"),
                                       isSuccess ? Manifest::Source::LATEST_ONLINE : Manifest::Source::FALLBACK,
                                       GetAndConvert<JsonObject>(reply, "segments"));
    manifest.configs.Remove("sticky_config");
    return manifest;
}

Manifest ReadServerManifest(const std::string& reply) {
    const auto json = JsonValue::Parse(reply).As<JsonObject>();
    return ReadManifest(GetAndConvert<JsonObject>(json, "data"), GetAndConvert<bool>(json, "success"));
}

static Manifest ReadAccountManifest(const IAccountPatches& account) {
    try {
        const JsonObject reply = account.PatchesAtLogin();
        return ReadManifest(reply, GetAndConvert<bool>(reply, "success"));
    } catch (...) {
        QzLogger::LogError("GetDCCManifest", "GetDCCManifest has exception {0}", std::current_exception());
        throw InvalidOperationException("failed to get DCC manifest", std::current_exception());
    }
}

Task<Manifest> OnlineManifestDownloader::DownloadManifest(bool isLogin) {
    if (isLogin && _account) co_return ReadAccountManifest(*_account);
    try {
        co_return co_await FetchFromServer();
    } catch (...) {
        Logger::LogError(Format("OnlineClientManifestDownloader Exception: {0}", std::current_exception()));
        throw;
    }
}

Task<Manifest> OnlineManifestDownloader::FetchFromServer() {
    const auto session = _sessions->Session();
    const auto config = [&](std::string_view key) { return _config->GetValue<std::string>(key); };
    Logger::Log(Format("OnlineManifestDownloader DownloadManifest: platform {0}, version {1}, client {2}",
                       config("appPlatform"), config("bundleVersion"), config("client")));
    const auto reply =
        co_await StartRequestWithRetryAsync(_clock, _http,
                                            {.Url = config("appUrl") + "/game/dcc/manifest",
                                             .Method = "POST",
                                             .Content = Engine::BuildFormURLEncodedContent(
                                                 {{"access_token", session ? session->AuthData().AccessToken : ""},
                                                  {"platform", config("appPlatform")},
                                                  {"version", config("bundleVersion")}}),
                                             .Headers = {{"qz-client", config("client")}}});
    Logger::Log("DownloadManifestAsync, response.Content: " + reply.Content, Cyan);
    co_return ReadServerManifest(reply.Content);
}

std::optional<Manifest> ManifestDeviceCache::Load() const {
    return FileExists(_path) ? Manifest::Deserialize(ReadTextFile(_path)) : std::nullopt;
}

bool ManifestDeviceCache::Save(const Manifest& manifest) const {
    const std::string text = manifest.ToString();
    if (!Engine::TryWriteFileWhole(_path, text)) return false;
    Logger::Log(Format("Saved {0}\n@ '{1}'", text, _path), Cyan);
    return true;
}

} // namespace Brackwen::Client
