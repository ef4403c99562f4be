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

QZ_CONTENT_PART(CardAmountOption, QZ_KEY(Amount, "amount").Positive(), QZ_KEY(Icon, "icon"),
                QZ_KEY(UnlockRequirement, "unlock_requirement").Required().Validated(),
                QZ_KEY(EnergyCost, "energy_cost"), QZ_KEY(StarsRequired, "stars_required"))

QZ_CONTENT_PART(UnlockableFeature, QZ_KEY(Name, "name"),
                QZ_KEY(UnlockRequirement, "unlock_requirement")
                    .Required("'unlockable_features' failed to parse correctly")
                    .Validated())

QZ_CONTENT_PART(ZidorRoomSceneElements, QZ_KEY(BackgroundTemplate, "room_background_prefab").Required(),
                QZ_KEY(WaitingTemplate, "waiting_prefab").Required(),
                QZ_KEY(RoundOverTemplate, "round_over_prefab").Required(),
                QZ_KEY(ZidorCardTemplate, "zidor_card_prefab").Required(),
                QZ_KEY(BallTrayTemplate, "ball_tray_prefab").Required(),
                QZ_KEY(ZidorBallTemplate, "zidor_ball_prefab").Required(),
                QZ_KEY(IntroSequenceTemplate, "intro_sequence_prefab"),
                QZ_KEY(EventRoundelTemplate, "event_roundel_prefab"),
                QZ_KEY(AwardsLeaderboardOverlayTemplate, "awards_leaderboard_overlay_prefab"),
                QZ_KEY(AwardsEventCollectiblesTemplate, "awards_event_collectibles_prefab"),
                QZ_KEY(ZidorColumns, "zidor_columns").Required(),
                QZ_KEY(AlternateThemePowerupImage, "alternate_theme_powerup_demo_image"))

