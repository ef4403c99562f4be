#include "session/delivery/patches/DCCFetcher.h"

#include "content/patches/Logger.h"
#include "core/helpers/UntypedData.h"
#include "runtime/collections/HashSet.h"
#include "runtime/tasks/Combine.h"
#include "runtime/text/Format.h"
#include "session/online/QzNetworkingExtensions.h"

namespace Brackwen::Client {

namespace Logger = DCC::Shared::Logger;
using enum Logger::ELogColor;

void DCCCache::Save(const DCCConfig& config) {
    if (config.content.empty()) return;
    if (Has(config.hash))
        Logger::Log(Format("Overwrite downloaded content for '{0}' in the cache", config.hash), Magenta);
    else
        Logger::Log(Format("Save downloaded content for '{0}' in the cache", config.hash));
    configs[config.hash] = config;
}

void DCCCache::SaveManifest(const Manifest& other) {
    manifest = other;
    Filter(configs, manifest);
}

Task<std::string> FallbackDownloader::DownloadJsonData(std::string, std::string) {
    throw NotSupportedException("DownloadJsonData");
}

Task<HashToConfigs> FallbackDownloader::DownloadAllJsonData(Manifest::Texts namesToHashes) {
    const RESTfulResponse reply =
        co_await _secondApiConnection->RequestAsync(_baseUrl, {}, RequestType::Concurrent, "GET");
    if (reply.JSONContent.IsNull()) throw InvalidOperationException("Empty fallback configs");
    HashToConfigs configs;
    for (const auto& [name, content] :
         GetAndConvertNested<JsonObject>(reply.JSONContent.As<JsonObject>(), "data/configs"))
        if (const std::string* hash = namesToHashes.Find(name); hash && !content.IsNull())
            configs[*hash] = {name, *hash, content.As<std::string>()};
    co_return configs;
}

std::optional<Manifest> DCCFetcher::GetCachedManifest() const {
    if (DEBUG_IGNORE_CACHED_MANIFEST) return std::nullopt;
    try {
        return _manifestCache.Load();
    } catch (const Exception& e) {
        Logger::LogError(e.Message());
        return std::nullopt;
    }
}

Task<std::optional<HashToConfigs>> DCCFetcher::StartFetching(bool isLogin, bool forceUpdate) {
    const Manifest manifest = co_await _services.DownloadManifest(isLogin);
    if (manifest.source == Manifest::Source::LATEST_ONLINE) {
        auto configs = co_await DownloadConfigsBy(forceUpdate, manifest, _services.Main);
        if (configs && !configs->IsEmpty()) {
            _manifestCache.Save(manifest);
            _services.Main->DeleteOutdatedFiles(manifest);
        }
        co_return configs;
    }
    if (const std::optional<Manifest> cached = GetCachedManifest()) {
        const auto last = DownloadConfigsBy(forceUpdate, *cached, _services.Main);
        co_await last.End();
        if (last.HasSucceeded()) co_return last.Result();
        if (last.HasFailed()) Logger::Log("The last patch can't be fetched: " + MessageOf(last.Failure()));
    }
    co_return co_await DownloadConfigsBy(forceUpdate, manifest, _services.Fallback);
}

Task<std::optional<HashToConfigs>> DCCFetcher::DownloadConfigsBy(bool forceUpdate, Manifest manifest,
                                                                 Ref<IDCCDownloader> downloader) {
    Logger::Log(Format("Try to download configs with {0} (force update ? {1})", manifest.ToString(), forceUpdate));
    if (!forceUpdate && manifest.hash == _cache.manifestHashInUsed) {
        Logger::Log("Same manifest is in-used: " + manifest.hash);
        co_return std::nullopt;
    }
    const TimeSpan start = _services.Clock.Elapsed();
    downloader->OnPreDownloadConfigs(manifest);
    Manifest::Texts missing;
    for (const auto& [name, fileHash] : manifest.configs)
        if (forceUpdate || !_cache.Has(fileHash)) missing.Add(name, fileHash);
    if (!missing.IsEmpty()) {
        Logger::Log(Format("Start downloading {0} files...", missing.Count()));
        for (const auto& [fileHash, config] : co_await downloader->DownloadAllJsonData(missing)) _cache.Save(config);
        Logger::Log("Finish downloading DCC configs");
    }
    Logger::Log(Format("Fetcher: {0} files fetched after {1}s", manifest.configs.Count(),
                       (_services.Clock.Elapsed() - start).TotalSeconds()),
                Cyan);
    _cache.SaveManifest(manifest);
    co_return _cache.configs;
}

Task<> DCCFetcher::DownloadConfigsSeparately(bool forceUpdate, Manifest manifest) {
    _services.Main->OnPreDownloadConfigs(manifest);
    const int32_t total = manifest.configs.Count();
    int32_t ended = 0, failed = 0;
    const auto download = [&](std::string name, std::string fileHash) -> Task<> {
        const Task<std::string> content = _services.Main->DownloadJsonData(name, fileHash);
        co_await content.End();
        ++ended;
        if (!content.HasSucceeded() || content.Result().empty()) {
            ++failed;
            co_return Logger::LogError(
                Format("Fetcher: Failed to download file #{0}/{1}, `{2}` -- `{3}`", ended, total, name, fileHash));
        }
        _cache.Save({name, fileHash, content.Result()});
        Logger::Log(
            Format("Fetcher: Downloaded file #{0}/{1}, `{2}` -- `{3}` successfully.", ended, total, name, fileHash));
    };
    HashSet<std::string> requested;
    std::vector<Task<>> downloads;
    for (const auto& [name, fileHash] : manifest.configs)
        if (!forceUpdate && _cache.Has(fileHash))
            Logger::Log(Format("Fetcher: Get from cache {0}/{1}, `{2}` -- `{3}` successfully.", ++ended, total, name,
                               fileHash));
        else if (!requested.Add(fileHash))
            Logger::Log(Format("Fetcher: Skip {0}/{1}, since `{2}` shares the same hash `{3}` with another file being "
                               "downloaded",
                               ++ended, total, name, fileHash));
        else
            downloads.push_back(download(name, fileHash));
    co_await WhenAll(downloads);
    if (failed > 0) throw FetchConfigException(Format("Fetcher: Failed to (down)load {0} files", failed));
}

} // namespace Brackwen::Client
