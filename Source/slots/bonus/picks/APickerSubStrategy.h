#pragma once
// Handles the values behind the covers of a picker (PickerStrategy.h): finds them in the reply, shows them, and reports
// the pick to the host. A picker calls all of its sub-strategies in order, and passes each the result of the one
// before.
//
//     class CoinPick final : public APickerSubStrategy {
//         std::string GetNextPickValue(std::string value) override { return "COIN"; }
//         …
//     };
#include "slots/symbols/SlotSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

class APickerSubStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<APickerSubStrategy>& type);

    virtual Routine Init();                                      // picks can only be sent to the host after this
    virtual std::string GetNextPickValue(std::string value) = 0; // returns the value of the current pick
    virtual Words GetUnpickedValues(Words values) = 0;
    // Must ignore values of other sub-strategies. For its own values, must make the symbol show something, because the
    // picker treats an empty symbol as not picked yet.
    virtual void DisplayPickValue(SlotSymbolStrategy& slotSymbol, const std::string& pickValue) = 0;
    virtual Routine SendPickClaimRequest() = 0;
    virtual Routine SetAwardPlaqueMessages() = 0;
};

} // namespace ZodaDerira2::Strategies