void ProtoZidorRoom::Describe(DescriptionOf<ProtoZidorRoom>& type) {
    using Self = ProtoZidorRoom;
    ProtoDescription b(type);
    b.Category("zidor_rooms");

    // Required fields, in the order in which their errors are reported to authors.
    QZ_KEY(TerritoryIcons, "territory_icons").Required("Value for 'territory_icons' must define at least one icon.");
    QZ_KEY(CostToPlay, "cost_to_play").Required().Validated();
    QZ_KEY(CardAmountsAvailable, "card_amounts_available").Required().Validated();
    QZ_KEY(ZidorPatterns, "zidor_patterns").Required();
    QZ_KEY(BingosPerCard, "bingos_per_card").Positive();
    QZ_KEY(TotalZidorPercent, "total_zidor_percent").Positive();
    QZ_KEY(MaxPlayers, "max_players").Positive();
    QZ_KEY(BallInterval, "ball_interval").Positive();
    QZ_KEY(OneCardPowerupCooldown, "one_card_powerup_cooldown").Positive();
    QZ_KEY(TwoCardPowerupCooldown, "two_card_powerup_cooldown").Positive();
    QZ_KEY(FourCardPowerupCooldown, "four_card_powerup_cooldown").Positive();
    QZ_KEY(ZidorPlaceRewards, "zidor_place_rewards").Required().Validated();
    QZ_KEY(ZidorRewards, "zidor_rewards")
        .Required("Value for 'zidor_rewards' must be defined and have at least one entry.");
    QZ_KEY(ColumnColors, "column_colors")
        .Required("Value for 'column_colors' must be defined and have at least one entry.");
    QZ_KEY(UnlockRequirement, "unlock_requirement")
        .Required("'unlock_requirement' failed to parse correctly")
        .Validated();
    QZ_KEY(VisibilityRequirement, "visibility_requirement")
        .Required("'visibility_requirement' failed to parse correctly")
        .Validated();

    QZ_KEY(RoomType, "room_type");
    QZ_KEY(ZidorCard, "card").Resolved();
    QZ_KEY(PowerballChance, "powerball_chance");
    QZ_KEY(PowerballBonus, "powerball_bonus");
    QZ_KEY(PowerballQuadBonus, "powerball_quad_bonus");
    QZ_KEY(AllowIllegalDaub, "allow_illegal_daub");
    QZ_KEY(AutoDaub, "auto_daub");
    QZ_KEY(AutoZidor, "auto_zidor");
    QZ_KEY(RoundStartBufferTimeSeconds, "round_start_buffer_time_seconds");
    QZ_KEY(RoundEndDisableZidorRoomBufferTimeSeconds, "round_end_disable_zidor_room_buffer_time_seconds");
    QZ_KEY(ZidorCallDelayAfterCountdownAnim, "zidor_call_delay_after_countdown_anim");
    QZ_KEY(ScriptedZidorGames, "scripted_zidor_games").Resolved();
    QZ_KEY(BotSettings, "bot_settings").Resolved();
    QZ_KEY(SingleRoomData, "single_room_data").Resolved();

    QZ_KEY(BetLevels, "bet_levels").Resolved();
    QZ_KEY(UnlockableFeatures, "unlockable_features").Validated();
    QZ_KEY(SuppressUnlockCelebration, "suppress_unlock_celebration");
    QZ_KEY(IsComingSoon, "is_coming_soon");
    QZ_KEY(Hidden, "hidden");

    QZ_KEY(DaubReward, "daub_reward").Validated();
    QZ_KEY(RoomJackpot, "room_jackpot").Validated();
    QZ_KEY(BonusBetTierRewards, "bonus_tier_rewards").Resolved();
    QZ_KEY(FtueLoot, "ftue_loot").Validated();
    QZ_KEY(FtueLootRequirement, "ftue_loot_requirement").Validated();
    QZ_KEY(LPProgressForPlaying, "lpprogress_for_playing");
    QZ_KEY(LPProgressForFinishing, "lpprogress_for_finishing");
    QZ_KEY(StickerCollection, "collection").Resolved();

    QZ_KEY(ThemePowerup, "theme_powerup").Resolved();
    QZ_KEY(PreplacedPowerups, "preplaced_powerups").Validated();
    QZ_KEY(PowerupRollSettings, "powerup_roll_settings").Validated();
    QZ_KEY(SplitPowerupsByCardCount, "split_powerups_by_card_count");

    QZ_KEY(FriendlyName, "friendly_name").Translated();
    QZ_KEY(FriendlyDescription, "friendly_description").Translated();
    QZ_KEY(ScoreboardName, "scoreboard_name");
    QZ_KEY(ComingSoonMessage, "coming_soon_message");
    QZ_KEY(PreZidorDialogTemplate, "pre_zidor_dialog_prefab");
    QZ_KEY(LockedInfoTemplate, "locked_info_prefab");
    QZ_KEY(ComingSoonTemplate, "coming_soon_prefab");
    QZ_KEY(PowerupRollPanelTemplate, "powerup_roll_panel_prefab");
    QZ_KEY(AwardsDialogTemplate, "awards_dialog_prefab");
    QZ_KEY(RoomImage, "room_image");
    QZ_KEY(LockedRoomImage, "locked_room_image");
    QZ_KEY(HostImage, "host_img");
    QZ_KEY(Scene, "scene");
    QZ_KEY(RoomSelectSound, "room_select_sound");
    QZ_KEY(Music, "music");
    QZ_KEY(DaubSound, "daub_sound");
    QZ_KEY(GameCountdownSound, "game_countdown_sound");
    QZ_KEY(LayoutSortOrder, "layout_sort_order");
    QZ_KEY(AdditionalSoundbanks, "additional_soundbanks");
    QZ_KEY(PaytablePages, "paytable").Resolved();
    QZ_KEY(ZidorRoomElements, "room_elements").Validated();
    QZ_KEY(VOAudioCues, "vo_audio_cues");
    QZ_KEY(ZidorFlyoffTemplates, "zidor_flyoff_prefabs");

    QZ_EACH(QZ_SERIALIZED_FIELD, MaxBetXPMultiplier, PowerupLoot, RoomEvent, RoomEventData)
    b.Method("MinimumBet", &ProtoZidorRoom::MinimumBet, {"sim"});
    b.Method("AvailablePowerups", &ProtoZidorRoom::AvailablePowerups);
    b.Method("GetPowerupsSplitByCard", &ProtoZidorRoom::GetPowerupsSplitByCard, {"sim"});
}

