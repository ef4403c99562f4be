#pragma once
// Keeps what the player has won until it has been shown to him.
//
//     auto& claims = game.Service<CurrencyClaimer>();
//     const int32_t claim = claims.AddCurrencyClaim(500);       // "ChipsGenerate" with it: meters listen
//     claims.ClaimCurrency(claim);                              // CurrencyWon with 500, once
//     claims.ClaimCurrency(0);                                  // whoever shows his chips reads them anew
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

enum class CurrencyType : int32_t { Chips, Premium, Vouchers };
void Describe(DescriptionOf<CurrencyType>& type);

struct Claim {
    static void Describe(DescriptionOf<Claim>& type);
    int32_t claimID = 0;
    int64_t value = 0;
};

class CurrencyClaimer : public Object {
public:
    explicit CurrencyClaimer(SlotGame& game) : _game(game) {}

    int32_t AddCurrencyClaim(int64_t totalWinnings, CurrencyType type = CurrencyType::Chips);
    void ClaimCurrency(int32_t claimId);

private:
    SlotGame& _game;
    int32_t _lastId = 0;
    Dictionary<int32_t, int64_t> _claims; // amounts by id
};

} // namespace ZodaDerira2
