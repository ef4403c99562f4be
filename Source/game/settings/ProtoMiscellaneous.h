#pragma once
// Miscellaneous settings of the game: the content "misc".
//
//     const auto misc = sim->ProtoResolver()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
//     if (misc->IsMet(misc->ShowChatButton, sim)) …                       // a condition that content leaves out isn't met
#include "game/MetaSimContext.h"
#include "game/ProtoRequirement.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/resources/ProtoResource.h"
#include "game/settings/ConnectivityConfiguration.h"
#include "game/settings/ReservedSettings.h"
#include "game/settings/StickersConfiguration.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Proto {

class ProtoFTUESequence;
class ProtoLootHandler;
class ProtoLootProvider;
class ProtoMinigame;
class ProtoPowerup;
class ProtoTacticalOffer;

// How bots get their pictures.
class BotProfileConfiguration final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<BotProfileConfiguration>& type);

    FixedPointNumber BotPicRatio = FixedPointNumber(1) / 4; // the share of bots that have a picture
    std::string BotPicUrlTemplate{"_Generic/BotProfiles/botpic_{0:D4}"};
    int32_t BotPicIndexMin = 0, BotPicIndexMax = 541;
};

class LeagueEventPayoutPreviewRange final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<LeagueEventPayoutPreviewRange>& type);

    Ref<LocalizedString> Label;
    int32_t PreviewRank = 0;
};

enum class eScoreRatingLevel : int32_t { Weak, Fair, Strong };
void Describe(DescriptionOf<eScoreRatingLevel>& type);

// A rating of powerup bundles. It applies from this score up to that of the next rating.
class PowerupScoreRating final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<PowerupScoreRating>& type);

    eScoreRatingLevel RatingLevel = eScoreRatingLevel::Weak;
    FixedPointNumber Score;
    Ref<LocalizedString> Label;
    std::string Image;
};

class FreePortalConfiguration final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<FreePortalConfiguration>& type);

    TimeSpan Interval, InitialDelay;
    ProtoRef<ProtoResource> FreePortalToken;
    int32_t Amount = 0;
};

// Settings of every player's simulation.
class MetaSimData final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<MetaSimData>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    ProtoRef<ProtoFTUESequence> LastFTUESequence;                  // the tutorial ends with it
    int32_t NumberOfWorkers = std::numeric_limits<int32_t>::max(); // not used yet
    Array<ProtoRef<ProtoLootHandler>> LootHandlers;
    Array<ProtoRef<ProtoLootProvider>> LootProviders;
};

class ProtoMiscellaneous final : public ProtoObject {
public:
    using Condition = Ref<Express::CompiledExpression<MetaSimContext, bool>>;
    using Amount = Ref<Express::CompiledExpression<MetaSimContext, int32_t>>;
    using Requirement = Ref<ProtoRequirement<MetaSimContext>>;

