#pragma once
// A bingo room: its cards and patterns, how fast it plays, what it costs and pays, and how the client shows it.
//
//     "zidor_rooms": {"london": {"card": "zidor_cards.classic", "zidor_patterns": ["zidor_patterns.row_1", …],
//                                "ball_interval": "3s", "max_players": 50, "total_zidor_percent": 0.6, …}}
//
// Data/content/zidor_rooms.json has a complete example.
#include "game/zidor/content/PowerupRolls.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Proto {

class ProtoBotSettings;
class ProtoColor32;
class ProtoPayTablePage;
class ProtoScheduledEvent;
class ProtoScriptedZidorGame;
class ProtoSingleZidorRoomData;
class ProtoStickerCollection;
class ProtoZidorAward;
class ProtoZidorCard;
class ProtoZidorColumnCollection;

// A number of cards that players can choose.
class CardAmountOption final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<CardAmountOption>& type);

    int32_t Amount = 0;
    std::string Icon;
    Ref<ProtoRequirement<ICardAmountOptionUnlockContext>> UnlockRequirement;
    int32_t EnergyCost = 0; // daubs that charge a powerup
    int32_t StarsRequired = 0;
};

class UnlockableFeature final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<UnlockableFeature>& type);

    std::string Name;
    Ref<ProtoRequirement<IZidorRoomFeatureUnlockContext>> UnlockRequirement;
};

// Names of templates and images of the client.
class ZidorRoomSceneElements final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ZidorRoomSceneElements>& type);

    std::string BackgroundTemplate, WaitingTemplate, RoundOverTemplate, ZidorCardTemplate, BallTrayTemplate;
    std::string ZidorBallTemplate, IntroSequenceTemplate, EventRoundelTemplate, AwardsLeaderboardOverlayTemplate;
    std::string AwardsEventCollectiblesTemplate, AlternateThemePowerupImage;
    ProtoRef<ProtoZidorColumnCollection> ZidorColumns;
};

class ProtoZidorRoom final : public ProtoObject {
public:
    enum class ERoomType : int32_t { Classic, Single }; // with patterns, or with items under the spaces
    enum class EItemHiddenType : int32_t { Hidden, Mask };
    using ResultContext = IMetaSimZidorGameResultContext;
    using UnlockContext = IZidorRoomFeatureUnlockContext;

