#include "slots/strategies/ObjectToggles.h"

#include "runtime/text/Strings.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(TaggedFSStateObjectStrategy, AViewStrategy, (NormalStateTags, FreeSpinStateTags), (OnState))
QZ_STRATEGY(ModelValueToObjectToggleStrategy, AViewStrategy, (SceneObjects, ModelDataName), (Init))

void TaggedFSStateObjectStrategy::OnState(const Words& states) {
    if (states.empty()) return;
    const auto setActive = [&](const Words& tags, bool isActive) {
        for (const std::string& tag : tags)
            if (SceneObject* object = Game().Tags.Get(tag)) object->SetActive(isActive);
    };
    const bool isFreeSpin = EqualsIgnoringCase(states[0], "FreeSpin");
    setActive(NormalStateTags, !isFreeSpin);
    setActive(FreeSpinStateTags, isFreeSpin);
}

static void ShowDigit(const SceneObject& holder, char digit) {
    for (const auto& child : holder.Children()) child->SetActive(child->Name == std::string_view(&digit, 1));
}

Routine ModelValueToObjectToggleStrategy::Init() {
    if (SceneObjects.empty()) co_return;
    const std::string text = Values().Get<std::string>(ModelDataName);
    size_t next = 0;
    for (const std::string_view number : Split(text, ' ')) {
        const size_t tens = std::exchange(next, next + 2);
        if (number.empty() || tens + 1 >= SceneObjects.size()) continue;
        const bool hasOneDigit = number.size() == 1;
        ShowDigit(*SceneObjects[tens], hasOneDigit ? '0' : number[0]);
        ShowDigit(*SceneObjects[tens + 1], hasOneDigit ? number[0] : number[1]);
    }
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
