#include "game/zidor/minigames/Minigames.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

void IMinigameCostContext::Describe(DescriptionOf<IMinigameCostContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>();
    type.Property("BetAmount", &IMinigameCostContext::GetBetAmount);
}

QZ_ENUMERATION(eMinigameType, Basic, Slots)

QZ_CONTENT(ProtoMinigame, Category("minigames"), QZ_KEY(FeatureUnlockRequirement, "feature_requirement"),
           QZ_KEY(Enabled, "enabled"), QZ_KEY(StatId, "stat_id").Required(), QZ_KEY(TelemetryName, "telemetry_name"),
           QZ_KEY(FriendlyName, "friendly_name").Translated(), QZ_KEY(ShortName, "short_name").Translated(),
           QZ_KEY(Description, "description").Translated(), QZ_KEY(Background, "background"),
           QZ_KEY(Image, "selection_image"), QZ_KEY(MinigameType, "type"), QZ_KEY(CurrencyIcon, "currency_icon"),
           QZ_KEY(RewardPileImage, "reward_pile_img"), QZ_KEY(SlotsGameData, "slots_game_data"),
           QZ_KEY(CostPerPlay, "cost_per_play").Required().Validated())

void ProtoSlotsGame::Describe(DescriptionOf<ProtoSlotsGame>& type) {
    ProtoDescription b(type);
    b.Ignored();
    b.Property("GameId", &ProtoSlotsGame::GameId);
    QZ_KEY(SymbolNames, "symbol_names");
    QZ_KEY(BaseBetAmount, "base_bet_amount");
    QZ_KEY(GlobalMultiplier, "global_multiplier");
    QZ_KEY(ResourceIn, "resource_in");
    QZ_KEY(ResourceOutPrimary, "resource_out_primary");
    QZ_KEY(ResourceOutSecondary, "resource_out_secondary");
    QZ_KEY(PayoutMultipliers, "payout_multipliers");
    QZ_KEY(PaylineCount, "payline_count");
    QZ_KEY(JackpotValues, "jackpot_values");
    QZ_KEY(CelebrationLevelThresholds, "celebration_level_thresholds");
    QZ_KEY(CelebrationLevels, "celebration_levels");
    QZ_KEY(OutOfCurrencyBehavior, "out_of_currency_behavior");
    QZ_KEY(OutOfCurrencyTitle, "out_of_currency_title");
    QZ_KEY(OutOfCurrencyMessage, "out_of_currency_message");
    QZ_KEY(OutOfCurrencyButtonLabel, "out_of_currency_button_label");
}

} // namespace Brackwen::Sim::Proto
