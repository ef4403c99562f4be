#pragma once
// Handles pickers with a symbol or a number of free spins behind each cover. The reply's "Primary" is the player's
// prize, and its "Alternates" are the values behind the other covers.
//
//     "Prizes": {"Type": "SymbolOrFreeSpinPickerSubStrategy", "MetaData": {"PickClaimIsOffPaid": false},
//                "Strategies": {"AwardPlaqueFreeSpinMessage": "PlaqueSpins", "AwardPlaqueSlotSymbol": "PlaqueSymbol"}}
//     "call Prizes SetPickClaimIsOffPaid true"       for picks of paid spins: the plaque shows a symbol and spins
//
// Symbols show free spins with the look "FreeSpin". The look's child "Value" has a Label for the number of spins.
#include "slots/bonus/picks/APickerSubStrategy.h"
#include "slots/controls/MessageStrategy.h"
#include "slots/model/PlainModels.h"

namespace ZodaDerira2::Strategies {

class SymbolOrFreeSpinPickerSubStrategy final : public APickerSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolOrFreeSpinPickerSubStrategy>& type);

    void Destroyed() override;
    Routine Init() override;
    std::string GetNextPickValue(std::string value) override;
    Words GetUnpickedValues(Words values) override;
    void DisplayPickValue(SlotSymbolStrategy& slotSymbol, const std::string& pickValue) override;
    Routine SendPickClaimRequest() override; // does nothing if the host has already accepted the pick
    Routine SetAwardPlaqueMessages() override;
    int32_t GetPicksRemaining() const { return _hasPicked ? 0 : 1; }

private:
    // A value is the name of a symbol, or FreeSpinSymbolNamePrefix followed by the number of spins.
    std::string ValueOf(const SymbolOrFreeSpinPickGameChoiceDTO& choice) const;
    bool AreFreeSpins(const std::string& value) const { return value.find(FreeSpinSymbolNamePrefix) != value.npos; }
    std::string SpinCountIn(const std::string& value) const;

    void SetPickClaimIsOffPaid(const Words& words) { PickClaimIsOffPaid = Word(words, 0) == "true"; }
    Routine ShowMessage(Handle<MessageStrategy> message, bool isShown, Vec3 place);

    Handle<MessageStrategy> AwardPlaqueFreeSpinMessage, AwardPlaqueSymbolWinMessage;
    Handle<SlotSymbolStrategy> AwardPlaqueSlotSymbol;
    std::string FreeSpinAwardedReplaceValue = "<FreeSpinsAwarded>"; // placeholder in AwardPlaqueFreeSpinMessage
    std::string FreeSpinSymbolNamePrefix = "FreeSpin", SymbolValueObjectName = "Value";
    bool PickClaimIsOffPaid = true;

    std::string _pickValue;
    bool _hasPicked = false;
    Ref<SymbolOrFreeSpinPickModelStrategy> _claimed; // the last pick that the host has accepted
    std::string _freeSpinText;
    Vec3 _freeSpinPlace, _symbolPlace, _symbolWinPlace;       // positions on a plaque that shows all parts
    std::vector<std::pair<Handle<SceneObject>, Vec3>> _parts; // the plaque's parts and their positions
};

} // namespace ZodaDerira2::Strategies
