#include "slots/model/CurrencyClaimer.h"

#include "runtime/tasks/UnseenFailures.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(CurrencyType, Chips, Premium, Vouchers)
QZ_RECORD(Claim, claimID, value)

static const std::string& NameOf(CurrencyType type) {
    return TypeOf<CurrencyType>().Enumerators()[static_cast<size_t>(type)].name;
}

int32_t CurrencyClaimer::AddCurrencyClaim(int64_t totalWinnings, CurrencyType type) {
    const Claim claim{++_lastId, totalWinnings};
    _claims.Add(claim.claimID, {totalWinnings, type});
    _game.Events->DispatchEvent(NameOf(type) + "Generate", claim);
    return claim.claimID;
}

void CurrencyClaimer::ClaimCurrency(int32_t claimId) {
    if (claimId == 0) return _game.UpdateChipDisplay(true, true);
    const Won* found = _claims.Find(claimId);
    if (!found) return;
    const Won won = *found;
    _claims.Remove(claimId);
    _game.Events->DispatchEvent("Claim" + NameOf(won.type), claimId);
    _game.CurrencyWon.Invoke(won.amount);
}

void CurrencyClaimer::ClaimAll() {
    while (_claims.Count() > 0) ClaimCurrency((*_claims.begin()).first);
}

void ShownClaim::Claim() {
    if (!std::exchange(_isClaimed, true)) _game->Service<CurrencyClaimer>().ClaimCurrency(_claimId);
}

ShownClaim::~ShownClaim() {
    try {
        Claim();
    } catch (...) {
        ReportUnseenFailure(std::current_exception());
    }
}

} // namespace ZodaDerira2
