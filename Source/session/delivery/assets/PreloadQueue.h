#pragma once
// Downloads what the player may need later, one thing at a time, and only while nothing else is being downloaded.
//
//     PreloadQueue preload(clock, assets);
//     preload.Fill(groups);
//     preload.Update();                  // once a frame
//
// Failed downloads go to the end of the queue, which rests for longer after each failure, up to ten minutes: the player
// may pay for every attempt, even if the storage is full or a file on the server is damaged.
#include "runtime/time/Clock.h"
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

class PreloadQueue {
public:
    PreloadQueue(const IClock& clock, Ref<AssetManager> assets) : _clock(clock), _assets(std::move(assets)) {}

    void Fill(const std::vector<Ref<AssetGroup>>& groups);
    void Update();

private:
    void TakeResult();

    const IClock& _clock;
    const Ref<AssetManager> _assets;
    std::vector<Ref<DownloadEntry>> _entries; // packages first; without the one that is being loaded
    Ref<ContentRequest> _running;
    TimeSpan _rest, _nextTry;
};

} // namespace Brackwen::Client
