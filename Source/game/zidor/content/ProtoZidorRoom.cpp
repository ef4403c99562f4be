#include "game/zidor/content/ProtoZidorRoom.h"

#include "content/ProtoParsingServices.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/quests/StickerCollections.h"
#include "game/zidor/content/JsonTables.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorCard.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "game/zidor/content/RoomCosmetics.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "game/zidor/content/ZidorAwards.h"
#include "game/zidor/room/bots/ProtoBotSettings.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {

void Describe(DescriptionOf<ProtoZidorRoom::ERoomType>& type) {
    type.Inside<ProtoZidorRoom>();
    type.Enumerator("Classic", ProtoZidorRoom::ERoomType::Classic);
    type.Enumerator("Single", ProtoZidorRoom::ERoomType::Single);
}
void Describe(DescriptionOf<ProtoZidorRoom::EItemHiddenType>& type) {
    type.Inside<ProtoZidorRoom>();
    type.Enumerator("Hidden", ProtoZidorRoom::EItemHiddenType::Hidden);
    type.Enumerator("Mask", ProtoZidorRoom::EItemHiddenType::Mask);
}

COMPONENT(CardAmountOption, KEY(Amount, "amount"), KEY(Icon, "icon"),
          KEY(UnlockRequirement, "unlock_requirement").Required().Validated(), KEY(EnergyCost, "energy_cost"),
          KEY(StarsRequired, "stars_required"))

COMPONENT(UnlockableFeature, KEY(Name, "name"),
          KEY(UnlockRequirement, "unlock_requirement")
              .Required("'unlockable_features' failed to parse correctly")
              .Validated())

COMPONENT(ZidorRoomSceneElements, KEY(BackgroundTemplate, "room_background_prefab").Required(),
          KEY(WaitingTemplate, "waiting_prefab").Required(), KEY(RoundOverTemplate, "round_over_prefab").Required(),
          KEY(ZidorCardTemplate, "zidor_card_prefab").Required(), KEY(BallTrayTemplate, "ball_tray_prefab").Required(),
          KEY(ZidorBallTemplate, "zidor_ball_prefab").Required(), KEY(IntroSequenceTemplate, "intro_sequence_prefab"),
          KEY(EventRoundelTemplate, "event_roundel_prefab"),
          KEY(AwardsLeaderboardOverlayTemplate, "awards_leaderboard_overlay_prefab"),
          KEY(AwardsEventCollectiblesTemplate, "awards_event_collectibles_prefab"),
          KEY(ZidorColumns, "zidor_columns").Required(),
          KEY(AlternateThemePowerupImage, "alternate_theme_powerup_demo_image"))

