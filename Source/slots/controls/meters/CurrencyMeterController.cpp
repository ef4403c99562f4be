#include "slots/controls/meters/CurrencyMeterController.h"

#include "engine/ui/DescribeComponent.h"

namespace ZodaDerira2 {

QZ_COMPONENT(CurrencyMeterController, Component, Currency, currencyRollUp)

void CurrencyMeterController::Enabled() {
    using Self = CurrencyMeterController;
    const std::string& name = TypeOf<CurrencyType>().Enumerators()[static_cast<size_t>(Currency)].name;
    _events = EventsGroup(SlotGame::Of(*this).Events);
    _events.RegisterEvent("Claim" + name, HandlerOf(this, &Self::OnClaimCurrency));
    _events.RegisterEvent(name + "Generate", HandlerOf(this, &Self::AddCurrencyClaim));
    _events.RegisterEvent("ResetMeters", HandlerOf(this, &Self::OnUpdateCurrencyDisplay));
    _events.RegisterEvent("UpdateChipDisplay", HandlerOf(this, &Self::OnUpdateCurrencyDisplay));
    // The balance may have changed while the meter was hidden. Claims are kept, because they aren't paid yet.
    if (currencyRollUp) currencyRollUp->UpdateRollUpTarget(Balance());
}

int64_t CurrencyMeterController::Balance() const {
    return Currency == CurrencyType::Premium ? 0 : SlotGame::Of(*this).Host->GetCurrencyBalance();
}

void CurrencyMeterController::OnUpdateCurrencyDisplay(const Value& data) {
    using Flags = Dictionary<std::string, bool>;
    if (!currencyRollUp) return;
    const bool* rollUp = data.Is<Flags>() ? data.As<Flags>().Find("rollup") : nullptr;
    const bool isRolling = data.Is<Flags>() ? rollUp && *rollUp : true;
    currencyRollUp->SetRollUpTarget(Balance(), !isRolling);
}

void CurrencyMeterController::AddCurrencyClaim(const Value& claim) {
    if (currencyRollUp && claim.Is<Claim>())
        currencyRollUp->AddClaim(claim.As<Claim>().claimID, claim.As<Claim>().value);
}

void CurrencyMeterController::OnClaimCurrency(const Value& claimId) {
    if (!claimId.Is<int32_t>()) return QzLogger::LogError("Slots", "claimId is not a number");
    if (currencyRollUp) currencyRollUp->RedeemRollup(claimId.As<int32_t>());
}

} // namespace ZodaDerira2
