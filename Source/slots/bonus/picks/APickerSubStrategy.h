#pragma once
// Handles the values behind the covers of a picker (PickerStrategy.h): reads them from the reply, shows them, and
// reports the pick to the host. A picker calls its sub-strategies in order, and passes the result of each to the next.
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

    virtual Routine Init();                                      // must be called before picks are sent to the host
    virtual std::string GetNextPickValue(std::string value) = 0; // returns the value of the current pick
    virtual Words GetUnpickedValues(Words values) = 0;
    // Must ignore the values of other sub-strategies. For its own values, must always display something on the symbol,
    // because the picker treats items with an empty symbol as not picked.
    virtual void DisplayPickValue(SlotSymbolStrategy& slotSymbol, const std::string& pickValue) = 0;
    virtual Routine SendPickClaimRequest() = 0;
    virtual Routine SetAwardPlaqueMessages() = 0;
};

} // namespace ZodaDerira2::Strategies
