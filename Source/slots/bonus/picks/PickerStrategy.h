#pragma once
// A bonus in which the player picks one of several covers to reveal a prize. The prize is determined in advance. After
// the pick, the other covers fade out and reveal the remaining values.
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
// Tapping a cover only requests the next state. RevealPickValue must be called first, because the claim, the other
// values and the plaque depend on it. The shroud covers only the symbols that weren't picked: PickedSlotSymbolZ places
// the picked symbol in front of the shroud, and UnpickedSlotSymbolZ places the others behind it.
#include "slots/bonus/picks/APickerSubStrategy.h"
#include "slots/bonus/picks/PickButtonStrategy.h"
#include "slots/strategies/SceneObjectListStrategy.h"

namespace ZodaDerira2::Strategies {

class PickerStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<PickerStrategy>& type);

private:
    Routine Init();
    Routine Reset(); // shows all covers again, and clears the symbols behind them
    void EnablePickButtons();
    void DisablePickButtons();
    Routine HighlightPickValue();
    Routine RevealPickValue();
    Routine SendPickClaimRequest();
    Routine RevealUnpickedValues();
    Routine ShowAwardPlaque();
    Routine HideAwardPlaque();
    Routine FadeSymbols(Words words); // seconds, initial alpha, final alpha
    Routine ShowShroud() { return SetShroudActive(true); }
    Routine HideShroud() { return SetShroudActive(false); }

    void HandlePickButtonPressed(Ref<BaseButton> button);
    Routine HighlightCurrentPick();
    Routine SetShroudActive(bool isActive);
    Routine SetPlaqueActive(bool isActive);
    Routine ScalePlaque(float from, float to, std::string ease);
    void ShowValue(SlotSymbolStrategy& symbol, const std::string& value, float depth);
    SlotSymbolStrategy* CurrentSymbol() const {
        return CurrentPickButton ? CurrentPickButton->SlotSymbol.Get() : nullptr;
    }
    PickButtonStrategy* FirstUnpicked();
    const std::vector<Handle<PickButtonStrategy>>& Buttons(); // removes buttons that scripts have destroyed

    std::vector<Handle<PickButtonStrategy>> PickButtons;
    std::vector<Handle<APickerSubStrategy>> SubStrategies;
    Handle<SceneObjectListStrategy> AwardPlaque;
    std::string ShroudPath = "Prefabs/Effects/BlockingPanel";
    Handle<SceneObject> Shroud, ShroudParent; // if Shroud isn't configured, it is built below ShroudParent
    float ShroudZ = 45, PickedSlotSymbolZ = 43, UnpickedSlotSymbolZ = 48;
    float PickHighlightDuration = 3, PickRevealDuration = 0;
    float AwardPlaqueScaleTime = 0.5f;
    std::string AwardPlaqueScaleUpEaseType = "BackOut", AwardPlaqueScaleDownEaseType = "BackIn";
    std::string PickButtonPressedTransitionName = "OnPickButtonPressed";

    Handle<PickButtonStrategy> CurrentPickButton; // the most recently picked item; also used by scripts
};

} // namespace ZodaDerira2::Strategies
