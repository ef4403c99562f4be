// Tests that expressions in the content can use all names that authors rely on.
#include "game/MetaWorld.h"
#include "game/zidor/GameContent.h"

namespace Brackwen::Sim::MetaTest {
namespace {

// When you make a new name available to expressions, use it here. No other test fails if a name disappears or changes
// its type.
constexpr std::string_view cContent = R"j({
    "quests_resource_granted": {"names": {
        "friendly_description": "^Win 3,000 chips in {Instance.QuestZidorRoom.FriendlyName}^", "goal": 3000,
        "requirements": {"exp": "Instance.QuestZidorRooms.Length > 0 && Instance.QuestAdventurePoint == null"},
        "activation_requirements": {"exp": "@p{quests_daub.names}.CheckQuestActivationRequirements(Sim, Instance)"},
        "event_requirements": {"op": "And", "reqs": [
            {"exp": "Event.Proto == @p{resources.stamina} && Event.Proto.Quality == 0 && Event.IsSendAnalytic"},
            {"exp": "Instance.Sim.Player.Level >= 10 && Instance.FriendlyTitle != Event.ExtraData['title']"}]},
        "rewards": {"roll_strategy": "SelectAll"}}},
    "quests_daub": {"names": {
        "requirements": {
            "exp": "Sim.QuestManager.QuestSlots[0].GetQuestLine(@p{quest_lists.daily}).HasCompletedQuest(Proto)"},
        "event_requirements": {"exp": "Event.FromPowerup.IsFromDaub && Event.FromPowerup.Powerup.HasValue"},
        "rewards": {"roll_strategy": "SelectAll"}}},

    "tactical_offers": {"names": {
        "default_duration": "1d", "active_pop_ups": ["pop_ups.names"],
        "items": [{"shop_item": "shop_items.chips_small"}],
        "activation_triggers": [
            {"event": "RewardsReportGenerated", "requirement": {"op": "And", "reqs": [
                {"exp": "Event.JackpotLoot.Count > 0 && Event.ZidorBonusAwards[3].NumBingos > 1"},
                {"exp": "Event.EndOfGame.EventLootTables.Length > 0"},
                {"exp": "Event.ReceivedQuadPowerballBonus && Event.QuadPowerballBonusAmount > 5"}]}},
            {"event": "StatReportedEvent", "requirement": {
                "op": "And", "reqs": [{"exp": "Event.Data.Type == @e{ReportStatCmd.eType.Add}"},
                                      {"exp": "Event.Name != '' && Event.Value > 3 && Event.Type == Event.Data.Type"},
                                      {"exp": "Event.Data.Source == @e{ReportStatCmd.eSource.Single}"}]}},
            {"event": "AcknowledgePurchaseEvent"}, {"event": "UnReserveIAPEvent"}, {"event": "ClubZidorResetGameEvent"},
            {"event": "CheckStickerBookCompleteEvent"}, {"event": "FetchedCorvathPlayerStateEvent"},
            {"event": "FetchedCorvathLoyaltyPointsEvent"}, {"event": "SimCommandCompleteEvent"}]}},

    "notifications": {"names": {
        "title": "^A chest is ready^", "timer_expr": "LootSlot.GetTimeRemaining(Sim.Now)", "repeat_time": "single",
        "requirements": {"exp": "Sim.LootContainerManager.AnyReadyToCollect() && !LootSlot.CanBeRushed"}}},
    "scheduled_events": {"names": {"requirement": {"op": "And", "reqs": [
        {"exp": "Sim.IAPPersistence.HasSuccessfulPurchase() && Sim.IAPPersistence.FirstPurchaseAmount() > 5"},
        {"exp": "Sim.IAPPersistence.AverageTransactionSpend(30) > 5"},
        {"exp": "Sim.IAPPersistence.CompletedTransactions.Count > 1"}]}}},
    "loot_stores": {"names": {
        "loot": [{"type": "PlayerExperience", "all_loot": true}],
        "can_start_collect": "GetAmount(@e{LootType.Resource}) > 3"}},
    "gacha": {"names": {"table": {"roll_strategy": "SelectAll"}}},
    "league_event_mail": {"names": {"expires_in": "1d", "brief_prefab": "'Row'", "detailed_prefab": "'Full'",
                                    "messages": {"title": "^{Proto.Name}: place {Rank}^"}}},
    "league_event_season_mail": {"names": {"expires_in": "1d", "brief_prefab": "'Row'", "detailed_prefab": "'Full'",
                                           "messages": {"title": "^{Proto.Name}: place {Rank}^"}}},
    "ftue_sequence": {"names": {"sequence": [
        {"name": "start", "event": "on_loot_granted", "event_requirements": {"exp": "Loot.Length > 3"}}]}},

