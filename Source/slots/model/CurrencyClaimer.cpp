#include "slots/model/CurrencyClaimer.h"

#include "runtime/tasks/UnseenFailures.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(CurrencyType, Chips, Premium, Vouchers)
QZ_RECORD(Claim, claimID, value)

int32_t CurrencyClaimer::AddCurrencyClaim(int64_t totalWinnings, CurrencyType type) {
    const Claim claim{++_lastId, totalWinnings};
    _claims.Add(claim.claimID, claim.value);
    const std::string& name = TypeOf<CurrencyType>().Enumerators()[static_cast<size_t>(type)].name;
    _game.Events->DispatchEvent(name + "Generate", claim);
    return claim.claimID;
}

void CurrencyClaimer::ClaimCurrency(int32_t claimId) {
    if (claimId == 0) return _game.UpdateChipDisplay(true, true);
    const int64_t* amount = _claims.Find(claimId);
    if (!amount) return;
    const int64_t won = *amount;
    _claims.Remove(claimId);
    _game.CurrencyWon.Invoke(won);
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
