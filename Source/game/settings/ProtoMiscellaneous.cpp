#include "game/settings/ProtoMiscellaneous.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/loot/TableReach.h"
#include "game/loot/providers/LootHandler.h"
#include "game/loot/providers/ProtoLootProvider.h"
#include "game/offers/ProtoTacticalOffer.h"
#include "game/tutorial/ProtoFTUE.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/minigames/Minigames.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(eScoreRatingLevel, Weak, Fair, Strong)

void BotProfileConfiguration::Describe(DescriptionOf<BotProfileConfiguration>& type) {
    ProtoDescription b(type);
    QZ_KEY(BotPicRatio, "bot_pic_ratio");
    QZ_KEY(BotPicUrlTemplate, "bot_pic_url_template");
    QZ_KEY(BotPicIndexMin, "bot_pic_min");
    QZ_KEY(BotPicIndexMax, "bot_pic_max");
}

void LeagueEventPayoutPreviewRange::Describe(DescriptionOf<LeagueEventPayoutPreviewRange>& type) {
    ProtoDescription b(type);
    QZ_KEY(Label, "label");
    QZ_KEY(PreviewRank, "preview_rank");
}

void PowerupScoreRating::Describe(DescriptionOf<PowerupScoreRating>& type) {
    ProtoDescription b(type);
    QZ_KEY(RatingLevel, "rating_level");
    QZ_KEY(Score, "score");
    QZ_KEY(Label, "label");
    QZ_KEY(Image, "image");
}

void FreePortalConfiguration::Describe(DescriptionOf<FreePortalConfiguration>& type) {
    ProtoDescription b(type);
    QZ_KEY(Interval, "interval");
    QZ_KEY(InitialDelay, "initial_delay");
    QZ_KEY(FreePortalToken, "resource").Required();
    QZ_KEY(Amount, "amount");
}

void MetaSimData::Describe(DescriptionOf<MetaSimData>& type) {
    ProtoDescription b(type);
    QZ_KEY(LastFTUESequence, "last_initial_ftue_sequence");
    QZ_KEY(NumberOfWorkers, "number_of_workers");
    b.Field("LootHandlers", &MetaSimData::LootHandlers).Mark(Serialization::SerializedField());
    b.Field("LootProviders", &MetaSimData::LootProviders).Mark(Serialization::SerializedField());
}

// Reads references from an array, or from an object whose keys are ignored.
template<class T> static void ReadReferences(const JsonNode& json, Array<ProtoRef<T>>& refs) {
    std::vector<JsonNode> nodes = json.ChildNodesArray();
    for (const auto& [name, node] : json.ChildNodes()) nodes.push_back(node);
    for (const JsonNode& node : nodes)
        if (ProtoRef<T> ref; node.GetValue(ref) && ref.HasValue()) refs.push_back(ref);
}

void MetaSimData::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoComponent::InitFromJsonNode(services, json);
    ReadReferences(json.GetChild("loot_handlers"), LootHandlers);
    ReadReferences(json.GetChild("loot_providers"), LootProviders);
}

ProtoMiscellaneous::ProtoMiscellaneous()
    : ConnectivityConfig(New<ConnectivityConfiguration>()), BotProfileConfig(New<BotProfileConfiguration>()),
      StickersConfig(New<StickersConfiguration>()) {}

void ProtoMiscellaneous::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    std::ranges::stable_sort(PowerupScoreRatings, {}, &PowerupScoreRating::Score);
}

void ProtoMiscellaneous::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (StartingLoot && CanGive(*StartingLoot, Sim::LootType::Mail))
        services.RecordError("'starting_loot' can't have a letter: a new player has no mailbox yet.");
    if (LPRewardTotalIntervals > 0 && !LPRewardIntervalAmount)
        services.RecordError("Value for 'lp_reward_interval_amount' must be defined.");
}

