#include "simulation/telemetry/TelemetryReceivers.h"

#include "core/events/Publish.h"

#include <algorithm>

namespace Qz::DeferredSim {

using Decision = TelemetryReceiver::ChainProcessingDecision;

void TelemetryReceiver::HandleEvent(const Ref<TelemetryEvent>& evt) {
    Ref<TelemetryReceiver> receiver = RefTo(this);
    while (receiver && receiver->InternalHandleEvent(evt) == Decision::Continue) receiver = receiver->NextReceiver();
}

const Ref<NullTelemetryReceiver>& NullTelemetryReceiver::Singleton() {
    static const Ref<NullTelemetryReceiver> sSingleton = New<NullTelemetryReceiver>();
    return sSingleton;
}

void DelegateTelemetryReceiver::RemoveOnTelemetryEvent(const Callback& callback) {
    const auto last = std::ranges::find(_onTelemetryEvent.rbegin(), _onTelemetryEvent.rend(), callback);
    if (last != _onTelemetryEvent.rend()) _onTelemetryEvent.erase(std::prev(last.base()));
}
Decision DelegateTelemetryReceiver::InternalHandleEvent(const Ref<TelemetryEvent>& evt) {
    const std::vector<Callback> callbacks = _onTelemetryEvent; // a copy, because callbacks may change the list
    for (const Callback& callback : callbacks) callback(evt);
    return Decision::Continue;
}

Decision LoggingTelemetryReceiver::InternalHandleEvent(const Ref<TelemetryEvent>& evt) {
    Utils::LoggerHelper::LogIfNotNull(Logger, Channel, LogLevel, "Telemetry event - t: {0}, st: {1}, details: {2}",
                                      evt->EventType, JsonValue(evt->InputParams), JsonValue(evt->AdditionalDetails));
    return Decision::Continue;
}

Decision EventDispatchingTelemetryReceiver::InternalHandleEvent(const Ref<TelemetryEvent>& evt) {
    Core::Publish(_eventDispatcher, RefTo(this), PublishTelemetryEvent{Stream, evt});
    return Decision::Continue;
}

Decision ForkingTelemetryReceiver::InternalHandleEvent(const Ref<TelemetryEvent>& evt) {
    ForkedReceiver->HandleEvent(New<TelemetryEvent>(*evt));
    return Decision::Continue;
}

void DetailDecoratingTelemetryReceiver::AddDecorator(std::string_view type, Decorator decorator) {
    _typeDecorators[type].push_back(std::move(decorator));
}
Decision DetailDecoratingTelemetryReceiver::InternalHandleEvent(const Ref<TelemetryEvent>& evt) {
    if (const std::vector<Decorator>* decorators = _typeDecorators.Find(TextOf(evt->EventType)))
        for (const Decorator& decorate : *decorators) decorate(evt->AdditionalDetails);
    return Decision::Continue;
}

Decision TypeFilterTelemetryReceiver::InternalHandleEvent(const Ref<TelemetryEvent>& evt) {
    const bool isListed = _typeFilters.Contains(TextOf(evt->EventType));
    return isListed == (Mode == Modes::Pass) ? Decision::Continue : Decision::Stop;
}

} // namespace Qz::DeferredSim
