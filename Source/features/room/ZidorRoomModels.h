#pragma once
// All models to which the screen of a round can bind, using the names of the members. ZidorRoomDataProvider and its
// parts update the models.
#include "features/room/CardModel.h"
#include "features/room/RoomModels.h"
#include "features/room/ZidorGameConnectionModel.h"

namespace Brackwen::Client {

// Copies share the same models.
struct RoundModels {
    enum class PowerupState : int32_t { Disabled, Charging, Ready, Cooldown, Completed };

    // The powerup button and the upcoming powerups, in the order in which they will be used.
    Own<IntModel> PowerupButtonState; // a PowerupState
    Own<ArrayModel> PowerupCards;     // PowerupCardModels
    Own<PowerupCardModel> UsedPowerupCard;
    Own<StringModel> PowerupName;
    Own<FloatModel> PowerupEnergy; // from 0 to 1; at 1, the next powerup is ready
    Own<IntModel> PowerupEnergyCount, EnergyToUsePowerupCount;
    Own<FloatModel> PowerupCooldown; // from 1 down to 0
    Own<BoolModel> IsBonusPowerup, ShowPowerupCTA;

    // The active boosts, and the badge of a live event.
    Own<BoolModel> DaubHintsActive, AutoDaubActive, EventBoostActive, PassPointBoostActive;
    Own<SpriteModel> EventBoostImage, PassPointBoostImage;
    Own<BoolModel> ShowEventLootTable;
    Own<TemplateModel> EventLootTableIcon;

    // The cards and the page that is shown.
    Own<ArrayModel> Cards; // CardModels
    Own<IntModel> MyCardCount, CurrentCardPage;
    Own<BoolModel> ShowCardSwapButton, ShowSingleCardSwapButton, ShowCardSwapCTA, ShowDaubCTA;
    Own<BoolModel> IsSingleRoom;

    // The state of the round.
    Own<BoolModel> ShowWaitingUI, ShowIntroSequence, EnableBackButton, RoundOver, IsScriptedGame;
    Own<IntModel> RemainingWaitTime; // seconds
    Own<BoolModel> ShowDialog{true};
    Own<TemplateModel> BallTrayTemplate, WaitingTemplate, RoundOverTemplate, IntroSequenceTemplate,
        EventRoundelTemplate;
    Own<IntModel> BingosRemaining;
    Own<StringModel> TotalPlayerCount, TotalCardCount, CardsLabel;
    Own<OpponentZidorCallModel> OpponentZidorCall;
    Own<ArrayModel> Jackpots;  // JackpotDisplayModels
    Own<IntModel> WonJackpots; // total amount of the jackpots that are being celebrated
    Own<ZidorGameConnectionModel> ZidorGameConnection;

    // For testers. RoomCheats may also add the models "CardIndexOptions" and "PowerUpOptions".
    Own<StringModel> CheatPowerUpState;

    // GetCard() and GetSpaceModel() return null if there is no match.
    Ref<CardModel> GetCard(int32_t cardIndex) const;
    Ref<CardSpaceModel> GetSpaceModel(int32_t cardIndex, int32_t number) const;
};

class ZidorRoomModels : public BrackwenDataProviderBase, public RoundModels {
public:
    static void Describe(DescriptionOf<ZidorRoomModels>& type);
};

} // namespace Brackwen::Client
