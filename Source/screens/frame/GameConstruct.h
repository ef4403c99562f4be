#pragma once
// Performs the game's work (see ThrottlingWorkloadTree.h) once per engine frame, with the time since the last frame.
//
//     systems->Register(New<GameConstruct>(tree, presentation, systemClock, gameTime, World::cLongestFrame));
#include "runtime/time/ManualClock.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/frame/IFramePumpedWorkload.h"
#include "screens/frame/IPresentation.h"

#include <optional>

namespace Qz::DeferredClient {

class GameConstruct final : public Object, public IClientSystem, public IPerFrameUpdate {
public:
    // Frame times are limited to `maxDeltaTime`, then multiplied by the TimeScale of `engineTime`.
    GameConstruct(Ref<IFramePumpedWorkload> frameWorkload, Ref<IPresentation> presentation, const IClock& clock,
                  const ScaledClock& engineTime, TimeSpan maxDeltaTime)
        : _frameWorkload(std::move(frameWorkload)), _presentation(std::move(presentation)), _clock(clock),
          _engineTime(engineTime), _maxDeltaTime(maxDeltaTime) {}

    void RunOnceInitialization() override {}
    void Initialize() override { _presentation->Initialize(); }
    void Shutdown(bool) override { _presentation->Shutdown(); }

    int32_t Priority() const override { return 0; }
    void Update(float deltaTime) override;

private:
    TimeSpan FrameDelta(float engineDelta);

    Ref<IFramePumpedWorkload> _frameWorkload;
    Ref<IPresentation> _presentation;
    const IClock& _clock;
    const ScaledClock& _engineTime;
    const TimeSpan _maxDeltaTime;
    std::optional<TimeSpan> _lastTick; // time of the previous frame; empty before the first frame
};

} // namespace Qz::DeferredClient
