#pragma once
// Where the files of a content patch come from.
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
    virtual void OnPreDownloadConfigs(const Manifest&) {} // from which all that follows will be
    virtual void ForgetAllBut(const Manifest&) {}         // of what is on the device: later starts need no other
    virtual Task<std::string> DownloadJsonData(std::string fileName, std::string fileHash) = 0; // empty: no such file
    // Raises unless all of them can be had.
    virtual Task<HashToConfigs> DownloadAllJsonData(Manifest::Texts namesToHashes) = 0;
};

} // namespace Brackwen::Client
