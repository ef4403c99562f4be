#pragma once
// The interface that downloads the files of a content patch.
//
//     downloader->OnPreDownloadConfigs(manifest);
//     const HashToConfigs configs = co_await downloader->DownloadAllJsonData(manifest.configs);
#include "content/patches/Manifest.h"
#include "runtime/tasks/Task.h"

namespace Brackwen::Client {

using DCC::Shared::DCCConfig;
using DCC::Shared::HashToConfigs;
using DCC::Shared::Manifest;

class IDCCDownloader {
public:
    virtual ~IDCCDownloader() = default;
    virtual void OnPreDownloadConfigs(const Manifest&) {} // sets the manifest of all later downloads
    virtual void ForgetAllBut(const Manifest&) {}         // deletes other files on the device: they aren't needed
    virtual Task<std::string> DownloadJsonData(std::string fileName, std::string fileHash) = 0; // empty: no such file
    // Throws unless all of them can be loaded.
    virtual Task<HashToConfigs> DownloadAllJsonData(Manifest::Texts namesToHashes) = 0;
};

} // namespace Brackwen::Client
