#pragma once
// A bingo room: its cards, patterns, pace, price and rewards, and its presentation in the client.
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

// A number of cards that players can choose to play with.
class CardAmountOption final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<CardAmountOption>& type);

    int32_t Amount = 0;
    std::string Icon;
    Ref<ProtoRequirement<ICardAmountOptionUnlockContext>> UnlockRequirement;
    int32_t EnergyCost = 0; // number of daubs that charge a powerup
    int32_t StarsRequired = 0;
};

class UnlockableFeature final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<UnlockableFeature>& type);

    std::string Name;
    Ref<ProtoRequirement<IZidorRoomFeatureUnlockContext>> UnlockRequirement;
};

// Names of the client's templates and images.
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
    enum class ERoomType : int32_t { Classic, Single }; // Single: items are hidden under the spaces
    enum class EItemHiddenType : int32_t { Hidden, Mask };
    using ResultContext = IMetaSimZidorGameResultContext;
    using UnlockContext = IZidorRoomFeatureUnlockContext;

    ProtoZidorRoom();
    static void Describe(DescriptionOf<ProtoZidorRoom>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override;
    void Validate(IValidationServices& services) override;

    // Returns the cooldowns by number of cards: 1, 2 or 4.
    Dictionary<int32_t, TimeSpan> PowerupCooldowns() const;
    // Returns the room's loot table for the powerup, or else the powerup's own table. May return null.
    Ref<LootTable<PowerupContext>> GetLootTableForPowerup(const Ref<ProtoPowerup>& powerup) const;
    // Returns the reward for a place, starting at 1. If there are fewer rewards, returns the last one.
    const Ref<LootTable<IBetContext>>& GetZidorPlaceReward(int32_t ranking) const;

    // Return the chips by which bots are ranked: for the place of a bingo, and for the number of bingos on a card.
    int32_t GetZidorPlaceRank(const Ref<IBetContext>& context, int32_t ranking) const;
    int32_t GetZidorCardRank(const Ref<IBetContext>& context, int32_t zidorCount) const;
    static int32_t GetChipCount(const Ref<IBetContext>& context, const Ref<LootTable<IBetContext>>& rewards);
    std::vector<Ref<BetContext>> GetValidBetContexts() const;

    int32_t MinimumBet(const Ref<MetaSimulation>& sim);
    // Returns whether a powerup bundle can only be used with the number of cards for which it was rolled.
    bool GetPowerupsSplitByCard(const Ref<MetaSimulation>& sim) const;
    // Returns all powerups that players can roll before a round or find on their cards, without duplicates.
    std::vector<ProtoRef<ProtoPowerup>> AvailablePowerups() const;
    std::string GetTodayScoreboardName(const MetaSimulation& sim) const;
    std::string GetYesterdayScoreboardName(const MetaSimulation& sim) const;

    // Rules of the round.
    ERoomType RoomType = ERoomType::Classic;
    ProtoRef<ProtoZidorCard> ZidorCard;
    Array<ProtoRef<ProtoZidorPattern>> ZidorPatterns;
    int32_t MaxPlayers = 0;
    int32_t BingosPerCard = 0;
    FixedPointNumber TotalZidorPercent; // number of bingos in a round, divided by its number of cards
    TimeSpan BallInterval;
    FixedPointNumber PowerballChance; // probability for each ball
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
    Array<Ref<LootTable<IBetContext>>> ZidorPlaceRewards; // by place: the first, the second, …
    Array<ProtoRef<ProtoZidorAward>> ZidorRewards;        // by bingos on a card: one, two, …
    Ref<ZidorJackpot> RoomJackpot;
    ProtoRef<ProtoBonusBetTierRewards> BonusBetTierRewards;
    Ref<LootTable<ResultContext>> FtueLoot; // loot for new players, after a round
    Ref<ProtoRequirement<ResultContext>> FtueLootRequirement;
    int32_t LPProgressForPlaying = 0, LPProgressForFinishing = 0;
    ProtoRef<ProtoStickerCollection> StickerCollection;

    // Powerups.
    ProtoRef<ProtoPowerup> ThemePowerup;
    Ref<PreplacedPowerupTable> PreplacedPowerups;
    Dictionary<ProtoRef<ProtoPowerup>, Ref<LootTable<PowerupContext>>> PowerupLoot;
    Ref<RollSettings> PowerupRollSettings;
    Ref<Express::CompiledExpression<MetaSimContext, bool>> SplitPowerupsByCardCount;

    // The last live event in the content that has this room, if any. ProtoScheduledEvent sets it. For the events that
    // are running, see EventScheduler::GetActiveEventsIn().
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
