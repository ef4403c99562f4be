#pragma once
// The sequencer for simulations without a presentation. SequenceMeta and EnsureMetaSequenced do their work immediately;
// all other functions throw NotSupportedException. No program uses this header yet.
#include "screens/frame/ISequencer.h"

namespace Qz::DeferredClient {

class ImmediateSimSequencer final : public Object, public ISequencer {
public:
    void DispatchFutureEvent(const Ref<Core::Event>&) override { RaiseNotSupported(); }
    void DispatchFutureEventAndDecendents(const Ref<Core::Event>&) override { RaiseNotSupported(); }
    void RunUnsequenced(Work) override { RaiseNotSupported(); }
    Task<> SequencePresentation(Work) override { RaiseNotSupported(); }
    Task<> EnsurePresentationSequenced(Work) override { RaiseNotSupported(); }
    Task<> SequencePresentationAsync(Work) override { RaiseNotSupported(); }
    Task<> SequenceMeta(Work work) override { return Perform(std::move(work)); }
    Task<> EnsureMetaSequenced(Work work) override { return Perform(std::move(work)); }
    Task<> SequenceMetaAsync(Work) override { RaiseNotSupported(); }
    Task<> ScaledDelay(TimeSpan) override { RaiseNotSupported(); }

private:
    [[noreturn]] static void RaiseNotSupported();
};

} // namespace Qz::DeferredClient
