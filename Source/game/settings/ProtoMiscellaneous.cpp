#include "game/settings/ProtoMiscellaneous.h"

#include "game/MetaSimulation.h"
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
    KEY(BotPicRatio, "bot_pic_ratio");
    KEY(BotPicUrlTemplate, "bot_pic_url_template");
    KEY(BotPicIndexMin, "bot_pic_min");
    KEY(BotPicIndexMax, "bot_pic_max");
}

void LeagueEventPayoutPreviewRange::Describe(DescriptionOf<LeagueEventPayoutPreviewRange>& type) {
    ProtoDescription b(type);
    KEY(Label, "label");
    KEY(PreviewRank, "preview_rank");
}

void PowerupScoreRating::Describe(DescriptionOf<PowerupScoreRating>& type) {
    ProtoDescription b(type);
    KEY(RatingLevel, "rating_level");
    KEY(Score, "score");
    KEY(Label, "label");
    KEY(Image, "image");
}

void FreePortalConfiguration::Describe(DescriptionOf<FreePortalConfiguration>& type) {
    ProtoDescription b(type);
    KEY(Interval, "interval");
    KEY(InitialDelay, "initial_delay");
    KEY(FreePortalToken, "resource").Required();
    KEY(Amount, "amount");
}

void MetaSimData::Describe(DescriptionOf<MetaSimData>& type) {
    ProtoDescription b(type);
    KEY(LastFTUESequence, "last_initial_ftue_sequence");
    KEY(NumberOfWorkers, "number_of_workers");
    b.Field("LootHandlers", &MetaSimData::LootHandlers).Mark(Serialization::SerializedField());
    b.Field("LootProviders", &MetaSimData::LootProviders).Mark(Serialization::SerializedField());
}

// A list, or an object in which the names say nothing.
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

