#pragma once
// Returns fixed quest manifests, for testing segments without a service. Only one file differs: the first request
// returns the file for segment A, and all later requests return the one for segment B.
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
