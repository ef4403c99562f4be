#include "loyalty/views/ImageCache.h"

#include "loyalty/views/WebLinks.h"
#include "runtime/io/Md5.h"

#include <filesystem>

namespace Orvenna {

namespace fs = std::filesystem;

static bool IsFresh(const fs::path& path) {
    std::error_code error;
    const auto written = fs::last_write_time(path, error);
    const auto age = std::chrono::duration<double>(fs::file_time_type::clock::now() - written);
    return !error && TimeSpan::FromSeconds(age.count()) <= AwardsImageCache::cValid;
}

AwardsImageCache::AwardsImageCache(Ref<IQzHttpClient> http, std::string folder)
    : _http(std::move(http)), _folder(std::move(folder)) {
    std::error_code error;
    for (const fs::directory_entry& file : fs::directory_iterator(_folder, error))
        if (!IsFresh(file.path())) fs::remove(file.path(), error);
}

static std::string NameFor(const std::string& url) {
    std::string name;
    for (const uint8_t byte : Md5(url)) name += Format("{0:X2}", byte);
    return name;
}

// Cells that show the same image share one download. A cached file that isn't a valid image is downloaded again.
Task<Ref<Picture>> AwardsImageCache::Load(std::string url) {
    if (!IsWebAddress(url)) co_return nullptr;
    const std::string path = _folder + NameFor(url);
    Task<QzHttpResponse> download = _downloads[path];
    const bool isDownloading = download && !download.HasEnded();
    if (!isDownloading && IsFresh(path)) {
        try {
            co_return New<Picture>(url, path);
        } catch (const Exception&) {
            QzLogger::LogWarning("Loyalty", "Failed to Load Image Cache: {0}", url);
        }
    }
    try {
        if (!isDownloading) download = _downloads[path] = _http->StartRequest({.Url = url, .Target = path});
        co_await download;
        co_return New<Picture>(url, path);
    } catch (const OperationCanceledException&) {
        throw;
    } catch (const Exception& e) {
        QzLogger::LogError("Loyalty", "Failed to retrieve image: {0} {1}", url, e.Message());
    }
    co_return nullptr;
}

} // namespace Orvenna
