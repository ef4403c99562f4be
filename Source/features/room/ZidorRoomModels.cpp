#include "features/room/ZidorRoomModels.h"

namespace Brackwen::Client {

// The models are members of a second base class, so the member pointers must be cast.
#define ROUND_MODEL(NAME) type.Field(#NAME, static_cast<decltype(Self::NAME) Self::*>(&Self::NAME));

void ZidorRoomModels::Describe(DescriptionOf<ZidorRoomModels>& type) {
    using Self = ZidorRoomModels;
    type.Base<BrackwenDataProviderBase>();
    QZ_EXPAND(QZ_EXPAND(QZ_EACH(
        ROUND_MODEL, PowerupButtonState, PowerupCards, UsedPowerupCard, PowerupName, PowerupEnergy, PowerupEnergyCount,
        EnergyToUsePowerupCount, PowerupCooldown, IsBonusPowerup, ShowPowerupCTA, DaubHintsActive, AutoDaubActive,
        EventBoostActive, PassPointBoostActive, EventBoostImage, PassPointBoostImage, ShowEventLootTable,
        EventLootTableIcon, Cards, MyCardCount, CurrentCardPage, ShowCardSwapButton, ShowSingleCardSwapButton,
        ShowCardSwapCTA, ShowDaubCTA, IsSingleRoom, ShowWaitingUI, ShowIntroSequence, EnableBackButton, RoundOver,
        IsScriptedGame, RemainingWaitTime, ShowDialog, BallTrayTemplate, WaitingTemplate, RoundOverTemplate,
        IntroSequenceTemplate, EventRoundelTemplate, BingosRemaining, TotalPlayerCount, TotalCardCount, CardsLabel,
        OpponentZidorCall, Jackpots, WonJackpots, ZidorGameConnection, CheatPowerUpState)))
}

#undef ROUND_MODEL

Ref<CardModel> RoundModels::GetCard(int32_t cardIndex) const {
    return cardIndex >= 0 && cardIndex < Cards->Count() ? Cards->At<CardModel>(cardIndex) : nullptr;
}

Ref<CardSpaceModel> RoundModels::GetSpaceModel(int32_t cardIndex, int32_t number) const {
    const auto card = GetCard(cardIndex);
    return card ? card->FindSpace(number) : nullptr;
}

} // namespace Brackwen::Client
