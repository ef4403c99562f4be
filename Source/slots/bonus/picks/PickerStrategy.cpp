#include "slots/bonus/picks/PickerStrategy.h"

#include "slots/scene/SceneObjects.h"
#include "slots/strategies/InTurn.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(PickerStrategy, AViewStrategy,
            (PickButtons, SubStrategies, AwardPlaque, ShroudPath, Shroud, ShroudParent, ShroudZ, PickedSlotSymbolZ,
             UnpickedSlotSymbolZ, PickHighlightDuration, PickRevealDuration, AwardPlaqueScaleTime,
             AwardPlaqueScaleUpEaseType, AwardPlaqueScaleDownEaseType, PickButtonPressedTransitionName,
             CurrentPickButton),
            (Init, Reset, EnablePickButtons, DisablePickButtons, HighlightPickValue, RevealPickValue,
             SendPickClaimRequest, RevealUnpickedValues, ShowAwardPlaque, HideAwardPlaque, FadeSymbols, ShowShroud,
             HideShroud),
            "AwardPlaqueDisplayTime")

const std::vector<Handle<PickButtonStrategy>>& PickerStrategy::Buttons() {
    std::erase_if(PickButtons, [](const auto& button) { return !button; });
    return PickButtons;
}

Routine PickerStrategy::Init() {
    for (const auto& button : Buttons()) button->Init({this, &PickerStrategy::HandlePickButtonPressed});
    co_await InTurn(SubStrategies, &APickerSubStrategy::Init);
    co_await SetPlaqueActive(false);
    if (!Shroud && ShroudParent) {
        Ref<SceneObject> built;
        co_await BuildSceneObject(*this, "_tolvanex/_common/zodaderira2", ShroudPath, built,
                                  {.parent = ShroudParent.Get(), .offset = {0, 0, ShroudZ}});
        Shroud = built.Get();
        if (Shroud) Shroud->SetActive(false);
    }
    co_await NextFrame();
}

Routine PickerStrategy::Reset() {
    for (const auto& button : Buttons()) {
        SetAlpha(*button->ButtonObject, 1);
        button->ButtonObject->SetActive(true);
        if (button->SlotSymbol) button->SlotSymbol->Clear();
    }
    co_await SetPlaqueActive(false);
    co_await HideShroud();
}

void PickerStrategy::EnablePickButtons() {
    for (const auto& button : Buttons())
        if (!button->IsPicked()) button->Enable();
}
void PickerStrategy::DisablePickButtons() {
    for (const auto& button : Buttons()) button->Disable();
}

void PickerStrategy::HandlePickButtonPressed(Ref<BaseButton> pressed) {
    DisablePickButtons();
    const auto& all = Buttons();
    const auto found =
        std::ranges::find(all, pressed.Get(), [](const auto& button) { return button->ButtonComponent.Get(); });
    if (found == all.end()) return;
    CurrentPickButton = *found;
    DispatchEvent(CoreEvents::CHANGE_STATE, PickButtonPressedTransitionName);
}

Routine PickerStrategy::HighlightPickValue() {
    StartRoutine(HighlightCurrentPick());
    co_await NextFrame();
}

Routine PickerStrategy::HighlightCurrentPick() {
    const Handle<SlotSymbolStrategy> symbol = CurrentSymbol();
    if (!symbol) co_return;
    symbol->ShowHighlight();
    co_await TimeSpan::FromSeconds(PickHighlightDuration);
    if (symbol) symbol->HideHighlight();
}

void PickerStrategy::ShowValue(SlotSymbolStrategy& symbol, const std::string& value, float depth) {
    symbol.SlotSymbolObject->Place.depth = depth;
    for (const auto& subStrategy : SubStrategies)
        if (subStrategy) subStrategy->DisplayPickValue(symbol, value);
}

Routine PickerStrategy::RevealPickValue() {
    std::string value;
    for (const auto& subStrategy : SubStrategies)
        if (subStrategy) value = subStrategy->GetNextPickValue(std::move(value));
    if (SlotSymbolStrategy* symbol = CurrentSymbol()) {
        ShowValue(*symbol, value, PickedSlotSymbolZ);
        CurrentPickButton->ButtonObject->SetActive(false);
    }
    co_await NextFrame();
}

Routine PickerStrategy::SendPickClaimRequest() {
    co_await InTurn(SubStrategies, &APickerSubStrategy::SendPickClaimRequest);
    co_await NextFrame();
}

PickButtonStrategy* PickerStrategy::FirstUnpicked() {
    for (const auto& button : Buttons())
        if (button->SlotSymbol && !button->IsPicked()) return button.Get();
    return nullptr;
}

Routine PickerStrategy::RevealUnpickedValues() {
    if (Shroud) Shroud->SetActive(true);
    Words values;
    for (const auto& subStrategy : SubStrategies)
        if (subStrategy) values = subStrategy->GetUnpickedValues(std::move(values));
    for (const std::string& value : values)
        if (const auto* button = FirstUnpicked()) ShowValue(*button->SlotSymbol, value, UnpickedSlotSymbolZ);

    std::vector<Handle<SceneObject>> covers;
    for (const auto& button : Buttons())
        if (button->ButtonObject->IsActive()) covers.push_back(button->ButtonObject);
    for (const auto& cover : covers) StartRoutine(Fade(*cover, PickRevealDuration, 1, 0));
    co_await TimeSpan::FromSeconds(PickRevealDuration);
    for (const auto& cover : covers)
        if (cover) cover->SetActive(false);
    co_await NextFrame();
}

Routine PickerStrategy::SetPlaqueActive(bool isActive) {
    if (AwardPlaque) co_await AwardPlaque->SetActive({isActive ? "true" : "false"});
}

Routine PickerStrategy::ScalePlaque(float from, float to, std::string ease) {
    if (AwardPlaque)
        co_await AwardPlaque->TweenLocalScale(
            {TextOf(AwardPlaqueScaleTime), TextOf(from), TextOf(to), std::move(ease)});
}

Routine PickerStrategy::ShowAwardPlaque() {
    co_await InTurn(SubStrategies, &APickerSubStrategy::SetAwardPlaqueMessages);
    if (AwardPlaque) co_await AwardPlaque->SetLocalScale({"0"});
    co_await SetPlaqueActive(true);
    co_await ScalePlaque(0, 1, AwardPlaqueScaleUpEaseType);
}
Routine PickerStrategy::HideAwardPlaque() {
    co_await ScalePlaque(1, 0, AwardPlaqueScaleDownEaseType);
    co_await SetPlaqueActive(false);
}

Routine PickerStrategy::FadeSymbols(Words words) {
    for (const auto& button : Buttons())
        if (button->SlotSymbol) StartRoutine(button->SlotSymbol->Fade(words));
    co_await TimeSpan::FromSeconds(Word(words, 0, 0.0f));
}

Routine PickerStrategy::SetShroudActive(bool isActive) {
    if (Shroud) Shroud->SetActive(isActive);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
