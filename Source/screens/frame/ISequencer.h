#pragma once
// Runs work sequentially. The presentation and the meta game each have their own sequence.
//
//     Task<> shown = sequencer->SequencePresentation([hud] { return hud->ShowReward(); });   // when its turn comes
//     co_await sequencer->EnsureMetaSequenced(work);          // runs immediately if called from inside that sequence
//     sequencer->RunUnsequenced([hud] { return hud->Blink(); });                             // outside all sequences
//     sequencer->DispatchFutureEvent(levelUp);                // immediately publishes all events up to `levelUp`
//
// While presentation work is pending, no events are played and no commands are executed. IEngineUtils.h declares Work,
// and SequencerFacade.h implements this interface.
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

    virtual void RunUnsequenced(Work work) = 0; // handles failures like ForgetTask

    // The Async functions run the work on the main thread, whichever thread runs the sequence.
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
