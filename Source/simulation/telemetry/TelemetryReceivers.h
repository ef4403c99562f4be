#pragma once
// Standard receivers for building telemetry chains.
#include "core/events/DirectEventDispatcher.h"
#include "core/logging/QzLogger.h"
#include "runtime/collections/HashSet.h"
#include "runtime/types/Delegate.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryReceiver.h"

#include <functional>

namespace Qz::DeferredSim {

// The end of a chain. It does nothing.
class NullTelemetryReceiver final : public TelemetryReceiver {
public:
    static const Ref<NullTelemetryReceiver>& Singleton();
    void SetNextReceiver(const Ref<TelemetryReceiver>&) override {}

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>&) override {
        return ChainProcessingDecision::Stop;
    }
};

// Passes each event to callbacks, in the order in which the callbacks were added.
class DelegateTelemetryReceiver final : public TelemetryReceiver {
public:
    using Callback = Delegate<void(const Ref<TelemetryEvent>&)>;
    void AddOnTelemetryEvent(Callback callback) { _onTelemetryEvent.push_back(std::move(callback)); }
    void RemoveOnTelemetryEvent(const Callback& callback);

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& evt) override;

private:
    std::vector<Callback> _onTelemetryEvent;
};

class LoggingTelemetryReceiver final : public TelemetryReceiver {
public:
    explicit LoggingTelemetryReceiver(const Ref<Utils::IChannelLogger>& logger = {})
        : Logger(logger ? logger : Core::QzLogger::DefaultLogger) {}

    Ref<Utils::IChannelLogger> Logger; // may be null
    std::string Channel = "LoggingTelemetryReceiver";
    Utils::LoggingLevel LogLevel = Utils::LoggingLevel::Verbose;

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& evt) override;
};

// Publishes each event as a PublishTelemetryEvent.
class EventDispatchingTelemetryReceiver final : public TelemetryReceiver, public Core::IEventPublisher {
public:
    EventDispatchingTelemetryReceiver(Ref<Core::DirectEventDispatcher> eventDispatcher, std::string stream)
        : Stream(std::move(stream)), _eventDispatcher(std::move(eventDispatcher)) {}

    std::string Stream;
    Ref<Core::DirectEventDispatcher> EventDispatcher() const override { return _eventDispatcher; }
    void SetEventDispatcher(Ref<Core::DirectEventDispatcher> dispatcher) { _eventDispatcher = std::move(dispatcher); }

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& evt) override;

private:
    Ref<Core::DirectEventDispatcher> _eventDispatcher;
};

// Passes a copy of each event to a second chain.
class ForkingTelemetryReceiver final : public TelemetryReceiver {
public:
    explicit ForkingTelemetryReceiver(Ref<TelemetryReceiver> forkedReceiver)
        : ForkedReceiver(std::move(forkedReceiver)) {}
    Ref<TelemetryReceiver> ForkedReceiver;

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& evt) override;
};

// Adds details to events of certain types. The types are specified by name.
class DetailDecoratingTelemetryReceiver final : public TelemetryReceiver {
public:
    using Decorator = std::function<void(JsonObject& details)>;
    void AddDecorator(std::string_view type, Decorator decorator);

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& evt) override;

private:
    Dictionary<std::string, std::vector<Decorator>> _typeDecorators;
};

// Stops events of the listed types, or events of all other types, depending on the mode.
class TypeFilterTelemetryReceiver final : public TelemetryReceiver {
public:
    enum class Modes : int32_t { Block, Pass };
    Modes Mode = Modes::Block;
    void AddToFilterSet(std::string_view type) { _typeFilters.Add(std::string(type)); }

protected:
    ChainProcessingDecision InternalHandleEvent(const Ref<TelemetryEvent>& evt) override;

private:
    HashSet<std::string> _typeFilters;
};

} // namespace Qz::DeferredSim
