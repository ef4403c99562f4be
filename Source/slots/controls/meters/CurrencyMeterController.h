#pragma once
// Shows the player's balance, and counts up wins once they have been celebrated. "ChipsGenerate" adds a Claim,
// "ClaimChips" counts up the claim with the given id, and "UpdateChipDisplay" refreshes the balance. Premium and
// Vouchers have events of their own.
//
//     {"type": "CurrencyMeterController", "Currency": "Chips", "currencyRollUp": "Amount:RollUpTextField"}
#include "slots/controls/meters/RollUpTextField.h"
#include "slots/model/CurrencyClaimer.h"

namespace ZodaDerira2 {

class CurrencyMeterController final : public Component {
public:
    static void Describe(DescriptionOf<CurrencyMeterController>& type);
    void Enabled() override;
    void Disabled() override { _events.UnRegisterAll(); }

private:
    int64_t Balance() const;
    void OnUpdateCurrencyDisplay(const Value& data);
    void AddCurrencyClaim(const Value& claim);
    void OnClaimCurrency(const Value& claimId);

    CurrencyType Currency = CurrencyType::Chips;
    Handle<RollUpTextField> currencyRollUp;
    EventsGroup _events;
};

} // namespace ZodaDerira2