void ProtoMiscellaneous::Describe(DescriptionOf<ProtoMiscellaneous>& type) {
    ProtoDescription b(type);
    b.Instance("misc");
    KEY(MetaSim, "meta_sim");
    KEY(FreePortaConfig, "free_portal").Validated();
    KEY(AutoDaubDelay, "auto_daub_delay");
    KEY(DaubHintDelay, "daub_hint_delay");
    KEY(CardSwapHintDelay, "card_swap_hint_delay");
    KEY(TimeForceRestart, "time_force_restart");
    KEY(ShowMetaHUD, "show_meta_hud");
    KEY(ShowQuestAddToasters, "show_quest_add_toasters");
    KEY(ShowQuestCompleteToasters, "show_quest_complete_toasters");
    KEY(ShowToasters, "show_toasters");
    KEY(ShowNotificationPrompt, "show_notification_prompt");
    KEY(ShowChatButton, "show_chat_button");
    KEY(ShowCampaignBackButton, "show_campaign_back_button");
    KEY(ShowSlotsSelectExitFTUE, "show_slots_select_exit_ftue");
    KEY(ChipDripUnlockedExp, "unlock_chipdrip");
    KEY(CollectionsUnlockedExp, "unlock_collections");
    KEY(TasksUnlockedExp, "unlock_tasks");
    KEY(MinigamesUnlockReqs, "unlock_minigames").Validated();
    KEY(Minigames, "minigames");
    KEY(ClubUnlockReqs, "unlock_club").Validated();
    KEY(LeagueEventBannerUnlockedExp, "unlock_league_event_banner");
    KEY(PlayerProfileUnlockedExp, "unlock_player_profile");
    KEY(GiveFTUEStoreItem, "give_ftue_store_item").Validated();
    KEY(LPStoreActive, "lp_store_active");
    KEY(LPRewardInterval, "lp_reward_interval");
    KEY(LPRewardTotalIntervals, "lp_reward_total_intervals");
    KEY(LPRewardIntervalAmount, "lp_reward_interval_amount");
    KEY(AppReviewFeedbackTypes, "app_review_feedback_types");
    KEY(AppReviewShowReqs, "app_review_show_requirements").Validated();
    KEY(AppReviewTotalDismisses, "app_review_total_dismisses");
    KEY(MinimumBadgeSlots, "minimum_badge_slots");
    KEY(MusicLobby, "music_lobby");
    KEY(MusicLobbyWithIntro, "music_lobby_with_intro");
    KEY(StripAmbience, "strip_ambience");
    KEY(StopStripAmbience, "stop_strip_ambience");
    KEY(PreZidorAmbience, "pre_zidor_ambience");
    KEY(StopPreZidorAmbience, "stop_pre_zidor_ambience");
    KEY(ScoreboardCacheExpiryTime, "scoreboard_cache_expiry_time");
    KEY(CollectableRequestExpiryTime, "collectable_request_expiry_time");
    KEY(DonateStickerLoot, "donate_sticker_loot").Validated();
    KEY(ClubZidorLocked, "club_zidor_lock");
    KEY(EnableTacticalOfferPopups, "enable_tactical_offer_popups");
    KEY(ScreenPopupLimit, "screen_popup_limit");
    KEY(EnableEventPopups, "enable_event_popups");
    KEY(ShowStarInfoCTA, "show_stars_CTA_req");
    KEY(RoomSelectionSaveDuration, "room_selection_save_duration");
    KEY(TerritoryMultitouchEnabled, "territory_multitouch_enabled");
    KEY(ZidorRoomMultitouchEnabled, "zidor_room_multitouch_enabled");
    KEY(AgeRequirement, "age_requirement");
    KEY(VerifyAgeIOS, "verify_age_ios");
    KEY(VerifyAgeAndroid, "verify_age_android");
    KEY(LeagueEventPayoutPreviewRanges, "league_event_payout_preview_ranges");
    KEY(SkipPowerupRollExp, "skip_powerup_roll");
    KEY(PowerupScoreRatings, "powerup_score_ratings");
    KEY(PreselectedPowerups, "preselected_powerups");
    KEY(SundayDailyStoreFreeItem, "sunday_daily_item_path");
    KEY(MondayDailyStoreFreeItem, "monday_daily_item_path");
    KEY(TuesdayDailyStoreFreeItem, "tuesday_daily_item_path");
    KEY(WednesdayDailyStoreFreeItem, "wednesday_daily_item_path");
    KEY(ThursdayDailyStoreFreeItem, "thursday_daily_item_path");
    KEY(FridayDailyStoreFreeItem, "friday_daily_item_path");
    KEY(SaturdayDailyStoreFreeItem, "saturday_daily_item_path");
    KEY(FTUEDailyStoreFreeItem, "ftue_daily_item_path");
    KEY(StartingLoot, "starting_loot").Validated();
    KEY(LegacyLevelProgression, "legacy_level_progression");
    KEY(QzIDWhiteList, "qzid_whitelist");
    KEY(PreZidorRoomJackpotTooltipDelay, "pre_zidor_room_jackpot_tooltip_delay");
    KEY(_defaultDrevaskStripScene, "default_drevask_strip_scene");
    KEY(LoadingWaitForIAPsTimeout, "loading_wait_for_iaps_timeout");
    KEY(AppReviewTimeDelay, "app_review_time_delay");
    KEY(ConnectivityConfig, "connectivity_configuration");
    KEY(BotProfileConfig, "bot_profile_configuration");
    KEY(StickersConfig, "stickers_config");
    KEY(PurchaseFormulaAVGNumber, "purchase_formula_avg_number");
    KEY(ZidorPassLevelUnlock, "zidor_pass_level_unlock");
    KEY(NumberStarToSendRate, "number_star_send_rate");
    KEY(FeedbackCooldownTime, "cooldown_time_feedback_later");
    KEY(Rate5StarsCooldownTime, "cooldown_time_5star");
    KEY(MinCardNumberPerDaySendRate, "min_card_number_per_day_send_rate");
    KEY(ZidorCountPerMatchSendRate, "zidor_count_per_match_send_rate");
    KEY(AppleAccountDeletionLink, "apple_account_deletion_link");
    KEY(ZidorRemainingToPlayVFX, "zidor_remaining_to_play_vfx");
    KEY(GearInventoryConfig, "gear_inventory");
    KEY(MetaCharacterInventoryConfig, "metacharacter_inventory");
    KEY(TrainingConfig, "training");
    KEY(ZidorPlaceValueExp, "zidor_place_value");
}

} // namespace Brackwen::Sim::Proto
