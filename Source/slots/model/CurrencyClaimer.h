#pragma once
// Delays the payout of the player's winnings until they have been shown.
//
//     auto& claims = game.Service<CurrencyClaimer>();
//     const int32_t claim = claims.AddCurrencyClaim(500);       // sends "ChipsGenerate" to the meters
//     claims.ClaimCurrency(claim);                              // sends "ClaimChips" and CurrencyWon(500), only once
//     claims.ClaimCurrency(0);                                  // makes the meters reread the player's chips
//
//     const Ref<ShownClaim> win = New<ShownClaim>(game, claim); // pays the chips even if the show is interrupted
//     ShowChips(game, win, ChipsOf("HUGE"));                    // WinChips.h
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
    void ClaimAll(); // called when the machine closes, because it can't show wins any more

private:
    SlotGame& _game;
    int32_t _lastId = 0;
    struct Won {
        int64_t amount;
        CurrencyType type;
    };
    Dictionary<int32_t, Won> _claims; // by id
};

// A claim whose win is being shown. It is paid when Claim() is called, or at the latest when this object is destroyed.
class ShownClaim : public Object {
public:
    ShownClaim(SlotGame& game, int32_t claimId) : _game(RefTo(&game)), _claimId(claimId) {}
    ~ShownClaim() override;
    void Claim(); // only the first call has an effect

private:
    Ref<SlotGame> _game;
    int32_t _claimId;
    bool _isClaimed = false;
};

} // namespace ZodaDerira2
