#include "slots/strategies/AViewStrategy.h"

#include "runtime/text/Strings.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2 {

Ref<PendingRoutine> PendingRoutine::OwnedBy(Component& component, Routine routine) {
    const auto run = [](Handle<Component> owner, Routine routine) -> Routine {
        if (!owner) co_return;
        const RoutineHost& routines = owner->GetWorld().Routines;
        const RoutineId id = owner->StartRoutine(std::move(routine));
        while (routines.IsRunning(id)) co_await NextFrame();
    };
    return New<PendingRoutine>(run(&component, std::move(routine)));
}

Routine PendingRoutine::Take() {
    return std::exchange(_routine, []() -> Routine { co_return; }());
}

void AViewStrategy::Describe(DescriptionOf<AViewStrategy>& type) {
    using Self = AViewStrategy;
    type.Base<Component>();
    QZ_EACH(QZ_STRATEGY_METHOD, InitializationComplete, Wait, WaitRealTime, SendStateTransition, SendStageTransition,
            EvaluateTrigger, EvaluateTriggerList, DispatchSymbolEvent, ShowHud, HideHud, WaitForDialogs)
    type.Method("DispatchEvent", &Self::CallWithWords<&Self::DispatchNamedEvent>, {"words"});
}

Routine AViewStrategy::InitializationComplete() {
    DispatchEvent(CoreEvents::INIT_COMPLETE);
    co_await NextFrame();
}

Routine AViewStrategy::Wait(Words words) { co_await TimeSpan::FromSeconds(Word(words, 0, 0.1f)); }

Routine AViewStrategy::WaitRealTime(Words words) {
    for (float left = Word(words, 0, 0.1f); left > cTimeTolerance; left -= GetWorld().RealFrameSeconds())
        co_await NextFrame();
}

Routine AViewStrategy::SendStateTransition(Words words) {
    DispatchEvent(CoreEvents::CHANGE_STATE, Word(words, 0));
    co_await NextFrame();
}

Routine AViewStrategy::SendStageTransition(Words words) {
    DispatchEvent(CoreEvents::CHANGE_STAGE, words);
    co_await NextFrame();
}

void AViewStrategy::EvaluateTrigger(const Words& words) {
    if (words.size() > 1 && IsTriggeredAt(words, 1)) DispatchEvent(CoreEvents::CHANGE_STATE, words[0]);
}

void AViewStrategy::EvaluateTriggerList(const Words& words) {
    for (size_t i = 1; i < words.size(); ++i)
        if (!IsTriggeredAt(words, i)) return;
    if (!words.empty()) DispatchEvent(CoreEvents::CHANGE_STATE, words[0]);
}

void AViewStrategy::DispatchNamedEvent(const Words& words) {
    const std::string data = Word(words, 1, "null");
    if (IsTriggeredAt(words, 2)) DispatchEvent(Word(words, 0), data == "null" ? Value() : Value(data));
}

void AViewStrategy::DispatchSymbolEvent(const Words& words) {
    static constexpr int32_t cNoSymbol = -1;
    std::vector<int32_t> symbols;
    if (words.size() > 1 && words[1] == "null") {
        symbols = {cNoSymbol, cNoSymbol};
    } else if (words.size() > 1) {
        for (const std::string_view part : Split(words[1], ','))
            symbols.push_back(TryParse<int32_t>(part).value_or(cNoSymbol));
        symbols.resize(std::max<size_t>(symbols.size(), 3), cNoSymbol);
    }
    if (IsTriggeredAt(words, 2)) DispatchEvent(Word(words, 0), symbols);
}

Routine AViewStrategy::WaitForDialogs() {
    while (Game().Host->ShouldPauseGameplay()) co_await NextFrame();
}

void AViewStrategy::PlaySound(const std::string& name) const {
    if (!name.empty()) DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.SoundName = name});
}

void AViewStrategy::StopSound(const std::string& name) const {
    if (name.empty()) return;
    DispatchEvent(CoreEvents::SOUND_EVENT,
                  SoundEventData{.Handler = SoundEventHandler::StopSoundEffect, .SoundName = name});
}

bool AViewStrategy::IsTriggeredAt(const Words& words, size_t at) const {
    return at >= words.size() || Game().Models.IsTriggered(words[at]);
}

} // namespace ZodaDerira2
