#pragma once
// Holds back the player's winnings until they have been shown.
//
//     auto& claims = game.Service<CurrencyClaimer>();
//     const int32_t claim = claims.AddCurrencyClaim(500);       // sends "ChipsGenerate", for meters
//     claims.ClaimCurrency(claim);                              // sends "ClaimChips" and CurrencyWon(500), only once
//     claims.ClaimCurrency(0);                                  // makes meters read the player's chips again
//
//     const Ref<ShownClaim> win = New<ShownClaim>(game, claim); // the player gets it, however the show ends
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
    void ClaimAll(); // called when the machine ends, because it can't show any more wins

private:
    SlotGame& _game;
    int32_t _lastId = 0;
    struct Won {
        int64_t amount;
        CurrencyType type;
    };
    Dictionary<int32_t, Won> _claims; // by id
};

// A claim that is being shown. The player gets it when Claim is called, or at the latest when this object is destroyed.
class ShownClaim : public Object {
public:
    ShownClaim(SlotGame& game, int32_t claimId) : _game(RefTo(&game)), _claimId(claimId) {}
    ~ShownClaim() override;
    void Claim(); // only the first call counts

private:
    Ref<SlotGame> _game;
    int32_t _claimId;
    bool _isClaimed = false;
};

} // namespace ZodaDerira2