ProtoZidorRoom::ProtoZidorRoom()
    : RoomJackpot(New<ZidorJackpot>()), PowerupRollSettings(New<RollSettings>()),
      ZidorRoomElements(New<ZidorRoomSceneElements>()) {}

void ProtoZidorRoom::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    ReadPairs(json.GetChild("powerup_loot"), "powerup_proto", "loot_table", PowerupLoot);
    ReadAllEntries(json.GetChild("room_event_data"), RoomEventData);
    if (!ZidorCard.HasValue()) services.RecordError("card must be defined");
    if (!BonusBetTierRewards.HasValue()) services.RecordError("bonus loot must be defined");
    if (!BotSettings.HasValue()) services.RecordError("bot_settings must be defined");
}

std::vector<Ref<IProtoValidated>> ProtoZidorRoom::ProtosToValidate() {
    std::vector<Ref<IProtoValidated>> protos = ProtoObject::ProtosToValidate();
    for (const auto& [powerup, loot] : PowerupLoot) protos.push_back(loot);
    return protos;
}

// Returns whether the pattern fits the card. Patterns may omit the card's last spaces, counted column by column.
static bool FitsCard(const Array<Array<bool>>& pattern, int32_t columns, int32_t rows) {
    if (std::cmp_greater(pattern.size(), columns)) return false;
    return std::ranges::all_of(pattern, [&](const Array<bool>& column) {
        return std::cmp_equal(column.size(), rows) ||
               (&column == &pattern.back() && std::cmp_less(column.size(), rows));
    });
}

void ProtoZidorRoom::Validate(IValidationServices& services) {
    for (const auto& [powerup, loot] : PowerupLoot) services.RequireReference(powerup);
    ProtoObject::Validate(services);
    if (RoomType == ERoomType::Single && !SingleRoomData.HasValue())
        services.RecordError("Value for 'single_room_data' must be defined.");
    if (BonusBetTierRewards && BonusBetTierRewards->BetTiers.size() < BetLevels.size())
        services.ErrorHandler().RecordWarning(
            Format("The highest bets have no bonus in {0}.", BonusBetTierRewards->ProtoPath()));
    const Ref<ProtoZidorCard> card = ZidorCard.Proto();
    if (!card) return;
    for (const ProtoRef<ProtoZidorPattern>& pattern : ZidorPatterns)
        if (pattern && !pattern->InstantZidor && !FitsCard(pattern->Pattern, card->Columns, card->Rows))
            services.RecordError(Format("{0} isn't made for the {1} columns and {2} rows of {3}.", pattern->ProtoPath(),
                                        card->Columns, card->Rows, card->ProtoPath()));
}

Dictionary<int32_t, TimeSpan> ProtoZidorRoom::PowerupCooldowns() const {
    return {{1, OneCardPowerupCooldown}, {2, TwoCardPowerupCooldown}, {4, FourCardPowerupCooldown}};
}

Ref<LootTable<PowerupContext>> ProtoZidorRoom::GetLootTableForPowerup(const Ref<ProtoPowerup>& powerup) const {
    const Ref<LootTable<PowerupContext>>* own = PowerupLoot.Find(powerup);
    return own ? *own : powerup->BuiltInLoot;
}

// Returns the item at `index`, or the last item if the list is shorter.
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
    // If no bet is unlocked, players can place the lowest one (AdventurePoint::GetUnlockedBetLevels).
    if (!BetLevels.empty()) return BetLevels.front()->BetAmount;
    throw InvalidOperationException(Format("Room '{0}' has no bet level.", ProtoPath()));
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
