#pragma once
// Services of the machine for scripts: its money, bets, jackpots, and clock.
//
//     local claim = ClaimUtil:AddCurrencyClaim(500, CurrencyType.Chips) ClaimUtil:ClaimCurrency(claim)
//     WagerController.getTotalWager()                      -- 500, in chips
//     DispatchEvent("CHANGE_WAGER", WagerController.eWagerType.eBetMax, "eWagerType")
//     Time.TimeScale = 0.5                                 -- until the machine ends
//     GetPlayerPrefsManager():SetInt("Visits", 3)          -- outlives the machine; scripts only see their own values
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
struct LuaPool { // wraps a jackpot of the program, whose own class scripts can't use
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
    void Handle_ON_DESTROY(); // restores the time scale from before the machine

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
