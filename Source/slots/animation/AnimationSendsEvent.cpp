#include "slots/animation/AnimationSendsEvent.h"

#include "runtime/types/Types.h"
#include "slots/animation/EventSenders.h"

namespace ZodaDerira2 {

void AnimationSendsEvent::Describe(DescriptionOf<AnimationSendsEvent>& type) {
    using Self = AnimationSendsEvent;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _onAnimationEvents, _eventData, _storeCompleteAction)
    type.Mark(IgnoredKeys{{"_isGlobalEvent"}});
    type.Method("AnimationComplete", &Self::AnimationComplete);
    type.Method("TriggerCodeAnimationEvents", &Self::TriggerCodeAnimationEvents);
    type.Method("TriggerCodeAnimationEvent", &Self::TriggerCodeAnimationEvent, {"index"});
    type.Method("DispatchEvent", &Self::DispatchEvent, {"isGlobal", "name", "data"});
}

void AnimationSendsEvent::AnimationComplete() {
    const auto callbacks = _storeCompleteAction ? OnAnimationComplete : std::exchange(OnAnimationComplete, {});
    for (const auto& callback : callbacks) callback();
}

void AnimationSendsEvent::TriggerCodeAnimationEvents() {
    for (size_t i = 0; i < _onAnimationEvents.size(); ++i) DispatchEvent(true, _onAnimationEvents[i], DataAt(i));
}

void AnimationSendsEvent::TriggerCodeAnimationEvent(int32_t index) {
    const auto at = static_cast<size_t>(index);
    if (index >= 0 && at < _onAnimationEvents.size()) DispatchEvent(true, _onAnimationEvents[at], DataAt(at));
}

void AnimationSendsEvent::DispatchEvent(bool, const std::string& name, const std::string& data) const {
    EventSystem* events = FindEventSystemOf(*this);
    if (events && !name.empty()) events->DispatchEvent(name, data);
}

namespace Strategies {

QZ_STRATEGY(DA2AnimationSendsEventStrategy, AViewStrategy,
            (AnimationSceneObject, ActionCallbackClassName, ActionCallbackMethodName),
            (DispatchArtEvent, AssignAnimationCompleteCallback, UnassignAnimationCompleteCallback,
             WaitForAnimationComplete),
            "IsGlobal")
QZ_STRATEGY(DA2AnimationSendsEventSymbolStrategy, ASlotSymbolSubStrategy,
            (AnimationSendsEventStrategy, SymbolActivateAnimationName, SymbolActiveAnimationName,
             SymbolInactiveAnimationName, SymbolLandAnimationName, SymbolLandedAnimationName),
            ())
QZ_STRATEGY(DA2AnimationSendsEventSymbolSubStrategy, ASlotSymbolSubStrategy, (AnimationSendsEventStrategy), ())

void DA2AnimationSendsEventStrategy::FinalizeStrategy() {
    if (AnimationSceneObject) AnimationSendsEvent = AnimationSceneObject->Get<ZodaDerira2::AnimationSendsEvent>();
    if (!ActionCallbackClassName.empty() && !ActionCallbackMethodName.empty())
        AssignAnimationCompleteCallback({ActionCallbackClassName, ActionCallbackMethodName});
}

Routine DA2AnimationSendsEventStrategy::DispatchArtEvent(Words words) {
    if (words.empty()) co_return;
    DispatchEvent(words[0]);
    co_await WaitForAnimationComplete();
}

Routine DA2AnimationSendsEventStrategy::WaitForAnimationComplete() {
    while (AnimationSendsEvent && !AnimationSendsEvent->OnAnimationComplete.empty()) co_await NextFrame();
}

void DA2AnimationSendsEventStrategy::AssignAnimationCompleteCallback(const Words& words) {
    const Type* type = words.size() < 2 ? nullptr : Types::Find("ZodaDerira2." + words[0]);
    const Method* method = type ? type->FindMethod(words[1]) : nullptr;
    if (!method || !method->isStatic) return;
    _callbacks.emplace_back([method] { method->Invoke(Place()); });
    if (AnimationSendsEvent)
        std::ranges::copy(_callbacks, std::back_inserter(AnimationSendsEvent->OnAnimationComplete));
}

void DA2AnimationSendsEventStrategy::UnassignAnimationCompleteCallback() {
    if (AnimationSendsEvent) AnimationSendsEvent->OnAnimationComplete.clear();
}

} // namespace Strategies
} // namespace ZodaDerira2
