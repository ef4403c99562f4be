#pragma once
// A bonus in which the player lifts one of several covers. The prize is decided beforehand. Afterwards, the other
// covers fade away, and show what was behind them.
//
//     "Picker": {"Type": "PickerStrategy", "Tags": {"ShroudParent": "Chests"}, "MetaData": {"PickRevealDuration": 0.5},
//                "Strategies": {"PickButtons": ["Chest0", "Chest1", "Chest2"], "SubStrategies": "Prizes", "AwardPlaque": "Plaque"}}
//     "States": {
//       "InitState": {"EnterSequence": ["wait Picker Init", …]},          // once, before the plaque's texts change
//       "Pick": {"EnterSequence": ["wait Picker Reset", "call Picker EnablePickButtons"],
//                "Transition": {"OnPickButtonPressed": "Picked"}},
//       "Picked": {"EnterSequence": ["wait Picker RevealPickValue", "wait Picker SendPickClaimRequest",
//                  "wait Picker RevealUnpickedValues", "wait Picker ShowAwardPlaque", …, "wait Picker HideAwardPlaque"]}}
//
// A touch only requests the next state. RevealPickValue must come first: the claim, the other values and the plaque
// depend on it. The shroud covers only the symbols that weren't picked: PickedSlotSymbolZ puts the picked symbol in
// front of it, and UnpickedSlotSymbolZ puts the others behind it.
#include "slots/bonus/picks/APickerSubStrategy.h"
#include "slots/bonus/picks/PickButtonStrategy.h"
#include "slots/strategies/SceneObjectListStrategy.h"

namespace ZodaDerira2::Strategies {

class PickerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<PickerStrategy>& type);

private:
    Routine Init();
    Routine Reset(); // shows all covers again, with nothing behind them
    void EnablePickButtons();
    void DisablePickButtons();
    Routine HighlightPickValue();
    Routine RevealPickValue();
    Routine SendPickClaimRequest();
    Routine RevealUnpickedValues();
    Routine ShowAwardPlaque();
    Routine HideAwardPlaque();
    Routine FadeSymbols(Words words); // seconds, and the alpha at the start and at the end
    Routine ShowShroud() { return SetShroudActive(true); }
    Routine HideShroud() { return SetShroudActive(false); }

    void HandlePickButtonPressed(Ref<BaseButton> button);
    Routine HighlightCurrentPick();
    Routine SetShroudActive(bool isActive);
    Routine SetPlaqueActive(bool isActive);
    Routine ScalePlaque(float from, float to, std::string ease);
    void Show(SlotSymbolStrategy& symbol, const std::string& value, float depth);
    SlotSymbolStrategy* CurrentSymbol() const {
        return CurrentPickButton ? CurrentPickButton->SlotSymbol.Get() : nullptr;
    }
    PickButtonStrategy* FirstUnpicked();
    const std::vector<Handle<PickButtonStrategy>>& Buttons(); // without those that a script has destroyed

    std::vector<Handle<PickButtonStrategy>> PickButtons;
    std::vector<Handle<APickerSubStrategy>> SubStrategies;
    Handle<SceneObjectListStrategy> AwardPlaque;
    std::string ShroudPath = "Prefabs/Effects/BlockingPanel";
    Handle<SceneObject> Shroud, ShroudParent; // Shroud is built below ShroudParent, unless it is configured
    float ShroudZ = 45, PickedSlotSymbolZ = 43, UnpickedSlotSymbolZ = 48;
    float PickHighlightDuration = 3, PickRevealDuration = 0;
    float AwardPlaqueScaleTime = 0.5f;
    std::string AwardPlaqueScaleUpEaseType = "BackOut", AwardPlaqueScaleDownEaseType = "BackIn";
    std::string PickButtonPressedTransitionName = "OnPickButtonPressed";

    Handle<PickButtonStrategy> CurrentPickButton; // the last one that was picked, also for scripts
};

} // namespace ZodaDerira2::Strategies
