#pragma once
// Where presentation and game code asks for its work to be done in order.
//
//     Task<> shown = sequencer->SequencePresentation([hud] { return hud->ShowReward(); });   // when its turn comes
//     co_await sequencer->EnsureMetaSequenced(work);          // also if this runs in that sequence itself
//     sequencer->RunUnsequenced([hud] { return hud->Blink(); });                             // beside all sequences
//     sequencer->DispatchFutureEvent(levelUp);                // now, after all the events that come before it
//
// While there is presentation work, no event is played and no command executed. What counts as Work is told in
// IEngineUtils.h, the rest in SequencerFacade.h.
#include "screens/frame/IEngineUtils.h"

namespace Qz::Core {
class Event;
}

namespace Qz::DeferredClient {

class ISequencer {
public:
    virtual ~ISequencer() = default;

    virtual void DispatchFutureEvent(const Ref<Core::Event>& evt) = 0;
    virtual void DispatchFutureEventAndDecendents(const Ref<Core::Event>& evt) = 0;

    virtual void RunUnsequenced(Work work) = 0; // its failure is that of a forgotten task

    // The Async ones start the work through the engine, at once when its turn comes on the main thread.
    virtual Task<> SequencePresentation(Work work) = 0;
    virtual Task<> EnsurePresentationSequenced(Work work) = 0;
    virtual Task<> SequencePresentationAsync(Work work) = 0;
    virtual Task<> SequenceMeta(Work work) = 0;
    virtual Task<> EnsureMetaSequenced(Work work) = 0;
    virtual Task<> SequenceMetaAsync(Work work) = 0;

    virtual Task<> ScaledDelay(TimeSpan delay) = 0;
    Task<> ScaledDelay(int32_t millisecondsDelay) { return ScaledDelay(TimeSpan::FromMilliseconds(millisecondsDelay)); }
};

} // namespace Qz::DeferredClient
