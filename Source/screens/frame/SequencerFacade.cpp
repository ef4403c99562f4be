#include "screens/frame/SequencerFacade.h"

#include "screens/frame/TaskExtensions.h"

namespace Qz::DeferredClient {

namespace {

Task<> Queue(const Ref<ManuallyPumpedSerialWorkSequence>& sequence, Work work) {
    return work.start ? sequence->Queue(std::move(work.start)) : sequence->Queue(std::move(work.action));
}

Task<> InlineOrQueue(const Ref<ManuallyPumpedSerialWorkSequence>& sequence, Work work) {
    return work.start ? sequence->InlineOrQueue(std::move(work.start))
                      : sequence->InlineOrQueue(std::move(work.action));
}

} // namespace

SequencerFacade::SequencerFacade(Ref<IEngineAsyncUtils> engineUtils, Ref<EventPlaybackProcessor> eventPlaybackProcessor,
                                 Ref<ManuallyPumpedSerialWorkSequence> presentationSequence,
                                 Ref<ManuallyPumpedSerialWorkSequence> metaSequence)
    : _engineUtils(std::move(engineUtils)), _eventPlaybackProcessor(std::move(eventPlaybackProcessor)),
      _presentationSequence(std::move(presentationSequence)), _metaSequence(std::move(metaSequence)) {}

void SequencerFacade::DispatchFutureEvent(const Ref<Core::Event>& evt) { _eventPlaybackProcessor->PlaybackEvent(evt); }

void SequencerFacade::DispatchFutureEventAndDecendents(const Ref<Core::Event>& evt) {
    _eventPlaybackProcessor->PlaybackEventAndDecendents(evt);
}

void SequencerFacade::RunUnsequenced(Work work) {
    const bool isEnginesTurn = SynchronizationContext::Current() == &_engineUtils->EngineSynchronizationContext();
    ForgetTask(isEnginesTurn ? RunAsync(_engineUtils, std::move(work)) : Defer(_engineUtils, std::move(work)));
}

Task<> SequencerFacade::SequencePresentation(Work work) { return Queue(_presentationSequence, std::move(work)); }
Task<> SequencerFacade::EnsurePresentationSequenced(Work work) {
    return InlineOrQueue(_presentationSequence, std::move(work));
}
Task<> SequencerFacade::SequencePresentationAsync(Work work) {
    return Queue(_presentationSequence, OnMainThread(std::move(work)));
}
Task<> SequencerFacade::SequenceMeta(Work work) { return Queue(_metaSequence, std::move(work)); }
Task<> SequencerFacade::EnsureMetaSequenced(Work work) { return InlineOrQueue(_metaSequence, std::move(work)); }
Task<> SequencerFacade::SequenceMetaAsync(Work work) { return Queue(_metaSequence, OnMainThread(std::move(work))); }

Work SequencerFacade::OnMainThread(Work work) const {
    return [engine = _engineUtils, work = std::move(work)]() mutable { return RunAsync(engine, std::move(work)); };
}

Task<> SequencerFacade::ScaledDelay(TimeSpan delay) { return _engineUtils->ScaledDelay(delay); }

} // namespace Qz::DeferredClient