    ProtoZidorRoom();
    static void Describe(DescriptionOf<ProtoZidorRoom>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override;
    void Validate(IValidationServices& services) override;

    // By the number of cards. There are none for numbers other than 1, 2 and 4.
    Dictionary<int32_t, TimeSpan> PowerupCooldowns() const;
    // Null if neither the room nor the powerup has one.
    Ref<LootTable<PowerupContext>> GetLootTableForPowerup(const Ref<ProtoPowerup>& powerup) const;
    // `ranking` starts at 1. If there are fewer rewards, returns the last one.
    const Ref<LootTable<IBetContext>>& GetZidorPlaceReward(int32_t ranking) const;

    // The chips by which bots are ranked: for the place of each bingo, and for the number of bingos on each card.
    int32_t GetZidorPlaceRank(const Ref<IBetContext>& context, int32_t ranking) const;
    int32_t GetZidorCardRank(const Ref<IBetContext>& context, int32_t zidorCount) const;
    static int32_t GetChipCount(const Ref<IBetContext>& context, const Ref<LootTable<IBetContext>>& rewards);
    std::vector<Ref<BetContext>> GetValidBetContexts() const;

    int32_t MinimumBet(const Ref<MetaSimulation>& sim);
    // Whether a bundle of powerups can only be used with the number of cards for which it was rolled.
    bool GetPowerupsSplitByCard(const Ref<MetaSimulation>& sim) const;
    // All powerups that players can get before a round or find on their cards, without duplicates.
    std::vector<ProtoRef<ProtoPowerup>> AvailablePowerups() const;
    std::string GetTodayScoreboardName(const MetaSimulation& sim) const;
    std::string GetYesterdayScoreboardName(const MetaSimulation& sim) const;

    // The round.
    ERoomType RoomType = ERoomType::Classic;
    ProtoRef<ProtoZidorCard> ZidorCard;
    Array<ProtoRef<ProtoZidorPattern>> ZidorPatterns;
    int32_t MaxPlayers = 0;
    int32_t BingosPerCard = 0;
    FixedPointNumber TotalZidorPercent; // the number of bingos in a round, divided by its number of cards
    TimeSpan BallInterval;
    FixedPointNumber PowerballChance; // for each ball
    FixedPointNumber PowerballBonus, PowerballQuadBonus;
    bool AllowIllegalDaub = false, AutoDaub = false, AutoZidor = false;
    TimeSpan OneCardPowerupCooldown, TwoCardPowerupCooldown, FourCardPowerupCooldown;
    int32_t RoundStartBufferTimeSeconds = 0, RoundEndDisableZidorRoomBufferTimeSeconds = 0;
    int32_t ZidorCallDelayAfterCountdownAnim = 0;
    Array<ProtoRef<ProtoScriptedZidorGame>> ScriptedZidorGames;
    ProtoRef<ProtoBotSettings> BotSettings;
    ProtoRef<ProtoSingleZidorRoomData> SingleRoomData;

    // Price and requirements.
    Ref<ProtoCosts<IZidorCostContext>> CostToPlay;
    Array<ProtoRef<ProtoZidorBetLevel>> BetLevels;
    int32_t MaxBetXPMultiplier = 1;
    Array<Ref<CardAmountOption>> CardAmountsAvailable;
    Ref<ProtoRequirement<UnlockContext>> UnlockRequirement, VisibilityRequirement;
    Array<Ref<UnlockableFeature>> UnlockableFeatures;
    bool SuppressUnlockCelebration = false, IsComingSoon = false, Hidden = false;

    // Rewards.
    Ref<LootTable<IBetContext>> DaubReward;
    Array<Ref<LootTable<IBetContext>>> ZidorPlaceRewards; // for the first place, the second, …
    Array<ProtoRef<ProtoZidorAward>> ZidorRewards;        // for the first bingo on a card, the second, …
    Ref<ZidorJackpot> RoomJackpot;
    ProtoRef<ProtoBonusBetTierRewards> BonusBetTierRewards;
    Ref<LootTable<ResultContext>> FtueLoot; // after the round
    Ref<ProtoRequirement<ResultContext>> FtueLootRequirement;
    int32_t LPProgressForPlaying = 0, LPProgressForFinishing = 0;
    ProtoRef<ProtoStickerCollection> StickerCollection;

    // Powerups.
    ProtoRef<ProtoPowerup> ThemePowerup;
    Ref<PreplacedPowerupTable> PreplacedPowerups;
    Dictionary<ProtoRef<ProtoPowerup>, Ref<LootTable<PowerupContext>>> PowerupLoot;
    Ref<RollSettings> PowerupRollSettings;
    Ref<Express::CompiledExpression<MetaSimContext, bool>> SplitPowerupsByCardCount;

    // The live event that adds this room to an adventure point, if any. ProtoScheduledEvent sets it.
    ProtoRef<ProtoScheduledEvent> RoomEvent;

    // Presentation in the client.
    std::string FriendlyName, FriendlyDescription, ScoreboardName, ComingSoonMessage;
    std::string PreZidorDialogTemplate, LockedInfoTemplate, ComingSoonTemplate, PowerupRollPanelTemplate;
    std::string AwardsDialogTemplate, RoomImage, LockedRoomImage, HostImage, Scene;
    std::string RoomSelectSound, Music, DaubSound, GameCountdownSound;
    int32_t LayoutSortOrder = 0;
    Array<std::string> TerritoryIcons, AdditionalSoundbanks;
    Array<ProtoRef<ProtoColor32>> ColumnColors;
    Array<ProtoRef<ProtoPayTablePage>> PaytablePages;
    Ref<ZidorRoomSceneElements> ZidorRoomElements;
    Dictionary<std::string, std::string> VOAudioCues, ZidorFlyoffTemplates, RoomEventData;
};
void Describe(DescriptionOf<ProtoZidorRoom::ERoomType>& type);
void Describe(DescriptionOf<ProtoZidorRoom::EItemHiddenType>& type);

} // namespace Brackwen::Sim::Proto
