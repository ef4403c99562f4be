#pragma once
// Knows what stands behind the covers of a picker: where the reply has it, how it looks, and how the host hears of the
// pick. A picker asks all of its own in their order, and each gets what the one before has made.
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

    virtual Routine Init();                                      // the host can be told of picks then
    virtual std::string GetNextPickValue(std::string value) = 0; // of the pick that is being made
    virtual Words GetUnpickedValues(Words values) = 0;
    // Afterwards the symbol shows something, or the value wasn't one of its own.
    virtual void DisplayPickValue(SlotSymbolStrategy& slotSymbol, const std::string& pickValue) = 0;
    virtual Routine SendPickClaimRequest() = 0;
    virtual Routine SetAwardPlaqueMessages() = 0;
};

} // namespace ZodaDerira2::Strategies
