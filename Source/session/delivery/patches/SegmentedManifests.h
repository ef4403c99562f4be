#pragma once
// For trying out segments without a service that has any: always the same patch of the quests, except for one file. The
// first request gets one form of that file, and all others get the other.
//
//     DCCFetcher::Services services{…, .DownloadManifest = OfflineManifestDownloader_FakeSegment()};
//
// No program uses this header yet.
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
