#pragma once
// The ids of texts that code refers to by name. The texts are in the content category "strings".
//
//     resolver->GetByID<InterpolatedLocString>(HardCodedProtoIDs::Strings::Collect)->Evaluate();
#include "content/compiler/ProtoIDGen.h"

namespace Brackwen::Sim::Proto::HardCodedProtoIDs::Strings {

inline constexpr int32_t Collect = ProtoIDGen::Of("strings.collect");
inline constexpr int32_t Ready = ProtoIDGen::Of("strings.ready");
inline constexpr int32_t Free = ProtoIDGen::Of("strings.free");
inline constexpr int32_t Cancel = ProtoIDGen::Of("strings.cancel");
inline constexpr int32_t Updating = ProtoIDGen::Of("strings.updating");
inline constexpr int32_t FinishTechUpgradeConfirmationBody =
    ProtoIDGen::Of("strings.finish_tech_upgrade_confirmation_body");
inline constexpr int32_t FinishTechUpgradeConfirmationTitle =
    ProtoIDGen::Of("strings.finish_tech_upgrade_confirmation_title");
inline constexpr int32_t iOSNotificationAlertAction = ProtoIDGen::Of("strings.ios_notification_alert_action");
inline constexpr int32_t LeaderboardNoPlayerEntry = ProtoIDGen::Of("strings.leaderboard_no_player_entry");
inline constexpr int32_t LeaderboardDefaultPlayerName = ProtoIDGen::Of("strings.leaderboard_default_player_name");
inline constexpr int32_t NotificationChannelDescription = ProtoIDGen::Of("strings.notification_channel_description");
inline constexpr int32_t NotificationChannelName = ProtoIDGen::Of("strings.notification_channel_name");
inline constexpr int32_t NotificationPermissionPopupTitle =
    ProtoIDGen::Of("strings.notification_permission_popup_title");
inline constexpr int32_t InvalidProtodataVersionBody = ProtoIDGen::Of("strings.invalid_protodata_version_body");
inline constexpr int32_t InvalidProtodataVersionTitle = ProtoIDGen::Of("strings.invalid_protodata_version_title");
inline constexpr int32_t InvalidDCCVersionBody = ProtoIDGen::Of("strings.invalid_dcc_version_body");
inline constexpr int32_t InvalidDCCVersionTitle = ProtoIDGen::Of("strings.invalid_dcc_version_title");
inline constexpr int32_t ProgressLabel = ProtoIDGen::Of("strings.progress_label");
inline constexpr int32_t RelativeTimeAgo = ProtoIDGen::Of("strings.relative_time_ago");
inline constexpr int32_t RelativeTimeNow = ProtoIDGen::Of("strings.relative_time_now");
inline constexpr int32_t RelativeTimeSoon = ProtoIDGen::Of("strings.relative_time_soon");
inline constexpr int32_t RelativeTime = ProtoIDGen::Of("strings.relative_time");
inline constexpr int32_t ResourcesFull = ProtoIDGen::Of("strings.resources_full");
inline constexpr int32_t StorageFull = ProtoIDGen::Of("strings.storage_full");
inline constexpr int32_t TwoResourcesFull = ProtoIDGen::Of("strings.two_resources_full");
inline constexpr int32_t UpgradeTechUpgradeConfirmationBody =
    ProtoIDGen::Of("strings.upgrade_tech_upgrade_confirmation_body");
inline constexpr int32_t UpgradeTechUpgradeConfirmationTitle =
    ProtoIDGen::Of("strings.upgrade_tech_upgrade_confirmation_title");
inline constexpr int32_t Yes = ProtoIDGen::Of("strings.yes");
inline constexpr int32_t SessionRestartRequestedTitle = ProtoIDGen::Of("strings.session_restart_requested_title");
inline constexpr int32_t SessionRestartRequestedBody = ProtoIDGen::Of("strings.session_restart_requested_body");
inline constexpr int32_t SessionReplacedTitle = ProtoIDGen::Of("strings.session_replaced_title");
inline constexpr int32_t SessionReplacedBody = ProtoIDGen::Of("strings.session_replaced_body");
inline constexpr int32_t SessionReplacedButton = ProtoIDGen::Of("strings.session_replaced_button");
inline constexpr int32_t SessionUnreachableTitle = ProtoIDGen::Of("strings.session_unreachable_title");
inline constexpr int32_t SessionUnreachableBody = ProtoIDGen::Of("strings.session_unreachable_body");
inline constexpr int32_t AnswerDelayedTitle = ProtoIDGen::Of("strings.answer_delayed_title");
inline constexpr int32_t AnswerDelayedMessage = ProtoIDGen::Of("strings.answer_delayed_message");
inline constexpr int32_t SessionExitRequestedTitle = ProtoIDGen::Of("strings.session_exit_requested_title");
inline constexpr int32_t SessionExitRequestedBody = ProtoIDGen::Of("strings.session_exit_requested_body");
inline constexpr int32_t Ascension = ProtoIDGen::Of("strings.ascension");
inline constexpr int32_t AscensionTitle = ProtoIDGen::Of("strings.ascension_ui_title");
inline constexpr int32_t AscensionDescriptionHeader = ProtoIDGen::Of("strings.ascension_description_header");
inline constexpr int32_t AscensionDescription = ProtoIDGen::Of("strings.ascension_description");
inline constexpr int32_t AscensionFodderWarningTitle = ProtoIDGen::Of("strings.ascension_fodder_warning_title");
inline constexpr int32_t AscensionFodderWarningBody = ProtoIDGen::Of("strings.ascension_fodder_warning_body");
inline constexpr int32_t Level = ProtoIDGen::Of("strings.level");
inline constexpr int32_t PowerRating = ProtoIDGen::Of("strings.power_rating");
inline constexpr int32_t RPSTitle = ProtoIDGen::Of("strings.rps_title");
inline constexpr int32_t RPSDesc = ProtoIDGen::Of("strings.rps_description");
inline constexpr int32_t Next = ProtoIDGen::Of("strings.next");
inline constexpr int32_t TeamSelect = ProtoIDGen::Of("strings.team_select");
inline constexpr int32_t MetaCharacterLootTapTip = ProtoIDGen::Of("strings.metacharacter_loot_taptip");
inline constexpr int32_t ExperienceLootTapTip = ProtoIDGen::Of("strings.experience_loot_taptip");
inline constexpr int32_t ExperienceMultiLootTapTip = ProtoIDGen::Of("strings.experience_loot_taptip_multi");
inline constexpr int32_t PlayerExperienceLootTapTip = ProtoIDGen::Of("strings.player_experience_loot_taptip");
inline constexpr int32_t PlayerExperienceMultiLootTapTip =
    ProtoIDGen::Of("strings.player_experience_loot_taptip_multi");
inline constexpr int32_t RequireResourcesTitle = ProtoIDGen::Of("strings.require_resources_title");
inline constexpr int32_t RequireResourcesFormat = ProtoIDGen::Of("strings.require_resources_format");
inline constexpr int32_t RequireResources = ProtoIDGen::Of("strings.require_resources");
inline constexpr int32_t AuthenticationTitle = ProtoIDGen::Of("strings.authentication_title");
inline constexpr int32_t authenticationConflictFailed = ProtoIDGen::Of("strings.authentication_conflict_failed");
inline constexpr int32_t SetNameTitle = ProtoIDGen::Of("strings.set_name_title");
inline constexpr int32_t SetNameMessage = ProtoIDGen::Of("strings.set_name_message");
inline constexpr int32_t SetNameDescription = ProtoIDGen::Of("strings.set_name_description");
inline constexpr int32_t SetNameErrorTitle = ProtoIDGen::Of("strings.set_name_error_title");
inline constexpr int32_t SetNameMessageInvalid = ProtoIDGen::Of("strings.set_name_message_invalid");
inline constexpr int32_t SetNameMessageInvalidCharacters =
    ProtoIDGen::Of("strings.set_name_message_invalid_characters");
inline constexpr int32_t SetNameMessageTooShort = ProtoIDGen::Of("strings.set_name_message_too_short");
inline constexpr int32_t SetNameMessageTooLong = ProtoIDGen::Of("strings.set_name_message_too_long");
inline constexpr int32_t SetNameMessageInvalidPrefix = ProtoIDGen::Of("strings.set_name_message_invalid_prefix");
inline constexpr int32_t SetNameMessageInvalidSuffix = ProtoIDGen::Of("strings.set_name_message_invalid_suffix");
inline constexpr int32_t SetNameMessageMultiSpace = ProtoIDGen::Of("strings.set_name_message_multispace");
inline constexpr int32_t SetNameMessageUnacceptable = ProtoIDGen::Of("strings.set_name_message_unacceptable");
inline constexpr int32_t SetNameMessageTaken = ProtoIDGen::Of("strings.set_name_message_taken");
inline constexpr int32_t SetNameMessageAllNumeric = ProtoIDGen::Of("strings.set_name_message_all_numerical");
inline constexpr int32_t SymbolPercent = ProtoIDGen::Of("strings.symbol_percent");
inline constexpr int32_t XPRequirement = ProtoIDGen::Of("strings.xp_requirement");
inline constexpr int32_t XPRequirement_TapTipTitle = ProtoIDGen::Of("strings.xp_requirement_taptip_title");
inline constexpr int32_t XPRequirement_TapTipDescription = ProtoIDGen::Of("strings.xp_requirement_taptip_description");
inline constexpr int32_t QuestAddedToasterTitle = ProtoIDGen::Of("strings.quest_added_toaster_title");
inline constexpr int32_t PortraitEarnedToasterTitle = ProtoIDGen::Of("strings.portrait_earned_toaster_title");
inline constexpr int32_t BadgeEarnedToasterTitle = ProtoIDGen::Of("strings.badge_earned_toaster_title");
inline constexpr int32_t FrameEarnedToasterTitle = ProtoIDGen::Of("strings.frame_earned_toaster_title");
inline constexpr int32_t PortraitItemEarnedToasterMessage =
    ProtoIDGen::Of("strings.portrait_item_earned_toaster_message");
inline constexpr int32_t LockedFeatureTitle = ProtoIDGen::Of("strings.locked_feature_title");
inline constexpr int32_t LockedFeatureMessage = ProtoIDGen::Of("strings.locked_feature_message");
inline constexpr int32_t IncompatiblePowerupPurchaseTitle =
    ProtoIDGen::Of("strings.incompatible_powerup_purchase_title");
inline constexpr int32_t IncompatiblePowerupPurchaseMessage =
    ProtoIDGen::Of("strings.incompatible_powerup_purchase_message");
inline constexpr int32_t GuildCreationErrorTitle = ProtoIDGen::Of("strings.guild_creation_error");
inline constexpr int32_t GuildEditErrorTitle = ProtoIDGen::Of("strings.guild_edit_error");
inline constexpr int32_t GuildGenericError = ProtoIDGen::Of("strings.guild_generic_error");
inline constexpr int32_t GuildCreationInvalid = ProtoIDGen::Of("strings.guild_creation_invalid");
inline constexpr int32_t GuildCreationUnacceptable = ProtoIDGen::Of("strings.guild_creation_unacceptable");
inline constexpr int32_t GuildCreationTaken = ProtoIDGen::Of("strings.guild_creation_taken");
inline constexpr int32_t GuildJoinTitle = ProtoIDGen::Of("strings.guild_join_title");
inline constexpr int32_t GuildJoinSuccess = ProtoIDGen::Of("strings.guild_join_success");
inline constexpr int32_t GuildJoinErrorTitle = ProtoIDGen::Of("strings.guild_join_error");
inline constexpr int32_t GuildJoinFailed = ProtoIDGen::Of("strings.guild_join_failed");
inline constexpr int32_t GuildJoinAlreadyMember = ProtoIDGen::Of("strings.guild_join_already_member");
inline constexpr int32_t GuildJoinFull = ProtoIDGen::Of("strings.guild_join_full");
inline constexpr int32_t GuildJoinNoLongerExists = ProtoIDGen::Of("strings.guild_join_no_longer_exists");
inline constexpr int32_t GuildKickedMessage = ProtoIDGen::Of("strings.guild_kicked_msg");
inline constexpr int32_t GuildKickedTitle = ProtoIDGen::Of("strings.guild_kicked_title");
inline constexpr int32_t GuildSearchNoResults = ProtoIDGen::Of("strings.guild_search_no_results");
inline constexpr int32_t GuildSearchTitle = ProtoIDGen::Of("strings.guild_search_title");
inline constexpr int32_t RoomComingSoonTaptipTitle = ProtoIDGen::Of("strings.room_coming_soon_taptip_title");
inline constexpr int32_t PreZidorBetLevelTaptipTitle = ProtoIDGen::Of("strings.pre_zidor_bet_level_taptip_title");
inline constexpr int32_t PreZidorBetLevelTaptipMessage = ProtoIDGen::Of("strings.pre_zidor_bet_level_taptip_message");
inline constexpr int32_t PowerupStrengthUnlockedTaptipTitle =
    ProtoIDGen::Of("strings.powerup_strength_meter_taptip_title");
inline constexpr int32_t PowerupStrengthUnlockedTaptipMessage =
    ProtoIDGen::Of("strings.powerup_strength_meter_taptip_message");
inline constexpr int32_t CannotAffordPowerupRollTitle = ProtoIDGen::Of("strings.cannot_afford_powerup_roll_title");
inline constexpr int32_t CannotAffordPowerupRollMessage = ProtoIDGen::Of("strings.cannot_afford_powerup_roll_message");
inline constexpr int32_t VoucherHUDTapTipTitle = ProtoIDGen::Of("strings.voucher_hud_taptip_title");
inline constexpr int32_t VoucherHUDTapTipMessage = ProtoIDGen::Of("strings.voucher_hud_taptip_message");
inline constexpr int32_t GuildCollectibleCannotRequestTaptipTitle =
    ProtoIDGen::Of("strings.guild_collectible_cannot_request_taptip_title");
inline constexpr int32_t GuildCollectibleCannotRequestTaptipMessage =
    ProtoIDGen::Of("strings.guild_collectible_cannot_request_taptip_message");
inline constexpr int32_t GuildCollectableRequestChatMessage =
    ProtoIDGen::Of("strings.guild_collectable_request_chat_message");
inline constexpr int32_t ZidorJoinFailedTitle = ProtoIDGen::Of("strings.zidor_join_failed_title");
inline constexpr int32_t ZidorJoinFailedMessage = ProtoIDGen::Of("strings.zidor_join_failed_message");
inline constexpr int32_t ZidorNoConnectionTitle = ProtoIDGen::Of("strings.zidor_no_connection_title");
inline constexpr int32_t ZidorNoConnectionMessage = ProtoIDGen::Of("strings.zidor_no_connection_message");
inline constexpr int32_t ZidorLostConnectionTitle = ProtoIDGen::Of("strings.zidor_lost_connection_title");
inline constexpr int32_t ZidorLostConnectionMessage = ProtoIDGen::Of("strings.zidor_lost_connection_message");
inline constexpr int32_t ZidorRefundedTitle = ProtoIDGen::Of("strings.zidor_refunded_title");
inline constexpr int32_t ZidorRefundedMessage = ProtoIDGen::Of("strings.zidor_refunded_message");
inline constexpr int32_t ZidorMissedTitle = ProtoIDGen::Of("strings.zidor_missed_title");
inline constexpr int32_t ZidorMissedMessage = ProtoIDGen::Of("strings.zidor_missed_message");
inline constexpr int32_t ShopCantAffordTitle = ProtoIDGen::Of("strings.shop_cant_afford_title");
inline constexpr int32_t ShopCantAffordMessage = ProtoIDGen::Of("strings.shop_cant_afford_message");
inline constexpr int32_t ShopItemLockedTitle = ProtoIDGen::Of("strings.shop_item_locked_title");
inline constexpr int32_t AuthLogoutTitle = ProtoIDGen::Of("strings.auth_logout_title");
inline constexpr int32_t AuthLogoutMessage = ProtoIDGen::Of("strings.auth_logout_message");
inline constexpr int32_t EndGameDataMissingTitle = ProtoIDGen::Of("strings.end_game_data_missing_title");
inline constexpr int32_t EndGameDataMissingMessage = ProtoIDGen::Of("strings.end_game_data_missing_message");
inline constexpr int32_t OfferExpired = ProtoIDGen::Of("strings.offer_expired");
inline constexpr int32_t EventEnded = ProtoIDGen::Of("strings.event_ended");
inline constexpr int32_t DailyRewardsTipsMessage = ProtoIDGen::Of("strings.daily_reward_tips_message");
inline constexpr int32_t DailyRewardsStarTipsMessage = ProtoIDGen::Of("strings.daily_reward_stars_tips_message");
inline constexpr int32_t VisitTheStore = ProtoIDGen::Of("strings.visit_the_store");
inline constexpr int32_t EventPlayRequirementFailed = ProtoIDGen::Of("strings.event_play_requirement_failed");
inline constexpr int32_t ChipsJITWindowMessage = ProtoIDGen::Of("strings.chips_jit_window_message");
inline constexpr int32_t ChipsJITWindowTitle = ProtoIDGen::Of("strings.chips_jit_window_title");
inline constexpr int32_t DiamondDropEventTitle = ProtoIDGen::Of("strings.diamond_drop_event_title");
inline constexpr int32_t StartGameNotEnoughChipsTitle = ProtoIDGen::Of("strings.start_game_not_enough_chips_title");
inline constexpr int32_t StartGameNotEnoughChipsMessage = ProtoIDGen::Of("strings.start_game_not_enough_chips_message");
inline constexpr int32_t StartGameNotEnoughDiamondsTitle =
    ProtoIDGen::Of("strings.start_game_not_enough_diamonds_title");
inline constexpr int32_t StartGameNotEnoughDiamondsMessage =
    ProtoIDGen::Of("strings.start_game_not_enough_diamonds_message");
inline constexpr int32_t AwardsReportJackpotMessage = ProtoIDGen::Of("strings.awards_report_jackpot_message");
inline constexpr int32_t AwardsReportRoomItemMessage = ProtoIDGen::Of("strings.awards_report_room_item_message");
inline constexpr int32_t JackpotTaptipTitle = ProtoIDGen::Of("strings.jackpot_taptip_title");
inline constexpr int32_t JackpotTaptipMessage = ProtoIDGen::Of("strings.jackpot_taptip_message");
inline constexpr int32_t SignOutTitle = ProtoIDGen::Of("strings.sign_out_title");
inline constexpr int32_t SignOutMessage = ProtoIDGen::Of("strings.sign_out_message");
inline constexpr int32_t DailySlotCompletedMessage = ProtoIDGen::Of("strings.daily_slot_complete_text");
inline constexpr int32_t WeeklySlotCompletedMessage = ProtoIDGen::Of("strings.weekly_slot_complete_text");
inline constexpr int32_t AchievementsSlotCompletedMessage = ProtoIDGen::Of("strings.achievements_slot_complete_text");
inline constexpr int32_t EventSlotCompletedMessage = ProtoIDGen::Of("strings.event_slot_complete_text");
inline constexpr int32_t AdmonErrorDialogTitle = ProtoIDGen::Of("strings.admon_error_dialog_title");
inline constexpr int32_t AdmonLoadingErrorMessage = ProtoIDGen::Of("strings.admon_error_loading_error_message");
inline constexpr int32_t AdmonLoadingTimeoutMessage = ProtoIDGen::Of("strings.admon_error_loading_timeout_message");
inline constexpr int32_t AdmonRewardingTimeoutMessage = ProtoIDGen::Of("strings.admon_error_rewarding_timeout_message");
inline constexpr int32_t AdmonUnknownErrorMessage = ProtoIDGen::Of("strings.admon_error_unknown_message");
inline constexpr int32_t PrizeBoxDesc = ProtoIDGen::Of("strings.prize_box_addition_desc");
inline constexpr int32_t BonusPrizeText = ProtoIDGen::Of("strings.bonus_prize");
inline constexpr int32_t UpToText = ProtoIDGen::Of("strings.up_to");
inline constexpr int32_t NoBonusDesc = ProtoIDGen::Of("strings.no_bonus_desc");
inline constexpr int32_t MaxedOut = ProtoIDGen::Of("strings.maxed_out");
inline constexpr int32_t PendingPurchaseMessage = ProtoIDGen::Of("strings.pending_purchase_message");
inline constexpr int32_t DeleteAccountTitle = ProtoIDGen::Of("strings.delete_account_title");
inline constexpr int32_t AreYouSure = ProtoIDGen::Of("strings.are_you_sure");
inline constexpr int32_t DeleteAccountDesc = ProtoIDGen::Of("strings.delete_account_desc");
inline constexpr int32_t No = ProtoIDGen::Of("strings.no");
inline constexpr int32_t ZidorPassTooltipTile = ProtoIDGen::Of("strings.zidor_pass_tooltip_tile");
inline constexpr int32_t ZidorPassTooltipDesc = ProtoIDGen::Of("strings.zidor_pass_tooltip_desc");
inline constexpr int32_t LastDay = ProtoIDGen::Of("strings.last_day");
inline constexpr int32_t Rewards = ProtoIDGen::Of("strings.rewards");
inline constexpr int32_t Awesome = ProtoIDGen::Of("strings.awesome");
inline constexpr int32_t CheckItOut = ProtoIDGen::Of("strings.check_it_out");
inline constexpr int32_t RollingOfferToolTipDesc = ProtoIDGen::Of("strings.rolling_offer_tooltip_desc");
inline constexpr int32_t NotSoldHere = ProtoIDGen::Of("strings.not_sold_here");

} // namespace Brackwen::Sim::Proto::HardCodedProtoIDs::Strings
