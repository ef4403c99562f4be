#pragma once
// Downloads content that the player may need later, one file at a time, and only while no other download is running.
//
//     PreloadQueue preload(clock, assets);
//     preload.Fill(groups);
//     preload.Update();                  // once per frame
//
// Failed downloads go to the end of the queue. The delay before the next download grows with each consecutive failure,
// up to ten minutes, because players may pay for every attempt, even with a full disk or a corrupt file on the server.
#include "runtime/time/Clock.h"
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

class PreloadQueue {
public:
    PreloadQueue(const IClock& clock, Ref<AssetManager> assets) : _clock(clock), _assets(std::move(assets)) {}

    void Fill(const std::vector<Ref<AssetGroup>>& groups);
    void Update();

private:
    void FinishRequest();

    const IClock& _clock;
    const Ref<AssetManager> _assets;
    std::vector<Ref<DownloadEntry>> _entries; // packages first; excludes the file being downloaded
    Ref<ContentRequest> _running;
    TimeSpan _retryDelay, _nextTry;
};

} // namespace Brackwen::Client
