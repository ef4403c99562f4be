#pragma once
// Runs work one piece after the other, in two sequences: one for the presentation and one for the meta game.
//
//     Task<> shown = sequencer->SequencePresentation([hud] { return hud->ShowReward(); });   // when its turn comes
//     co_await sequencer->EnsureMetaSequenced(work);          // even if this runs in that sequence itself
//     sequencer->RunUnsequenced([hud] { return hud->Blink(); });                             // outside all sequences
//     sequencer->DispatchFutureEvent(levelUp);                // now, after all the events that come before it
//
// While there is presentation work, no event is played and no command executed. IEngineUtils.h declares Work, and
// SequencerFacade.h implements this interface.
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

    virtual void RunUnsequenced(Work work) = 0; // if it fails, that is handled as for a forgotten task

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
