#include "slots/strategies/BaseViewStrategy.h"

#include "runtime/text/Strings.h"

namespace ZodaDerira2::Strategies {

void BaseViewStrategy::Describe(DescriptionOf<BaseViewStrategy>& type) {
    using Self = BaseViewStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_SEQUENCE_METHOD, InitializationComplete, Wait, WaitRealTime, SendStateTransition, SendStageTransition,
            EvaluateTrigger, EvaluateTriggerList, DispatchSymbolEvent, ShowHud, HideHud, WaitForDialogs)
    type.Method("DispatchEvent", &AViewStrategy::Step<&Self::DispatchNamedEvent>, {"words"});
}

Routine BaseViewStrategy::InitializationComplete() {
    DispatchEvent(CoreEvents::INIT_COMPLETE);
    co_await NextFrame();
}

Routine BaseViewStrategy::Wait(Words words) { co_await TimeSpan::FromSeconds(Word(words, 0, 0.1f)); }

Routine BaseViewStrategy::WaitRealTime(Words words) {
    for (float left = Word(words, 0, 0.1f); left > cTimeTolerance; left -= GetWorld().RealFrameSeconds())
        co_await NextFrame();
}

Routine BaseViewStrategy::SendStateTransition(Words words) {
    DispatchEvent(CoreEvents::CHANGE_STATE, Word(words, 0));
    co_await NextFrame();
}

Routine BaseViewStrategy::SendStageTransition(Words words) {
    DispatchEvent(CoreEvents::CHANGE_STAGE, words);
    co_await NextFrame();
}

void BaseViewStrategy::EvaluateTrigger(const Words& words) {
    if (words.size() > 1 && IsTriggeredAt(words, 1)) DispatchEvent(CoreEvents::CHANGE_STATE, words[0]);
}

void BaseViewStrategy::EvaluateTriggerList(const Words& words) {
    for (size_t i = 1; i < words.size(); ++i)
        if (!IsTriggeredAt(words, i)) return;
    if (!words.empty()) DispatchEvent(CoreEvents::CHANGE_STATE, words[0]);
}

void BaseViewStrategy::DispatchNamedEvent(const Words& words) {
    const std::string data = Word(words, 1, "null");
    if (IsTriggeredAt(words, 2)) DispatchEvent(Word(words, 0), data == "null" ? Value() : Value(data));
}

void BaseViewStrategy::DispatchSymbolEvent(const Words& words) {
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

Routine BaseViewStrategy::WaitForDialogs() {
    while (Game().Host->ShouldPauseGameplay()) co_await NextFrame();
}

bool BaseViewStrategy::IsTriggeredAt(const Words& words, size_t at) const {
    return at >= words.size() || Game().Models.IsTriggered(words[at]);
}

} // namespace ZodaDerira2::Strategies