    ProtoMiscellaneous();
    static void Describe(DescriptionOf<ProtoMiscellaneous>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    static bool IsMet(const Condition& condition, const Ref<MetaSimulation>& sim) {
        return condition && condition->Evaluate(New<MetaSimContext>(sim));
    }
    std::string DefaultDrevaskStripScene() const {
        return _defaultDrevaskStripScene.empty() ? "DrevaskStrip" : _defaultDrevaskStripScene;
    }

    // Rounds.
    TimeSpan AutoDaubDelay, DaubHintDelay, CardSwapHintDelay, RoomSelectionSaveDuration;
    int32_t PreZidorRoomJackpotTooltipDelay = 0, ZidorRemainingToPlayVFX = 0;
    Condition SkipPowerupRollExp;
    std::vector<Ref<PowerupScoreRating>> PowerupScoreRatings; // the lowest first
    Array<ProtoRef<ProtoPowerup>> PreselectedPowerups;        // for rounds that the player enters without a bundle

    // Screens and features.
    Condition ShowMetaHUD, ShowQuestAddToasters, ShowQuestCompleteToasters, ShowToasters, ShowNotificationPrompt,
        ShowChatButton, ShowCampaignBackButton, ShowSlotsSelectExitFTUE, ShowStarInfoCTA;
    Condition ChipDripUnlockedExp, CollectionsUnlockedExp, TasksUnlockedExp, LeagueEventBannerUnlockedExp,
        PlayerProfileUnlockedExp, ClubZidorLocked;
    Requirement MinigamesUnlockReqs, ClubUnlockReqs, GiveFTUEStoreItem;
    Array<ProtoRef<ProtoMinigame>> Minigames; // players can choose from these
    Condition EnableTacticalOfferPopups, EnableEventPopups;
    int32_t ScreenPopupLimit = 0, MinimumBadgeSlots = 0, ZidorPassLevelUnlock = 0;
    std::vector<Ref<LeagueEventPayoutPreviewRange>> LeagueEventPayoutPreviewRanges;

    // Rewards and purchases.
    Ref<MetaSimData> MetaSim;                     // may be null
    Ref<FreePortalConfiguration> FreePortaConfig; // may be null
    Ref<LootTable<MetaSimContext>> StartingLoot;  // for new players; may be null
    bool LPStoreActive = false;
    TimeSpan LPRewardInterval;
    int32_t LPRewardTotalIntervals = 0; // per day
    Amount LPRewardIntervalAmount;
    int32_t PurchaseFormulaAVGNumber = 0;
    TimeSpan LoadingWaitForIAPsTimeout;
    // The store's gifts for each day of the week, and for new players.
    ProtoRef<ProtoTacticalOffer> SundayDailyStoreFreeItem, MondayDailyStoreFreeItem, TuesdayDailyStoreFreeItem,
        WednesdayDailyStoreFreeItem, ThursdayDailyStoreFreeItem, FridayDailyStoreFreeItem, SaturdayDailyStoreFreeItem,
        FTUEDailyStoreFreeItem;
    Ref<LootTable<MetaSimContext>> DonateStickerLoot; // for each donation to a clubmate; may be null

    // Reviews of the game.
    std::vector<std::string> AppReviewFeedbackTypes;
    Requirement AppReviewShowReqs;
    int32_t AppReviewTotalDismisses = 0, NumberStarToSendRate = 0, MinCardNumberPerDaySendRate = 0,
            ZidorCountPerMatchSendRate = 0;
    TimeSpan AppReviewTimeDelay, FeedbackCooldownTime, Rate5StarsCooldownTime;

    // Audio events.
    std::string MusicLobby{"music_lobby"}, MusicLobbyWithIntro{"music_lobby_with_intro"};
    std::string StripAmbience{"strip_ambience"}, StopStripAmbience{"stop_strip_ambience"};
    std::string PreZidorAmbience{"pre_zidor_ambience"}, StopPreZidorAmbience{"stop_pre_zidor_ambience"};

    // Players.
    int32_t AgeRequirement = 0;
    bool VerifyAgeIOS = false, VerifyAgeAndroid = false;
    std::vector<int32_t> LegacyLevelProgression; // for very old players
    std::vector<int64_t> QzIDWhiteList;
    std::string AppleAccountDeletionLink;

    // The client.
    TimeSpan TimeForceRestart, ScoreboardCacheExpiryTime, CollectableRequestExpiryTime;
    bool TerritoryMultitouchEnabled = false, ZidorRoomMultitouchEnabled = false;
    Ref<ConnectivityConfiguration> ConnectivityConfig;
    Ref<BotProfileConfiguration> BotProfileConfig;
    Ref<StickersConfiguration> StickersConfig;

    // Not used yet (ReservedSettings.h).
    Ref<InventoryConfiguration> GearInventoryConfig, MetaCharacterInventoryConfig;
    Ref<TrainingConfiguration> TrainingConfig;
    Ref<Express::CompiledExpression<IZidorPlaceContext, int32_t>> ZidorPlaceValueExp;

private:
    std::string _defaultDrevaskStripScene;
};

} // namespace Brackwen::Sim::Proto