void ProtoMiscellaneous::Describe(DescriptionOf<ProtoMiscellaneous>& type) {
    ProtoDescription b(type);
    b.Instance("misc");
    QZ_KEY(MetaSim, "meta_sim");
    QZ_KEY(FreePortaConfig, "free_portal").Validated();
    QZ_KEY(AutoDaubDelay, "auto_daub_delay");
    QZ_KEY(DaubHintDelay, "daub_hint_delay");
    QZ_KEY(CardSwapHintDelay, "card_swap_hint_delay");
    QZ_KEY(TimeForceRestart, "time_force_restart");
    QZ_KEY(ShowMetaHUD, "show_meta_hud");
    QZ_KEY(ShowQuestAddToasters, "show_quest_add_toasters");
    QZ_KEY(ShowQuestCompleteToasters, "show_quest_complete_toasters");
    QZ_KEY(ShowToasters, "show_toasters");
    QZ_KEY(ShowNotificationPrompt, "show_notification_prompt");
    QZ_KEY(ShowChatButton, "show_chat_button");
    QZ_KEY(ShowCampaignBackButton, "show_campaign_back_button");
    QZ_KEY(ShowSlotsSelectExitFTUE, "show_slots_select_exit_ftue");
    QZ_KEY(ChipDripUnlockedExp, "unlock_chipdrip");
    QZ_KEY(CollectionsUnlockedExp, "unlock_collections");
    QZ_KEY(TasksUnlockedExp, "unlock_tasks");
    QZ_KEY(MinigamesUnlockReqs, "unlock_minigames").Validated();
    QZ_KEY(Minigames, "minigames");
    QZ_KEY(ClubUnlockReqs, "unlock_club").Validated();
    QZ_KEY(LeagueEventBannerUnlockedExp, "unlock_league_event_banner");
    QZ_KEY(PlayerProfileUnlockedExp, "unlock_player_profile");
    QZ_KEY(GiveFTUEStoreItem, "give_ftue_store_item").Validated();
    QZ_KEY(LPStoreActive, "lp_store_active");
    QZ_KEY(LPRewardInterval, "lp_reward_interval");
    QZ_KEY(LPRewardTotalIntervals, "lp_reward_total_intervals");
    QZ_KEY(LPRewardIntervalAmount, "lp_reward_interval_amount");
    QZ_KEY(AppReviewFeedbackTypes, "app_review_feedback_types").Translated();
    QZ_KEY(AppReviewShowReqs, "app_review_show_requirements").Validated();
    QZ_KEY(AppReviewTotalDismisses, "app_review_total_dismisses");
    QZ_KEY(MinimumBadgeSlots, "minimum_badge_slots");
    QZ_KEY(MusicLobby, "music_lobby");
    QZ_KEY(MusicLobbyWithIntro, "music_lobby_with_intro");
    QZ_KEY(StripAmbience, "strip_ambience");
    QZ_KEY(StopStripAmbience, "stop_strip_ambience");
    QZ_KEY(PreZidorAmbience, "pre_zidor_ambience");
    QZ_KEY(StopPreZidorAmbience, "stop_pre_zidor_ambience");
    QZ_KEY(ScoreboardCacheExpiryTime, "scoreboard_cache_expiry_time");
    QZ_KEY(CollectableRequestExpiryTime, "collectable_request_expiry_time");
    QZ_KEY(DonateStickerLoot, "donate_sticker_loot").Validated();
    QZ_KEY(ClubZidorLocked, "club_zidor_lock");
    QZ_KEY(EnableTacticalOfferPopups, "enable_tactical_offer_popups");
    QZ_KEY(ScreenPopupLimit, "screen_popup_limit");
    QZ_KEY(EnableEventPopups, "enable_event_popups");
    QZ_KEY(ShowStarInfoCTA, "show_stars_CTA_req");
    QZ_KEY(RoomSelectionSaveDuration, "room_selection_save_duration");
    QZ_KEY(TerritoryMultitouchEnabled, "territory_multitouch_enabled");
    QZ_KEY(ZidorRoomMultitouchEnabled, "zidor_room_multitouch_enabled");
    QZ_KEY(AgeRequirement, "age_requirement");
    QZ_KEY(VerifyAgeIOS, "verify_age_ios");
    QZ_KEY(VerifyAgeAndroid, "verify_age_android");
    QZ_KEY(LeagueEventPayoutPreviewRanges, "league_event_payout_preview_ranges");
    QZ_KEY(SkipPowerupRollExp, "skip_powerup_roll");
    QZ_KEY(PowerupScoreRatings, "powerup_score_ratings");
    QZ_KEY(PreselectedPowerups, "preselected_powerups");
    QZ_KEY(SundayDailyStoreFreeItem, "sunday_daily_item_path");
    QZ_KEY(MondayDailyStoreFreeItem, "monday_daily_item_path");
    QZ_KEY(TuesdayDailyStoreFreeItem, "tuesday_daily_item_path");
    QZ_KEY(WednesdayDailyStoreFreeItem, "wednesday_daily_item_path");
    QZ_KEY(ThursdayDailyStoreFreeItem, "thursday_daily_item_path");
    QZ_KEY(FridayDailyStoreFreeItem, "friday_daily_item_path");
    QZ_KEY(SaturdayDailyStoreFreeItem, "saturday_daily_item_path");
    QZ_KEY(FTUEDailyStoreFreeItem, "ftue_daily_item_path");
    QZ_KEY(StartingLoot, "starting_loot").Validated();
    QZ_KEY(LegacyLevelProgression, "legacy_level_progression");
    QZ_KEY(QzIDWhiteList, "qzid_whitelist");
    QZ_KEY(PreZidorRoomJackpotTooltipDelay, "pre_zidor_room_jackpot_tooltip_delay");
    QZ_KEY(_defaultDrevaskStripScene, "default_drevask_strip_scene");
    QZ_KEY(LoadingWaitForIAPsTimeout, "loading_wait_for_iaps_timeout");
    QZ_KEY(AppReviewTimeDelay, "app_review_time_delay");
    QZ_KEY(ConnectivityConfig, "connectivity_configuration");
    QZ_KEY(BotProfileConfig, "bot_profile_configuration");
    QZ_KEY(StickersConfig, "stickers_config");
    QZ_KEY(PurchaseFormulaAVGNumber, "purchase_formula_avg_number");
    QZ_KEY(ZidorPassLevelUnlock, "zidor_pass_level_unlock");
    QZ_KEY(NumberStarToSendRate, "number_star_send_rate");
    QZ_KEY(FeedbackCooldownTime, "cooldown_time_feedback_later");
    QZ_KEY(Rate5StarsCooldownTime, "cooldown_time_5star");
    QZ_KEY(MinCardNumberPerDaySendRate, "min_card_number_per_day_send_rate");
    QZ_KEY(ZidorCountPerMatchSendRate, "zidor_count_per_match_send_rate");
    QZ_KEY(AppleAccountDeletionLink, "apple_account_deletion_link");
    QZ_KEY(ZidorRemainingToPlayVFX, "zidor_remaining_to_play_vfx");
    QZ_KEY(GearInventoryConfig, "gear_inventory");
    QZ_KEY(MetaCharacterInventoryConfig, "metacharacter_inventory");
    QZ_KEY(TrainingConfig, "training");
    QZ_KEY(ZidorPlaceValueExp, "zidor_place_value");
}

} // namespace Brackwen::Sim::Proto