    "pop_ups": {"names": {"event_names": ["login"], "panel": "StoreDialog", "requirement": {"op": "And", "reqs": [
        {"exp": "ScheduledEvent.TimeRemaining.TotalHours < 3 && ScheduledEvent.IsInActivationWindow"},
        {"exp": "Event.IsActive"},
        {"exp": "TacticalOffer.RollingOffer_CurrentItemIsFree() && TacticalOffer.Proto.ShopItems.Count > 3"},

        {"exp": "Sim.QuestManager.GetDailyQuestSlot.ClaimableQuestCount() > 0"},
        {"exp": "Sim.QuestManager.IsReadyToCollect(@p{quests_daub.names})"},
        {"exp": "Sim.QuestManager.ActiveQuests[0].IsActive(Sim)"},
        {"exp": "Sim.QuestManager.ActiveQuests[0].IsReadyToCollect()"},
        {"exp": "Sim.QuestManager.GetEventQuestSlot.GetQuestLine(@p{quest_lists.daily}).IsEventMissing"},
        {"exp": "Sim.QuestManager.GetQuests(@e{ProtoQuest.eQuestCategory.Daily}).Count > 0"},
        {"exp": "Sim.StickerBook.GetCollectionByResource(@p{resources.sticker_bus}) != null"},
        {"exp": "Sim.AdventureManager.GetAdventures()[0].Sim.Player.Level > 3"},
        {"exp": "Sim.AdventureManager.GetAdventures()[0].CompletionQuest.GetAdventurePoint().Required"},
        {"exp": "Sim.AdventureManager.GetAdventurePoints(@p{zidor_rooms.london}).Count > 3"},
        {"exp": "Sim.LastAdventurePointPlayed.State == @e{AdventurePoint.PointState.Complete}"},
        {"exp": "Sim.LastAdventurePointPlayed.NumberOfAvailableMaxBets(4, @p{resources.stamina}) > 2"},

        {"exp": "Sim.LootContainerManager.CanStartLootContainer(Sim.LootContainerManager.LootSlots[0])"},
        {"exp": "Sim.LootContainerManager.GetRushCost(Sim.LootContainerManager.LootSlots[0])[0].Amount > 3"},
        {"exp": "Sim.DailyRewards.NextCollectionTime == Sim.TimeBonus.NextCollectionTime"},
        {"exp": "Sim.DailyRewards.Proto.GetStarLevelBonusChips(Sim, 1) > 3"},
        {"exp": "Sim.AdMonetizationRewardedVideo.NextCollectionTime == Sim.DailyRewards.NextCollectionTime"},
        {"exp": "Sim.AdMonetizationRewardedVideo.CheckIsFeatureAvailable"},
        {"exp": "Sim.FreePortal.GrantTime == Sim.PowerupReinforcement.NextDisplayTime"},
        {"exp": "Sim.Resources[@p{resources.stamina}].FriendlyName == 'Chips' && @p{resources.stamina}.CanOpenStore"},
        {"exp": "Sim.Player.TotalStarLevel < Sim.Player.TotalMaxStarLevel && Sim.Player.XpProgression < 1"},
        {"exp": "Sim.Player.AppReviewState == @e{AppReviewState.ClosedAppReview} && Sim.Player.FrameKey == 0"},
        {"exp": "Sim.Player.Proto.GetLevelFromXP(400) < Sim.Player.Proto.MaxLevel && Sim.Player.IsSocialPlayer"},
        {"exp": "Sim.GetGachaRollCount(@p{gacha.names}) > 3 && Sim.Stats.IsShowInProfile('play_zidor')"},
        {"exp": "@p{stats.bingos}.HasTriggerValue && @p{stats.bingos}.HasLimitedTriggerSpan"},
        {"exp": "Sim.FriendsList.Friends[0].Name == 'Ann' && Sim.GlobalPowerups.GlobalPowerupProtos.Count > 3"},

        {"exp": "Sim.Shop.IsItemSoldOut(Sim.Shop.AllActiveShopItems()[0])"},
        {"exp": "TacticalOffer.ActiveStock.Length > 3 && ScheduledEvent.Proto.GetActiveOfferIncluded().Count > 3"},
        {"exp": "Sim.EconEQMetaData.GetMultiplier('resources.stamina', 'offers') > 1"},
        {"exp": "Sim.Shop.HasPurchased(Sim.Shop.AllActiveShopItems()[0])"},
        {"exp": "Sim.Shop.GetPurchaseCount(Sim.Shop.AllActiveShopItems()[0]) > 3"},
        {"exp": "Sim.Shop.GetPurchaseCount('shop_items.old') > 3 && Sim.Shop.HasPurchased('shop_items.old')"},
        {"exp": "Sim.IAPPersistence.GetReservedAndVerifiedStoreItems().Count > 3"},
        {"exp": "Sim.Shop.TryGetItemByID('shop_items.chips_small').GetChancePerRoll > 5"},
        {"exp": "Sim.Shop.TryGetItemByID('shop_items.chips_small').GetPotentialRolls > 3"},
        {"exp": "Sim.Shop.AllActiveShopItems()[0].DisplayOrder > 3 && Sim.Shop.AllActiveShopItems()[0].UniqueID != ''"},
        {"exp": "Sim.SegmentationManager.Values.GetIntValue('names', 3) > 3"},
        {"exp": "Sim.EconEQMetaData.ActivePopups.HasValue && Sim.EconEQMetaData.InforSourceNames.Length > 3"},
        {"exp": "@p{shop_items.chips_small}.UsdIAPPrice > 4"},
        {"exp": "Sim.Shop.TryGetItemByID('shop_items.chips_small').DetermineTotalAllowance.IsInfinite"},
        {"exp": "Sim.TacticalOfferManager.GetTacticalOffer('names').EnablePip"},
        {"exp": "Sim.ZidorPass.PurchaseGoldenTimestamp != null && Sim.ZidorPass.CurrentActiveZidorPass.HasValue"},
        {"exp": "Sim.ZidorPass.CurrentActiveZidorPass.Proto.MileStones.Length > 3"},
        {"exp": "ScheduledEvent.Proto.GetActiveZidorPassEffect.Proto == @p{zidor_pass.spring}"},
        {"exp": "Sim.BattlePassManager.GetIndex(@p{scheduled_events.names}) > 3 && Sim.Loyalty.IsAnonymousAccount()"},
        {"exp": "Sim.BattlePassManager.IsFull(ScheduledEvent.Proto)"},

        {"exp": "Sim.EventScheduler.GetActiveEventCollection().HasValue && Sim.EventScheduler.Events.Count > 3"},
        {"exp": "Sim.EventScheduler.GetActiveBoostedEvent().Proto == @p{scheduled_events.names}"},
        {"exp": "Sim.NewDayEventScheduler.GetDaysTillNextWeek(Sim.NewDayEventScheduler.FirstDayDate) > 3"},
        {"exp": "Sim.PopupManager.GetPopupViewedCount(@p{pop_ups.rescue}) > Sim.PopupManager.GetPopupViewedCount(5)"},
        {"exp": "Sim.MOTD.IsEnabled && Sim.MOTD.HasMiniMessagesToDisplay && @p{pop_ups.rescue}.HasCooldown"},
        {"exp": "Sim.MOTD.FullMOTDMessages.Count > 3 && Sim.MOTD.MiniMOTDMessages[0].Proto.AllowHide"},
        {"exp": "Sim.Guild.DisplayName != '' && Sim.Guild.Descriptor.IsNameSet && Sim.Guild.Members[5].IsLeader"},
        {"exp": "Sim.Guild.GetLeagueEventData('cup').Rank > 3 && Sim.Guild.Proto.GetProtoLeague(1) != null"},
        {"exp": "Sim.LeagueEvents['cup'].WouldBePromoted(1, 10) && Sim.LeagueEvents['cup'].Season.IsPastEndTime"},

        {"exp": "@p{zidor_cards.classic}.Count < 25 && @p{zidor_cards.classic}.IndexIsValid(5)"},
        {"exp": "@p{zidor_rooms.london}.AvailablePowerups().Count > 3"},
        {"exp": "Sim.SlotsManager.CalculateInitialBetAmount(@p{minigames.chips}) > 3"},
        {"exp": "Sim.SlotsManager.GetCurrencyBalance(@p{minigames.chips}) > 3"}]}}}
})j";

