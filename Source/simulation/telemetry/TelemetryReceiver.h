#pragma once
// A link in the chain that telemetry events pass through. A receiver can inspect an event, add to it, publish it, or
// stop it.
//
//     auto filter = New<TypeFilterTelemetryReceiver>();
//     filter->AddToFilterSet("DebugLog");
//     filter->SetNextReceiver(New<EventDispatchingTelemetryReceiver>(dispatcher, "stats"));
//     filter->HandleEvent(event);
//
// TelemetryReceivers.h contains the standard receivers.
#include "runtime/objects/Ref.h"

namespace Qz::DeferredSim {

class TelemetryEvent;

class TelemetryReceiver : public Object {
public:
    enum class ChainProcessingDecision : int32_t { Continue, Stop };

    virtual Ref<TelemetryReceiver> NextReceiver() const { return _nextReceiver; }
    virtual void SetNextReceiver(const Ref<TelemetryReceiver>& next) { _nextReceiver = next; }

    // Passes the event to this receiver and all following receivers, until one of them stops it.
    void HandleEvent(const Ref<TelemetryEvent>& evt);

protected:
    virtual ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& evt) = 0;

private:
    Ref<TelemetryReceiver> _nextReceiver;
};

} // namespace Qz::DeferredSim
