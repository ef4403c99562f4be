#pragma once
// The interface for downloading the files of a content patch.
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
    virtual void OnPreDownloadConfigs(const Manifest&) {} // sets the manifest for all later downloads
    virtual void DeleteOutdatedFiles(const Manifest&) {}  // deletes files that aren't in the manifest
    virtual Task<std::string> DownloadJsonData(std::string fileName, std::string fileHash) = 0; // empty if unavailable
    // Throws if any of the files can't be loaded.
    virtual Task<HashToConfigs> DownloadAllJsonData(Manifest::Texts namesToHashes) = 0;
};

} // namespace Brackwen::Client
