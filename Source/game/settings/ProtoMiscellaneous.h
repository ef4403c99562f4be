#pragma once
// Miscellaneous game settings from the content object "misc".
//
//     const auto misc = sim->ProtoResolver()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
//     if (misc->IsMet(misc->ShowChatButton, sim)) …                       // false if the content has no such condition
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

// Settings for the profile pictures of bots.
class BotProfileConfiguration final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<BotProfileConfiguration>& type);

    FixedPointNumber BotPicRatio = FixedPointNumber(1) / 4; // the fraction of bots that have a picture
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

// A rating for powerup bundles. It applies from its own Score up to the Score of the next rating.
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

// Settings that apply to every player's simulation.
class MetaSimData final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<MetaSimData>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    ProtoRef<ProtoFTUESequence> LastFTUESequence;                  // the last sequence of the tutorial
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
    std::vector<Ref<PowerupScoreRating>> PowerupScoreRatings; // sorted by ascending Score
    Array<ProtoRef<ProtoPowerup>> PreselectedPowerups;        // used if a player starts a round without a bundle

    // Screens and features.
    Condition ShowMetaHUD, ShowQuestAddToasters, ShowQuestCompleteToasters, ShowToasters, ShowNotificationPrompt,
        ShowChatButton, ShowCampaignBackButton, ShowSlotsSelectExitFTUE, ShowStarInfoCTA;
    Condition ChipDripUnlockedExp, CollectionsUnlockedExp, TasksUnlockedExp, LeagueEventBannerUnlockedExp,
        PlayerProfileUnlockedExp, ClubZidorLocked;
    Requirement MinigamesUnlockReqs, ClubUnlockReqs, GiveFTUEStoreItem;
    Array<ProtoRef<ProtoMinigame>> Minigames; // the minigames that players can choose from
    Condition EnableTacticalOfferPopups, EnableEventPopups;
    int32_t ScreenPopupLimit = 0, MinimumBadgeSlots = 0, ZidorPassLevelUnlock = 0;
    std::vector<Ref<LeagueEventPayoutPreviewRange>> LeagueEventPayoutPreviewRanges;

    // Rewards and purchases.
    Ref<MetaSimData> MetaSim;                     // may be null
    Ref<FreePortalConfiguration> FreePortaConfig; // may be null
    Ref<LootTable<MetaSimContext>> StartingLoot;  // for new players; may be null
    bool LPStoreActive = false;
    TimeSpan LPRewardInterval;
    int32_t LPRewardTotalIntervals = 0; // number of intervals per day
    Amount LPRewardIntervalAmount;
    int32_t PurchaseFormulaAVGNumber = 0;
    TimeSpan LoadingWaitForIAPsTimeout;
    // The store's free items for each day of the week, and for new players.
    ProtoRef<ProtoTacticalOffer> SundayDailyStoreFreeItem, MondayDailyStoreFreeItem, TuesdayDailyStoreFreeItem,
        WednesdayDailyStoreFreeItem, ThursdayDailyStoreFreeItem, FridayDailyStoreFreeItem, SaturdayDailyStoreFreeItem,
        FTUEDailyStoreFreeItem;
    Ref<LootTable<MetaSimContext>> DonateStickerLoot; // reward for each donation to a club member; may be null

    // App reviews.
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
    std::vector<int32_t> LegacyLevelProgression; // for migrating players from old versions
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