void ProtoZidorRoom::Describe(DescriptionOf<ProtoZidorRoom>& type) {
    using Self = ProtoZidorRoom;
    ProtoDescription b(type);
    b.Category("zidor_rooms");

    KEY(RoomType, "room_type");
    KEY(ZidorCard, "card").Resolved();
    KEY(ZidorPatterns, "zidor_patterns").Required();
    KEY(MaxPlayers, "max_players").NonZero();
    KEY(BingosPerCard, "bingos_per_card").NonZero();
    KEY(TotalZidorPercent, "total_zidor_percent").NonZero();
    KEY(BallInterval, "ball_interval").NonZero();
    KEY(PowerballChance, "powerball_chance");
    KEY(PowerballBonus, "powerball_bonus");
    KEY(PowerballQuadBonus, "powerball_quad_bonus");
    KEY(AllowIllegalDaub, "allow_illegal_daub");
    KEY(AutoDaub, "auto_daub");
    KEY(AutoZidor, "auto_zidor");
    KEY(OneCardPowerupCooldown, "one_card_powerup_cooldown").NonZero();
    KEY(TwoCardPowerupCooldown, "two_card_powerup_cooldown").NonZero();
    KEY(FourCardPowerupCooldown, "four_card_powerup_cooldown").NonZero();
    KEY(RoundStartBufferTimeSeconds, "round_start_buffer_time_seconds");
    KEY(RoundEndDisableZidorRoomBufferTimeSeconds, "round_end_disable_zidor_room_buffer_time_seconds");
    KEY(ZidorCallDelayAfterCountdownAnim, "zidor_call_delay_after_countdown_anim");
    KEY(ScriptedZidorGames, "scripted_zidor_games").Resolved();
    KEY(BotSettings, "bot_settings").Resolved();
    KEY(SingleRoomData, "single_room_data").Resolved();

    KEY(CostToPlay, "cost_to_play").Required();
    KEY(BetLevels, "bet_levels").Resolved();
    KEY(CardAmountsAvailable, "card_amounts_available").Required().Validated();
    KEY(UnlockRequirement, "unlock_requirement").Required("'unlock_requirement' failed to parse correctly").Validated();
    KEY(VisibilityRequirement, "visibility_requirement")
        .Required("'visibility_requirement' failed to parse correctly")
        .Validated();
    KEY(UnlockableFeatures, "unlockable_features").Validated();
    KEY(SuppressUnlockCelebration, "suppress_unlock_celebration");
    KEY(IsComingSoon, "is_coming_soon");
    KEY(Hidden, "hidden");

    KEY(DaubReward, "daub_reward").Validated();
    KEY(ZidorPlaceRewards, "zidor_place_rewards").Required().Validated();
    KEY(ZidorRewards, "zidor_rewards")
        .Required("Value for 'zidor_rewards' must be defined and have at least one entry.");
    KEY(RoomJackpot, "room_jackpot").Validated();
    KEY(BonusBetTierRewards, "bonus_tier_rewards").Resolved();
    KEY(FtueLoot, "ftue_loot").Validated();
    KEY(FtueLootRequirement, "ftue_loot_requirement").Validated();
    KEY(LPProgressForPlaying, "lpprogress_for_playing");
    KEY(LPProgressForFinishing, "lpprogress_for_finishing");
    KEY(StickerCollection, "collection").Resolved();

    KEY(ThemePowerup, "theme_powerup").Resolved();
    KEY(PreplacedPowerups, "preplaced_powerups").Validated();
    KEY(PowerupRollSettings, "powerup_roll_settings").Validated();
    KEY(SplitPowerupsByCardCount, "split_powerups_by_card_count");

    KEY(FriendlyName, "friendly_name");
    KEY(FriendlyDescription, "friendly_description");
    KEY(ScoreboardName, "scoreboard_name");
    KEY(ComingSoonMessage, "coming_soon_message");
    KEY(PreZidorDialogTemplate, "pre_zidor_dialog_prefab");
    KEY(LockedInfoTemplate, "locked_info_prefab");
    KEY(ComingSoonTemplate, "coming_soon_prefab");
    KEY(PowerupRollPanelTemplate, "powerup_roll_panel_prefab");
    KEY(AwardsDialogTemplate, "awards_dialog_prefab");
    KEY(RoomImage, "room_image");
    KEY(LockedRoomImage, "locked_room_image");
    KEY(HostImage, "host_img");
    KEY(Scene, "scene");
    KEY(RoomSelectSound, "room_select_sound");
    KEY(Music, "music");
    KEY(DaubSound, "daub_sound");
    KEY(GameCountdownSound, "game_countdown_sound");
    KEY(LayoutSortOrder, "layout_sort_order");
    KEY(TerritoryIcons, "territory_icons").Required("Value for 'territory_icons' must define at least one icon.");
    KEY(AdditionalSoundbanks, "additional_soundbanks");
    KEY(ColumnColors, "column_colors")
        .Required("Value for 'column_colors' must be defined and have at least one entry.");
    KEY(PaytablePages, "paytable").Resolved();
    KEY(ZidorRoomElements, "room_elements").Validated();
    KEY(VOAudioCues, "vo_audio_cues");
    KEY(ZidorFlyoffTemplates, "zidor_flyoff_prefabs");

    QZ_EACH(QZ_SERIALIZED_FIELD, MaxBetXPMultiplier, PowerupLoot, RoomEvent, RoomEventData)
    b.Method("MinimumBet", &ProtoZidorRoom::MinimumBet, {"sim"});
}

ProtoZidorRoom::ProtoZidorRoom()
    : RoomJackpot(New<ZidorJackpot>()), PowerupRollSettings(New<RollSettings>()),
      ZidorRoomElements(New<ZidorRoomSceneElements>()) {}

void ProtoZidorRoom::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    ReadPairs(json.GetChild("powerup_loot"), "powerup_proto", "loot_table", PowerupLoot);
    ReadAllNames(json.GetChild("room_event_data"), RoomEventData);
    if (!ZidorCard.HasValue()) services.RecordError("card must be defined");
    if (!BonusBetTierRewards.HasValue()) services.RecordError("bonus loot must be defined");
    if (!BotSettings.HasValue()) services.RecordError("bot_settings must be defined");
}

std::vector<Ref<IProtoValidated>> ProtoZidorRoom::ProtosToValidate() {
    std::vector<Ref<IProtoValidated>> protos = ProtoObject::ProtosToValidate();
    for (const auto& [powerup, loot] : PowerupLoot) protos.push_back(loot);
    return protos;
}

void ProtoZidorRoom::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    for (const auto& [powerup, loot] : PowerupLoot) services.RequireReference(powerup);
    if (RoomType == ERoomType::Single && !SingleRoomData.HasValue())
        services.RecordError("Value for 'single_room_data' must be defined.");
}

