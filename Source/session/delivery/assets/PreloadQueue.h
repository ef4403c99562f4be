#pragma once
// Downloads what the player may need later, one thing at a time, and only while nothing else is being downloaded.
//
//     PreloadQueue preload(assets);
//     preload.Fill(groups);
//     preload.Update();                  // once a frame
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

class PreloadQueue {
public:
    explicit PreloadQueue(Ref<AssetManager> assets) : _assets(std::move(assets)) {}

    void Fill(const std::vector<Ref<AssetGroup>>& groups);
    void Update();

    size_t Count() const noexcept { return _entries.size(); }

private:
    const Ref<AssetManager> _assets;
    std::vector<Ref<DownloadEntry>> _entries; // packages first
    Ref<ContentRequest> _running;
};

} // namespace Brackwen::Client
