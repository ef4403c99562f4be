#include "game/zidor/minigames/Minigames.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

void IMinigameCostContext::Describe(DescriptionOf<IMinigameCostContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>();
    type.Property("BetAmount", &IMinigameCostContext::GetBetAmount);
}

QZ_ENUMERATION(eMinigameType, Basic, Slots)

CONTENT(ProtoMinigame, Category("minigames"), KEY(FeatureUnlockRequirement, "feature_requirement"),
        KEY(Enabled, "enabled"), KEY(StatId, "stat_id").Required(), KEY(TelemetryName, "telemetry_name"),
        KEY(FriendlyName, "friendly_name"), KEY(ShortName, "short_name"), KEY(Description, "description"),
        KEY(Background, "background"), KEY(Image, "selection_image"), KEY(MinigameType, "type"),
        KEY(CurrencyIcon, "currency_icon"), KEY(RewardPileImage, "reward_pile_img"),
        KEY(SlotsGameData, "slots_game_data"), KEY(CostPerPlay, "cost_per_play").Required())

void ProtoSlotsGame::Describe(DescriptionOf<ProtoSlotsGame>& type) {
    ProtoDescription b(type);
    b.Ignored();
    b.Property("GameId", &ProtoSlotsGame::GameId);
    KEY(SymbolNames, "symbol_names");
    KEY(BaseBetAmount, "base_bet_amount");
    KEY(GlobalMultiplier, "global_multiplier");
    KEY(ResourceIn, "resource_in");
    KEY(ResourceOutPrimary, "resource_out_primary");
    KEY(ResourceOutSecondary, "resource_out_secondary");
    KEY(PayoutMultipliers, "payout_multipliers");
    KEY(PaylineCount, "payline_count");
    KEY(JackpotValues, "jackpot_values");
    KEY(CelebrationLevelThresholds, "celebration_level_thresholds");
    KEY(CelebrationLevels, "celebration_levels");
    KEY(OutOfCurrencyBehavior, "out_of_currency_behavior");
    KEY(OutOfCurrencyTitle, "out_of_currency_title");
    KEY(OutOfCurrencyMessage, "out_of_currency_message");
    KEY(OutOfCurrencyButtonLabel, "out_of_currency_button_label");
}

} // namespace Brackwen::Sim::Proto
