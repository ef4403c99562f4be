#include "slots/animation/Choreography.h"

#include "runtime/text/Strings.h"

namespace ZodaDerira2 {

void DA2ChoreographyEventListener::RegisterEvents(const Words& names) {
    for (const std::string& name : names)
        if (!name.empty()) _events.RegisterEvent(name, HandlerOf(this, &DA2ChoreographyEventListener::OnEvent));
}

void DA2ChoreographyEventListener::RegisterEventDelegate(const Callback& callback) {
    UnregisterEventDelegate(callback);
    _callbacks.push_back(callback);
}

void DA2ChoreographyEventListener::OnEvent() {
    for (const Callback& callback : std::vector(_callbacks)) callback();
}

namespace Strategies {

QZ_STRATEGY(AGE2ChoreographyEventStrategy, AViewStrategy, (), ())

void DA2ChoreographyEventHandlerStrategy::Describe(DescriptionOf<DA2ChoreographyEventHandlerStrategy>& type) {
    using Self = DA2ChoreographyEventHandlerStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ChoreographyEventStrategies, EventToStrategyMapping)
    type.Method("DispatchEvent", &AViewStrategy::CallWithWords<&Self::DispatchNamedEvent>, {"words"});
}

void DA2ChoreographyEventHandlerStrategy::FinalizeStrategy() {
    for (const std::string& mapping : EventToStrategyMapping) {
        const size_t colon = mapping.find(':');
        if (colon == std::string::npos) {
            QzLogger::LogWarning("Slots", "{0}: \"{1}\" doesn't have the form Event:Class,Class.", Owner().Name,
                                 mapping);
            continue;
        }
        const std::string event = mapping.substr(0, colon);
        for (const std::string_view name : Split(std::string_view(mapping).substr(colon + 1), ','))
            for (const auto& choreography : ChoreographyEventStrategies)
                if (choreography->GetType().Name() == name) choreography->ExecuteOn(event);
    }
}

void DA2ChoreographyEventHandlerStrategy::DispatchNamedEvent(const Words& words) {
    const std::string name = Word(words, 0);
    if (!name.empty()) DispatchEvent(name, Word(words, 1));
}

} // namespace Strategies
} // namespace ZodaDerira2
