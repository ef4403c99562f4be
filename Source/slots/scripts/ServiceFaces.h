#pragma once
// Lets scripts use services of the machine: currency claims, bets, jackpots, time and stored settings.
//
//     local claim = ClaimUtil:AddCurrencyClaim(500, CurrencyType.Chips) ClaimUtil:ClaimCurrency(claim)
//     WagerController.getTotalWager()                      -- 500, in chips
//     DispatchEvent("CHANGE_WAGER", WagerController.eWagerType.eBetMax, "eWagerType")
//     Time.TimeScale = 0.5                                 -- reset when the machine ends
//     GetPlayerPrefsManager():SetInt("Visits", 3)          -- outlives the machine; scripts only see their own settings
#include "engine/device/Preferences.h"
#include "slots/bonus/jackpots/IProgressivesMetaModel.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

struct ClaimsFace {
    static void Describe(DescriptionOf<ClaimsFace>& type);
};
struct WagersFace {
    static void Describe(DescriptionOf<WagersFace>& type);
};
struct JackpotsFace {
    static void Describe(DescriptionOf<JackpotsFace>& type);
};
struct LuaPool { // wraps a jackpot pool, because scripts can't use the program's own class
    static void Describe(DescriptionOf<LuaPool>& type);
    Ref<IProgressivePool> pool;
};

class LuaTime final : public Object {
public:
    static void Describe(DescriptionOf<LuaTime>& type);
    explicit LuaTime(SlotGame& game);

private:
    float GetScale() const { return _game.GetWorld().GameTime.TimeScale; }
    void SetScale(float scale);
    void Handle_ON_DESTROY(); // restores the original time scale

    SlotGame& _game;
    EventsGroup _events;
    std::optional<float> _scaleBefore;
};

class LuaPreferences final : public Object {
public:
    static void Describe(DescriptionOf<LuaPreferences>& type);
    explicit LuaPreferences(SlotGame& game) : _game(game) {}

private:
    std::string KeyToWrite(const std::string& key, size_t length = 0) const; // throws if scripts have stored too much
    SlotGame& _game;
};

} // namespace ZodaDerira2
