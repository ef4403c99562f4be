#pragma once
// The ids of content that code refers to by name. Every version of the content must contain these paths.
//
//     Ref<ProtoPlayer> player = resolver->GetByID<ProtoPlayer>(HardCodedProtoIDs::Player);
//     resolver->GetByID<ProtoCollection<ProtoResource>>(HardCodedProtoIDs::Resources::CollectionID);
//
// HardCodedStrings.h has the ids of texts.
#include "content/Names.h"
#include "content/compiler/ProtoIDGen.h"
#include "runtime/objects/Ref.h"

#include <vector>

namespace Qz::DeferredSim {
class IProtoResolver;
}
namespace Brackwen::Sim::Proto {
class ProtoAdventure;
}

namespace Brackwen::Sim::Proto::HardCodedProtoIDs {

inline constexpr int32_t DeviceLevels = ProtoIDGen::Of("device_levels");
inline constexpr int32_t ActivityChests = ProtoIDGen::Of("activity_chests");
inline constexpr int32_t ActivityChestSettings = ProtoIDGen::Of("activity_chest_settings");
inline constexpr int32_t AlwaysActiveShopStockProviders = ProtoIDGen::Of("always_active_shop_stock_providers");
inline constexpr int32_t ContentDownload = ProtoIDGen::Of("content_download");
inline constexpr int32_t DefaultDungeonLootSettings = ProtoIDGen::Of("default_dungeon_loot_settings");
inline constexpr int32_t QuestConfig = ProtoIDGen::Of("quest_config");
inline constexpr int32_t AdventureQuests = ProtoIDGen::Of("quests_adventures");
inline constexpr int32_t QuestSlot = ProtoIDGen::Of("quest_slot");
inline constexpr int32_t DailyQuestSlot = ProtoIDGen::Of("quest_slot.dailies");
inline constexpr int32_t WeeklyQuestSlot = ProtoIDGen::Of("quest_slot.weeklies");
inline constexpr int32_t EventQuestSlot = ProtoIDGen::Of("quest_slot.events");
inline constexpr int32_t AchievementQuestSlot = ProtoIDGen::Of("quest_slot.achievements");
inline constexpr int32_t CasinoAdvancementQuestSlot = ProtoIDGen::Of("quest_slot.casino_advancement");
inline constexpr int32_t BrannockMinBetLevel = ProtoIDGen::Of("zidor_bet_levels.brannock_tier_1_bet");
inline constexpr int32_t PortraitOptions = ProtoIDGen::Of("portrait_options");
inline constexpr int32_t DefaultPortraitKey = ProtoIDGen::Of("portrait_options.default_1");
inline constexpr int32_t DefaultBadgeKey = ProtoIDGen::Of("portrait_options.badge_1");
inline constexpr int32_t DefaultFrameKey = ProtoIDGen::Of("portrait_options.frame_default");
inline constexpr int32_t PlayerTitleOptions = ProtoIDGen::Of("player_title_options");
inline constexpr int32_t DefaultPreTitleKey = ProtoIDGen::Of("player_title_options.pre_title_1");
inline constexpr int32_t DefaultPostTitleKey = ProtoIDGen::Of("player_title_options.post_title_1");
inline constexpr int32_t StickerCollections = ProtoIDGen::Of("sticker_collections");
inline constexpr int32_t QuestCompleteToaster = ProtoIDGen::Of("toasters.quest_complete");
inline constexpr int32_t QuestAddedToaster = ProtoIDGen::Of("toasters.quest_added");
inline constexpr int32_t TitleAchievementCompleteToaster = ProtoIDGen::Of("toasters.title_achievement_complete");
inline constexpr int32_t BadgeAchievementCompleteToaster = ProtoIDGen::Of("toasters.badge_achievement_complete");
inline constexpr int32_t CollectionCompleteToaster = ProtoIDGen::Of("toasters.collection_complete");
inline constexpr int32_t GlobalPowerupActivatedToaster = ProtoIDGen::Of("toasters.global_powerup_activated");
inline constexpr int32_t GlobalPowerupExtendedToaster = ProtoIDGen::Of("toasters.global_powerup_extended");
inline constexpr int32_t GlobalPowerupExpiredToaster = ProtoIDGen::Of("toasters.global_powerup_expired");
inline constexpr int32_t EventStartedToaster = ProtoIDGen::Of("toasters.event_started");
inline constexpr int32_t EventEndedToaster = ProtoIDGen::Of("toasters.event_ended");
inline constexpr int32_t CollectionRequestReceivedDonationsSingle =
    ProtoIDGen::Of("toasters.collection_request_received_donations_single");
inline constexpr int32_t CollectionRequestReceivedDonationsMulti =
    ProtoIDGen::Of("toasters.collection_request_received_donations_multi");
inline constexpr int32_t CollectionRequestExpired = ProtoIDGen::Of("toasters.collection_request_expired");
inline constexpr int32_t CollectionRequestComplete = ProtoIDGen::Of("toasters.collection_request_complete");
inline constexpr int32_t NewMailToaster = ProtoIDGen::Of("toasters.new_mail");
inline constexpr int32_t ClubZidor = ProtoIDGen::Of("club_zidor.cb_config");
inline constexpr int32_t ClubZidorTierRewards = ProtoIDGen::Of("tier_rewards");
inline constexpr int32_t ClubZidorWeeklyRewardsReceived = ProtoIDGen::Of("club_zidor_mail.club_zidor_weekly_rewards");
inline constexpr int32_t PowerupReinforcementConfig = ProtoIDGen::Of("powerup_reinforcement_config");
inline constexpr int32_t CraftRecipes = ProtoIDGen::Of("craft_recipes");
inline constexpr int32_t DeepLinkManager = ProtoIDGen::Of("deep_link_config");
inline constexpr int32_t DefaultStacking = ProtoIDGen::Of("default_stacking");
inline constexpr int32_t DefaultTrigger = ProtoIDGen::Of("default_trigger");
inline constexpr int32_t District = ProtoIDGen::Of("district");
inline constexpr int32_t Dungeons = ProtoIDGen::Of("dungeons");
inline constexpr int32_t Encounters = ProtoIDGen::Of("dungeon_encounters");
inline constexpr int32_t AgeVerification = ProtoIDGen::Of("age_verification");
inline constexpr int32_t TermsOfService = ProtoIDGen::Of("terms_of_service");
inline constexpr int32_t FTUE = ProtoIDGen::Of("ftue");
inline constexpr int32_t Fusion = ProtoIDGen::Of("fusion");
inline constexpr int32_t Gacha = ProtoIDGen::Of("gacha");
inline constexpr int32_t GearBoost = ProtoIDGen::Of("gear_boost");
inline constexpr int32_t GearDefinitions = ProtoIDGen::Of("gear_definitions");
inline constexpr int32_t GearFusion = ProtoIDGen::Of("gear_fusion");
inline constexpr int32_t GearType = ProtoIDGen::Of("gear_type");
inline constexpr int32_t GearQuality = ProtoIDGen::Of("gear_quality");
inline constexpr int32_t Characters = ProtoIDGen::Of("characters");
inline constexpr int32_t CharacterClasses = ProtoIDGen::Of("character_classes");
inline constexpr int32_t CharacterRaces = ProtoIDGen::Of("character_races");
inline constexpr int32_t MetaCharacters = ProtoIDGen::Of("meta_characters");
inline constexpr int32_t MetaSimCommands = ProtoIDGen::Of("meta_sim_commands");
inline constexpr int32_t ZidorSimCommands = ProtoIDGen::Of("zidor_sim_commands");
inline constexpr int32_t ZidorRoomSimCommands = ProtoIDGen::Of("zidor_room_sim_commands");
inline constexpr int32_t Misc = ProtoIDGen::Of("misc");
inline constexpr int32_t OfferTriggers = ProtoIDGen::Of("offer_triggers");
inline constexpr int32_t MOTD = ProtoIDGen::Of("motd_config");
inline constexpr int32_t LoadingTips = ProtoIDGen::Of("loading_tip_config");
inline constexpr int32_t Notifications = ProtoIDGen::Of("notifications");
inline constexpr int32_t NotificationPermissionPrompts = ProtoIDGen::Of("notification_permission_prompts");
inline constexpr int32_t NotificationSystemSettings = ProtoIDGen::Of("notification_system_settings");
inline constexpr int32_t FacebookLoginReward = ProtoIDGen::Of("facebook_login_reward");
inline constexpr int32_t Player = ProtoIDGen::Of("player");
inline constexpr int32_t ScheduledEvents = ProtoIDGen::Of("scheduled_events");
inline constexpr int32_t SimEvents = ProtoIDGen::Of("sim_events");
inline constexpr int32_t SocialPlayer = ProtoIDGen::Of("social_player");
inline constexpr int32_t Telemetry = ProtoIDGen::Of("telemetry");
inline constexpr int32_t TrainingItems = ProtoIDGen::Of("training_items");
inline constexpr int32_t LoadingMessageDefault = ProtoIDGen::Of("strings.loading");
inline constexpr int32_t LoadingMessageWaiting = ProtoIDGen::Of("strings.waiting_for_players");
inline constexpr int32_t LoadingMessageWrapping = ProtoIDGen::Of("strings.wrapping_up_results");
inline constexpr int32_t PopupManager = ProtoIDGen::Of("pop_up_manager");
inline constexpr int32_t SegmentationFields = ProtoIDGen::Of("segmentation_fields");
inline constexpr int32_t SegmentationTactics = ProtoIDGen::Of("segmentation_tactics");
inline constexpr int32_t SegmentationOffers = ProtoIDGen::Of("segmentation_offers");
inline constexpr int32_t TacticalOffersCategory = ProtoIDGen::Of("tactical_offers");
inline constexpr int32_t Belwick = ProtoIDGen::Of("belwick");
inline constexpr int32_t ResourceCheat = ProtoIDGen::Of("cheat_resources");
inline constexpr int32_t EventResourcesAnimList = ProtoIDGen::Of("event_resources_anim");
inline constexpr int32_t LootContainers = ProtoIDGen::Of("loot_containers");
inline constexpr int32_t LootContainerManager = ProtoIDGen::Of("loot_container_manager");
inline constexpr int32_t PVEDefeatHints = ProtoIDGen::Of("defeat_hints.pve_hints");
inline constexpr int32_t IAPLists = ProtoIDGen::Of("iap_lists");
inline constexpr int32_t DefaultZidorColumns = ProtoIDGen::Of("zidor_column_collections.default");
inline constexpr int32_t ZidorProbability = ProtoIDGen::Of("zidor_probability");
inline constexpr int32_t InstantZidorPattern = ProtoIDGen::Of("zidor_patterns.instant_zidor");
inline constexpr int32_t ZidorBetLevelsID = ProtoIDGen::Of("zidor_bet_levels");

namespace AdMonetizationRewardedVideo {
inline constexpr int32_t AdMonetizationRewardedVideoConfig = ProtoIDGen::Of("admonetization_rewarded_video_config");
} // namespace AdMonetizationRewardedVideo

namespace AdventurePoints {
inline constexpr int32_t Campaign_1_1 = ProtoIDGen::Of("adventure_points.campaign_1_1");
inline constexpr int32_t Campaign_1_3 = ProtoIDGen::Of("adventure_points.campaign_1_3");
inline constexpr int32_t Campaign_1_4 = ProtoIDGen::Of("adventure_points.campaign_1_4");
inline constexpr int32_t Campaign_1_5 = ProtoIDGen::Of("adventure_points.campaign_1_5");
inline constexpr int32_t Campaign_1_6 = ProtoIDGen::Of("adventure_points.campaign_1_6");
inline constexpr int32_t Campaign_1_7 = ProtoIDGen::Of("adventure_points.campaign_1_7");
inline constexpr int32_t Campaign_1_8 = ProtoIDGen::Of("adventure_points.campaign_1_8");
inline constexpr int32_t Campaign_1_9 = ProtoIDGen::Of("adventure_points.campaign_1_9");
} // namespace AdventurePoints

namespace Adventures {
inline constexpr int32_t CollectionID = ProtoIDGen::Of("adventures");
inline constexpr int32_t FirstCampaign = ProtoIDGen::Of("adventures.campaign_01");
} // namespace Adventures
std::vector<Ref<ProtoAdventure>> AutoStartAdventures(IProtoResolver& content); // the adventures that every player has

namespace ZidorAwards {
inline constexpr int32_t CollectionID = ProtoIDGen::Of("zidor_awards");
inline constexpr int32_t FirstPlace = ProtoIDGen::Of("zidor_awards.first_place_zidor");
inline constexpr int32_t SecondPlace = ProtoIDGen::Of("zidor_awards.second_place_zidor");
inline constexpr int32_t ThirdPlace = ProtoIDGen::Of("zidor_awards.third_place_zidor");
inline constexpr int32_t Zidor = ProtoIDGen::Of("zidor_awards.zidor");
} // namespace ZidorAwards

namespace CharacterRestrictions {
inline constexpr int32_t DefenseTeam = ProtoIDGen::Of("character_restrictions.defense_team");
inline constexpr int32_t Worker = ProtoIDGen::Of("character_restrictions.worker");
inline constexpr int32_t Expedition = ProtoIDGen::Of("character_restrictions.expedition");
inline constexpr int32_t Favorite = ProtoIDGen::Of("character_restrictions.favorite");
} // namespace CharacterRestrictions

namespace DailyRewards {
inline constexpr int32_t TimeBonusConfig = ProtoIDGen::Of("time_bonus_config");
inline constexpr int32_t DailyRewardsConfig = ProtoIDGen::Of("daily_rewards_config");
} // namespace DailyRewards

namespace DynamicClientContent {
inline constexpr int32_t ID = ProtoIDGen::Of("dcc_trigger_points");
} // namespace DynamicClientContent

namespace EconEQ {
inline constexpr int32_t ECON_MODIFIER = ProtoIDGen::Of("econ_modifiers");
} // namespace EconEQ

namespace ExternalMail {
inline constexpr int32_t Default = ProtoIDGen::Of("external_mail.default");
inline constexpr int32_t DonationsReceived = ProtoIDGen::Of("external_mail.donations_received");
inline constexpr int32_t ChipLinkRewards = ProtoIDGen::Of("external_mail.chiplink_rewards");
} // namespace ExternalMail

namespace FTUESequence {
inline constexpr int32_t Collection = ProtoIDGen::Of("ftue_sequence");
inline constexpr int32_t BossBashIntro = ProtoIDGen::Of("ftue_sequence.ftue_bossBashIntro");
inline constexpr int32_t DialogVersionMigration = ProtoIDGen::Of("ftue_sequence.dialog_versionMigration");
inline constexpr int32_t ExitSlotsToSlotsSelect = ProtoIDGen::Of("ftue_sequence.ftue_exit_slots_to_slots_select");
} // namespace FTUESequence

namespace GlobalPowerups {
inline constexpr int32_t CollectionID = ProtoIDGen::Of("global_powerups");
inline constexpr int32_t DaubHints = ProtoIDGen::Of("global_powerups.daub_hints");
inline constexpr int32_t AutoDaub = ProtoIDGen::Of("global_powerups.auto_daub");
inline constexpr int32_t EventBoost = ProtoIDGen::Of("global_powerups.event_boost");
inline constexpr int32_t PassPointBoost = ProtoIDGen::Of("global_powerups.pass_point_boost");
} // namespace GlobalPowerups

namespace Guilds {
inline constexpr int32_t Collection = ProtoIDGen::Of("guild");
} // namespace Guilds

namespace MetaCharacter {
inline constexpr int32_t Collection = ProtoIDGen::Of("meta_characters");
inline constexpr int32_t Bloodcrow = ProtoIDGen::Of("meta_characters.purple_human_priest_male_1");

namespace Realm {
inline constexpr int32_t CollectionID = ProtoIDGen::Of("realms");
inline constexpr int32_t Blight = ProtoIDGen::Of("realms.blight");
inline constexpr int32_t Forest = ProtoIDGen::Of("realms.forest");
inline constexpr int32_t Mountain = ProtoIDGen::Of("realms.mountain");
inline constexpr int32_t Island = ProtoIDGen::Of("realms.island");
inline constexpr int32_t Plains = ProtoIDGen::Of("realms.plains");
inline constexpr int32_t Swamp = ProtoIDGen::Of("realms.swamp");
} // namespace Realm
} // namespace MetaCharacter

namespace Powerups {
inline constexpr int32_t CollectionID = ProtoIDGen::Of("power_ups");
inline constexpr int32_t TreasureChest = ProtoIDGen::Of("power_ups.treasure_chest");
inline constexpr int32_t GoldTicket = ProtoIDGen::Of("power_ups.currency_gold_voucher");
inline constexpr int32_t Settings = ProtoIDGen::Of("powerup_settings");
inline constexpr int32_t CheatPreplacedPowerUp = ProtoIDGen::Of("cheat_powerups.preplaced_power_ups");
inline constexpr int32_t CheatStandardPowerUpCards = ProtoIDGen::Of("cheat_powerups.standard_power_ups_card");
inline constexpr int32_t CheatPremiumsPowerUpCards = ProtoIDGen::Of("cheat_powerups.premium_power_ups_card");
} // namespace Powerups

namespace Resources {
inline constexpr int32_t CollectionID = ProtoIDGen::Of("resources");
inline constexpr int32_t Diamonds = ProtoIDGen::Of("resources.gold");
inline constexpr int32_t Chips = ProtoIDGen::Of("resources.stamina");
inline constexpr int32_t Vouchers = ProtoIDGen::Of("resources.voucher");
inline constexpr int32_t LP = ProtoIDGen::Of("resources.lp");
inline constexpr int32_t BelwickPoints = ProtoIDGen::Of("resources.BelwickPoints");
inline constexpr int32_t ClubZidorBall = ProtoIDGen::Of("resources.clubbingoball");
inline constexpr int32_t SweepstakeEntries = ProtoIDGen::Of("resources.ln_entrysweepstake_2");
inline constexpr int32_t GoldTickets = ProtoIDGen::Of("resources.gold_voucher");
inline constexpr int32_t EventBarEnergy = ProtoIDGen::Of("resources.event_bar_energy");
inline constexpr int32_t PrizeBox = ProtoIDGen::Of("resources.prizebox");
inline constexpr int32_t ChristmasAlbum = ProtoIDGen::Of("resources.sticker_halbrook_album");
inline constexpr int32_t Millie = ProtoIDGen::Of("resources.sticker_halbrook_dog");
inline constexpr int32_t StandUpMic = ProtoIDGen::Of("resources.sticker_halbrook_mic");
inline constexpr int32_t TrackSuit = ProtoIDGen::Of("resources.sticker_halbrook_tracksuit");
inline constexpr int32_t PassPoint = ProtoIDGen::Of("resources.pass_point");
inline constexpr int32_t GoldenPass = ProtoIDGen::Of("resources.golden_pass");

// Returns the id of a resource. "chips" and "diamonds" are called "stamina" and "gold" in the content.
int32_t FromName(const std::string& name);
} // namespace Resources

namespace RevealSingleRoom {
inline constexpr int32_t RevealSingleRoomID = ProtoIDGen::Of("zidor_rooms.single_zidor_room_default");
} // namespace RevealSingleRoom

namespace RoomItem {
inline constexpr int32_t CollectionID = ProtoIDGen::Of("room_items");
} // namespace RoomItem

namespace SegmentAttribute {
inline constexpr int32_t ID = ProtoIDGen::Of("segment_attributes");
} // namespace SegmentAttribute

namespace StateDefinitions {
inline constexpr int32_t Lvl20 = ProtoIDGen::Of("state_definitions.lvl_20");
inline constexpr int32_t MidGame = ProtoIDGen::Of("state_definitions.mid_game");
} // namespace StateDefinitions

namespace Stats {
inline constexpr int32_t Config = ProtoIDGen::Of("stat_tracking_config");
} // namespace Stats

namespace Storefronts {
inline constexpr int32_t CollectionID = ProtoIDGen::Of("shop_storefronts");
inline constexpr int32_t Main = ProtoIDGen::Of("shop_storefronts.main");
} // namespace Storefronts

namespace SystemMail {
inline constexpr int32_t NewPlayerWelcome = ProtoIDGen::Of("system_mail.new_player_welcome");
} // namespace SystemMail

namespace TagRolls {
inline constexpr int32_t StatusResist = ProtoIDGen::Of("tag_rolls.status_resist");
} // namespace TagRolls

namespace TerritoryRegions {
inline constexpr int32_t Collection = ProtoIDGen::Of("territory_regions");
inline constexpr int32_t CampaignPrologue = ProtoIDGen::Of("territory_regions.campaign_prologue");
} // namespace TerritoryRegions

} // namespace Brackwen::Sim::Proto::HardCodedProtoIDs
