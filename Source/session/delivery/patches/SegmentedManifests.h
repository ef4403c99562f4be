#pragma once
// For those who try out segments without a service that has any: always the same patch of the quests, but for one file.
// The first who asks gets one form of it, and all others get the other.
//
//     DCCFetcher::Services services{…, .DownloadManifest = OfflineManifestDownloader_FakeSegment()};
#include "content/patches/Manifest.h"
#include "runtime/tasks/Task.h"

namespace Brackwen::Client {

class OfflineManifestDownloader_FakeSegment {
public:
    Task<DCC::Shared::Manifest> operator()(bool isLogin);

private:
    int32_t _countRequest = 0;
};

} // namespace Brackwen::Client
