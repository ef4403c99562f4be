#pragma once
// Knows what is behind the covers of a picker: where it is in the reply, how it looks, and how the host is told of the
// pick. A picker calls all of its sub-strategies in order, and each gets the result of the one before.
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
    virtual std::string GetNextPickValue(std::string value) = 0; // for the pick that is being made
    virtual Words GetUnpickedValues(Words values) = 0;
    // Does nothing if the value isn't one of its own; otherwise the symbol shows something afterwards.
    virtual void DisplayPickValue(SlotSymbolStrategy& slotSymbol, const std::string& pickValue) = 0;
    virtual Routine SendPickClaimRequest() = 0;
    virtual Routine SetAwardPlaqueMessages() = 0;
};

} // namespace ZodaDerira2::Strategies