Dictionary<int32_t, TimeSpan> ProtoZidorRoom::PowerupCooldowns() const {
    return {{1, OneCardPowerupCooldown}, {2, TwoCardPowerupCooldown}, {4, FourCardPowerupCooldown}};
}

Ref<LootTable<PowerupContext>> ProtoZidorRoom::GetLootTableForPowerup(const Ref<ProtoPowerup>& powerup) const {
    const Ref<LootTable<PowerupContext>>* own = PowerupLoot.Find(powerup);
    return own ? *own : powerup->BuiltInLoot;
}

// Of a list that ends before the index, the last one counts for all that follow.
template<class T> static const T& GetItemOrLast(const Array<T>& items, int32_t index) {
    if (items.empty() || index < 0) throw ArgumentOutOfRangeException("index");
    return items[std::min(static_cast<size_t>(index), items.size() - 1)];
}

const Ref<LootTable<IBetContext>>& ProtoZidorRoom::GetZidorPlaceReward(int32_t ranking) const {
    return GetItemOrLast(ZidorPlaceRewards, ranking - 1);
}

int32_t ProtoZidorRoom::GetZidorPlaceRank(const Ref<IBetContext>& context, int32_t ranking) const {
    return GetChipCount(context, GetZidorPlaceReward(ranking));
}

int32_t ProtoZidorRoom::GetZidorCardRank(const Ref<IBetContext>& context, int32_t zidorCount) const {
    if (zidorCount < 1) return 0;
    const ProtoRef<ProtoZidorAward>& award = GetItemOrLast(ZidorRewards, zidorCount - 1);
    return award ? GetChipCount(context, award->Award) : 0;
}

int32_t ProtoZidorRoom::GetChipCount(const Ref<IBetContext>& context, const Ref<LootTable<IBetContext>>& rewards) {
    int32_t chips = 0;
    if (!rewards) return chips;
    for (const Ref<ProtoLootTableEntry>& reward : rewards->Preview(context))
        if (reward->LootKey.ProtoID() == HardCodedProtoIDs::Resources::Chips)
            chips += reward->MinAmount ? reward->MinAmount->Evaluate(Express::ContextOf<IBetContext>(context)) : 1;
    return chips;
}

std::vector<Ref<BetContext>> ProtoZidorRoom::GetValidBetContexts() const {
    return {New<BetContext>(nullptr, GetItemOrLast(BetLevels, INT32_MAX).Proto())};
}

int32_t ProtoZidorRoom::MinimumBet(const Ref<MetaSimulation>& sim) {
    const auto context = New<ZidorBetLevelUnlockContext>(RefTo(this), sim);
    for (const ProtoRef<ProtoZidorBetLevel>& level : BetLevels)
        if (!level->UnlockRequirement || level->UnlockRequirement->CheckRequirements(context)) return level->BetAmount;
    throw InvalidOperationException(Format("Room '{0}' has no bet level that is unlocked.", ProtoPath()));
}

bool ProtoZidorRoom::GetPowerupsSplitByCard(const Ref<MetaSimulation>& sim) const {
    return SplitPowerupsByCardCount && SplitPowerupsByCardCount->Evaluate(New<MetaSimContext>(sim));
}

std::vector<ProtoRef<ProtoPowerup>> ProtoZidorRoom::AvailablePowerups() const {
    std::vector<ProtoRef<ProtoPowerup>> powerups;
    HashSet<ProtoRef<ProtoPowerup>> known;
    const auto add = [&](const auto& entries) {
        for (const auto& entry : entries)
            if (known.Add(entry->Powerup)) powerups.push_back(entry->Powerup);
    };
    for (const auto* rolls :
         {&PowerupRollSettings->StandardRollsAvailable, &PowerupRollSettings->PremiumRollsAvailable})
        for (const Ref<BundleRollTables>& bundle : *rolls)
            for (const auto& table : bundle->RollTables) add(table->All({}));
    if (PreplacedPowerups) add(PreplacedPowerups->All({}));
    return powerups;
}

static std::string ScoreboardNameOn(const std::string& name, DateTime day) {
    return Format("{0}_{1:yy-MM-dd}", name, day.Date());
}
std::string ProtoZidorRoom::GetTodayScoreboardName(const MetaSimulation& sim) const {
    return ScoreboardNameOn(ScoreboardName, sim.Now().ToDateTime());
}
std::string ProtoZidorRoom::GetYesterdayScoreboardName(const MetaSimulation& sim) const {
    return ScoreboardNameOn(ScoreboardName, sim.Now().ToDateTime() + TimeSpan::FromDays(-1));
}

} // namespace Brackwen::Sim::Proto
