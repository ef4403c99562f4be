#pragma once
// The client's ISequencer. It queues work in two ManuallyPumpedSerialWorkSequences, and passes events on to the
// EventPlaybackProcessor.
//
//     Ref<ISequencer> sequencer = New<SequencerFacade>(engine, playback, presentationSequence, metaSequence);
#include "screens/frame/EventPlaybackProcessor.h"
#include "screens/frame/ISequencer.h"
#include "screens/frame/ManuallyPumpedSerialWorkSequence.h"

namespace Qz::DeferredClient {

class SequencerFacade final : public Object, public ISequencer {
public:
    SequencerFacade(Ref<IEngineAsyncUtils> engineUtils, Ref<EventPlaybackProcessor> eventPlaybackProcessor,
                    Ref<ManuallyPumpedSerialWorkSequence> presentationSequence,
                    Ref<ManuallyPumpedSerialWorkSequence> metaSequence);

    void DispatchFutureEvent(const Ref<Core::Event>& evt) override;
    void DispatchFutureEventAndDecendents(const Ref<Core::Event>& evt) override;
    void RunUnsequenced(Work work) override;
    Task<> SequencePresentation(Work work) override;
    Task<> EnsurePresentationSequenced(Work work) override;
    Task<> SequencePresentationAsync(Work work) override;
    Task<> SequenceMeta(Work work) override;
    Task<> EnsureMetaSequenced(Work work) override;
    Task<> SequenceMetaAsync(Work work) override;
    using ISequencer::ScaledDelay;
    Task<> ScaledDelay(TimeSpan delay) override;

private:
    Work OnMainThread(Work work) const;

    Ref<IEngineAsyncUtils> _engineUtils;
    Ref<EventPlaybackProcessor> _eventPlaybackProcessor;
    Ref<ManuallyPumpedSerialWorkSequence> _presentationSequence;
    Ref<ManuallyPumpedSerialWorkSequence> _metaSequence;
};

} // namespace Qz::DeferredClient