// Rules for commands. They are compiled without the game's content, because it has its own rules for the same commands.
constexpr std::string_view cRules = R"j({
    "meta_sim_commands": {
        "purchase_shop_item": {"requirement": {"exp": "Shop.HasPurchased(ShopItem.Proto) && OfferName != ''"},
                               "costs": [{"ref": "ShopItem.Costs"}]},
        "refresh_shop_stock": {"requirement": {"exp": "Shop != null && StockProvider.Proto != null"},
                               "costs": [{"ref": "StockProvider.RestockCosts"}]},
        "end_ftue_step": {"requirement": {"exp": "!Command.ProtoStep.IsCheckpoint"}},
        "verify_receipt": {"requirement": {"exp": "View.BundleId != '' && MetaSim.Player.Level > 3"}},
        "fetch_targeted_offers": {"requirement": {"exp": "TargetedOffers.Data != null"}},
        "claim_zidor_pass_milestone_reward": {"requirement": {"exp": "ZidorPassReward != ''"}},
        "claim_bonus_bank_reward": {"requirement": {"exp": "BonusBankReward != ''"}},
        "request_league_event_bucket": {"requirement": {"exp": "GuildTournamentBucketSharedView.BucketId != ''"}},
        "end_league_event": {"requirement": {"exp": "GroupScoreboardEntrySharedView.Rank > 3"}},
        "fetch_and_ingest_external_mail": {"requirement": {"exp": "MessagesView.Messages[0].HasBeenRead"}},
        "mark_mail_read": {"requirement": {"exp": "Message.LootAttachments.Count > 0 && Message.Content.IsValid"}},
        "fetch_shared_club_zidor_data": {"requirement": {"op": "And", "reqs": [
            {"exp": "ClubZidorSharedView.BallCalls[0].Value > 3"},
            {"exp": "ClubZidorSharedView.ClubMemberData[5].ZidorCard.HasBlackedOut()"}]}},
        "call_club_zidor_ball": {"requirement": {"exp": "BallsCalled[0].Value > 3"}},
        "fetch_corvath_player_state": {"requirement": {
            "exp": "LoyaltyView.LoyaltyPoints > 3 && EndOfStatusView.CurrentStatusView.Tier > 3"}}},
    "zidor_sim_commands": {"activate_powerup": {"requirement": {"op": "And", "reqs": [
        {"exp": "Sim.AutoDaubActive && Sim.BetLevel.HasValue && Sim.GetZidorCards()[0].IsDaubed(5)"},
        {"exp": "Sim.PowerupManager.GetPowerupUsageCount(Sim.PowerupManager.NextPowerup) > 3"},
        {"exp": "Sim.PowerupManager.CanActivatePowerup() && Sim.PowerupManager.GetUsedPowerups().Count > 3"},
        {"exp": "Sim.RoomSim.Balls[0] > 3 && Sim.RoomSim.WasBallCalled(Sim.Now, 5)"},
        {"exp": "Sim.GetElapsedTime(Sim.Now, Sim.RoomSim.RoundStartTime).TotalSeconds > 30"},
        {"exp": "Sim.GetEventXpMultiplier() > 1 && Sim.GetEventChipMultiplier() > 1"},
        {"exp": "Sim.GetZidorCard(0).GetSpace(1, 2).DaubedFromPowerup.IsFromDaub"},
        {"exp": "Sim.GetZidorCard(0).GetRandomUndaubedSpace() != null"},
        {"exp": "Sim.GetZidorCard(0).GetRandomUndaubedSpaceIsPartOfItem() != null"}]}}}
})j";

TEST(ContentNamesTest, ExpressionsFindAllNames) { EXPECT_EQ(CompileGameContentWith(cContent).messages, ""); }

TEST(ContentNamesTest, CommandRulesFindAllNames) {
    testing::internal::CaptureStdout();
    CompileWithAllCommands(cRules);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
