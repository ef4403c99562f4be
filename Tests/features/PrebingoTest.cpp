#include "client/fixtures/IndexOf.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "features/prebingo/PreZidorDataProvider.h"
#include "features/prebingo/PreZidorRoomSelectDataProvider.h"
#include "features/prebingo/RoomUnlockDataProvider.h"
#include "features/prebingo/paytable/PayTableDataProvider.h"
#include "game/EventDomains.h"
#include "game/adventures/AdventureEvents.h"
#include "game/adventures/AdventureManager.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/LootEvents.h"
#include "game/player/Player.h"
#include "game/quests/PatchedContent.h"
#include "game/resources/ResourceInventory.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Sets up a new player at the first casino, with chips for a few rounds.
struct PrebingoTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<AdventurePoint> casino = sim->AdventureManager()->GetAdventurePoints(
        GameContent<ProtoAdventurePoint>("adventure_points.campaign_1_1"))[0];
    const Ref<ProtoZidorRoom> london = GameContent<ProtoZidorRoom>("zidor_rooms.london");
    const Ref<ProtoZidorRoom> kitchen = GameContent<ProtoZidorRoom>("zidor_rooms.kitchen");

    PrebingoTest() {
        SetChips(500);
        RecordActions({"start_zidor_game", "pre_zidor_not_enough_chips", "drevask_strip_camera_zoom_in",
                       "room_unlock_dialog_done", "leaving_pre_zidor_room"});
    }
    void SetChips(int32_t chips) {
        sim->Process([&] { sim->Resources()->Chips()->SetStackCount(chips); });
    }
    template<class T> Ref<T> Open(const Ref<ProtoZidorRoom>& room) {
        const auto intent = New<PreZidorIntent>();
        intent->AdventurePoint = casino;
        intent->ZidorRoomProto = room;
        const auto provider = container->Create<T>();
        provider->Initialize(intent);
        Data()->AddDataProvider(provider);
        stage.Frame();
        return provider;
    }
};

} // namespace

TEST_F(PrebingoTest, ThePlayerChoosesCards) {
    const auto dialog = Open<PreZidorDataProvider>(london);
    EXPECT_EQ(dialog->RoomName->Value(), "London");
    EXPECT_EQ(dialog->BetString->Value(), "Bet Per Card: 200");
    EXPECT_EQ(dialog->JackpotAmount->Value(), Format(DeviceCulture(), "{0:N0}", 1000));
    EXPECT_FALSE(dialog->IsMaxBet->Value()); // higher bets require a higher level
    EXPECT_FALSE(dialog->AddBetInteractive->Value());
    EXPECT_THAT(Take(), IsEmpty());

    const auto option = [&](int32_t index) {
        return dialog->CardSelection->CardSelectionOptions->At<CardSelectionOptionModel>(index);
    };
    const auto choose = [&](int32_t index) {
        Actions()->TriggerAction("card_select_option_chosen", ActionParams{Ref<ModelBase>(option(index))});
        return Take();
    };
    EXPECT_TRUE(option(1)->CanAfford->Value());
    EXPECT_THAT(choose(1), ElementsAre("start_zidor_game"));

    SetChips(300);
    PublishGlobal(Sim::ClientEventDomains::Presentation(), LootGrantedEvent{});
    EXPECT_FALSE(option(1)->CanAfford->Value());
    EXPECT_THAT(choose(1), ElementsAre("pre_zidor_not_enough_chips"));

    EXPECT_FALSE(option(2)->Unlocked->Value()); // four cards require a star
    EXPECT_TRUE(option(2)->LockedByStars->Value());
    Data()->RemoveDataProvider(dialog);
}

TEST_F(PrebingoTest, AHigherBetCostsMore) {
    sim->Process([&] { sim->Player()->SetLevel(5); });
    const auto dialog = Open<PreZidorDataProvider>(kitchen);
    const auto cards = dialog->CardSelection->CardSelectionOptions->At<CardSelectionOptionModel>(0);
    EXPECT_EQ(dialog->BetLevel->Value(), 0); // the lowest bet; the player may raise it
    EXPECT_FALSE(dialog->JackpotEnabled->Value());
    Actions()->TriggerAction("increase_bet");
    stage.Frame();
    EXPECT_EQ(cards->Costs()[0].Amount, 500);
    for (const int32_t bet : {0, 0}) {
        Actions()->TriggerAction("decrease_bet");
        stage.Frame();
        EXPECT_EQ(dialog->BetLevel->Value(), bet);
    }
    EXPECT_EQ(dialog->BetString->Value(), "Bet Per Card: 100");
    EXPECT_EQ(cards->Costs()[0].Amount, 100);
    EXPECT_EQ(dialog->CurrentBetLevelInfo->BetBarRewards->Count(), 1);
    Data()->RemoveDataProvider(dialog);

    EXPECT_EQ(Open<PreZidorDataProvider>(kitchen)->BetLevel->Value(), 0); // the bet that the player chose last
    Actions()->TriggerAction("set_max_bet");
    stage.Frame();
    const auto info = Data()->TryGetModel<IntModel>(DataKey{"CurrentBetLevelInfo", "BetLevel"});
    EXPECT_EQ(info->Value(), 500);
    EXPECT_TRUE(Data()->TryGetModel<FloatModel>(DataKey{"CurrentBetLevelInfo", "BetBarRewards", 1, "Multiplier"}));
}

TEST_F(PrebingoTest, APatchChangesThePriceAndNotTheBet) {
    sim->Process([&] { sim->Player()->SetLevel(5); });
    const auto dialog = Open<PreZidorDataProvider>(london);
    const Sim::MetaTest::TemporaryPatch patch(*GameContent(), R"j({"zidor_bet_levels": {"london_200": {
        "bet_amount": 300, "unlock_requirement": {"exp": true}}}})j");
    sim->Process([&] { PublishGlobal(sim->EventDispatcher(), DCC::Shared::DCCUpdateLocalEvent()); });
    EXPECT_EQ(dialog->BetLevel->Value(), 0);
    EXPECT_EQ(dialog->BetString->Value(), "Bet Per Card: 300");
    EXPECT_EQ(dialog->CardSelection->CardSelectionOptions->At<CardSelectionOptionModel>(1)->Costs()[0].Amount, 600);
    Data()->RemoveDataProvider(dialog);
}

TEST_F(PrebingoTest, TheLowestBetIsOpenEvenIfAPatchLocksAll) {
    const Sim::MetaTest::TemporaryPatch patch(*GameContent(), R"j({"zidor_bet_levels": {"london_200": {
        "bet_amount": 200, "unlock_requirement": {"exp": "Sim.Player.Level > 2"}}}})j");
    EXPECT_EQ(Open<PreZidorDataProvider>(london)->BetString->Value(), "Bet Per Card: 200");
}

TEST_F(PrebingoTest, ThePaytableOpensForARoomWithoutBetLevels) {
    const Sim::MetaTest::TemporaryPatch patch(*GameContent(), R"j({
        "zidor_patterns": {"corner": {"jackpot": true, "pattern": [[true, false], []]}},
        "zidor_rooms": {"london": {
            "card": "zidor_cards.classic", "bot_settings": "bot_settings.lively",
            "bonus_tier_rewards": "bet_tier_casino_rewards.small", "zidor_rewards": ["zidor_awards.zidor"],
            "room_jackpot": {"pattern": "zidor_patterns.corner", "reward": {"roll_strategy": "SelectAll",
                "table_entries": [{"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 1000}]}}}}})j");
    const auto intent = New<PayTableIntent>();
    intent->ZidorRoom = GameContent<ProtoZidorRoom>("zidor_rooms.london");
    const auto paytable = container->Create<PayTableDataProvider>();
    paytable->Initialize(intent);
    EXPECT_EQ(paytable->RoomJackpotPattern->Spaces->Count(), 4);
}

TEST_F(PrebingoTest, ThePriceComesFromTheLatestPatch) {
    const Sim::MetaTest::TemporaryPatch patch(*GameContent(), R"j({"zidor_rooms": {"london": {
        "cost_to_play": [{"spendable": "Sim.Resources.Chips", "amount": "2 * CardAmount * BetLevel.BetAmount"}],
        "bet_levels": ["zidor_bet_levels.london_200"], "unlock_requirement": {"exp": true},
        "card": "zidor_cards.classic", "bot_settings": "bot_settings.lively",
        "bonus_tier_rewards": "bet_tier_casino_rewards.small",
        "card_amounts_available": [{"amount": 1, "unlock_requirement": {"exp": true}}]}}})j");
    EXPECT_EQ(Open<PreZidorDataProvider>(london)->BetString->Value(), "Bet Per Card: 400");
}

TEST_F(PrebingoTest, NoStarBadgeIsShownIfTheAmountDependsOnTheRound) {
    const Sim::MetaTest::TemporaryPatch patch(*GameContent(),
                                              R"j({"scheduled_events": {"pass_season": {"duration": "31d",
        "preplaced_powerups": [{"rooms": ["zidor_rooms.london"], "powerups": {
            "roll_strategy": "SelectAll", "table_entries": [
                {"powerup_proto": "power_ups.season_star", "amount": "Sim.IsMaxBetGame() ? 4 : 3"}]}}],
        "on_activated_effects": [{"type": "ActivateZidorPass", "proto": "zidor_pass.spring"}]}}})j");
    sim->Process([&] {
        sim->EventScheduler()->ActivateEvent(GameContent<ProtoScheduledEvent>("scheduled_events.pass_season"), "may");
    });
    const auto cards = Open<PreZidorDataProvider>(london)->CardSelection->CardSelectionOptions;
    EXPECT_FALSE(cards->At<CardSelectionOptionModel>(0)->ShowPassPointBadge->Value());
}

TEST_F(PrebingoTest, TheMultiplierForExperienceEndsWithItsEvent) {
    sim->Process([&] { sim->Player()->SetLevel(2); });
    const auto info = Open<PreZidorDataProvider>(london)->CurrentBetLevelInfo;
    const auto experience = [&] { return info->BetBarRewards->At<BetBarRewardModel>(0)->Multiplier->Value(); };
    sim->Process([&] {
        sim->EventScheduler()->ActivateEvent(GameContent<ProtoScheduledEvent>("scheduled_events.every_fair"), "june");
    });
    EXPECT_EQ(experience(), 2);
    sim->Process([&] { sim->EventScheduler()->DeactivateEvent("june"); });
    EXPECT_EQ(experience(), 1);
}

TEST_F(PrebingoTest, TheHintAboutHigherBetsIsShownOnce) {
    sim->Process([&] { sim->Player()->SetLevel(20); });
    const auto dialog = Open<PreZidorDataProvider>(london);
    stage.Play(7);
    EXPECT_TRUE(dialog->ShowMaxBetTooltip->Value());
    Actions()->TriggerAction("increase_bet");
    stage.Play(7);
    EXPECT_FALSE(dialog->ShowMaxBetTooltip->Value());
}

TEST_F(PrebingoTest, TheRoomsEventAddsItsBonusToTheBetBar) {
    sim->Process([&] {
        sim->EventScheduler()->ActivateEvent(GameContent<ProtoScheduledEvent>("scheduled_events.weekend_fair"), "june");
    });
    const auto info =
        Open<PreZidorDataProvider>(GameContent<ProtoZidorRoom>("zidor_rooms.fairground"))->CurrentBetLevelInfo;
    EXPECT_EQ(info->SpecialBetBarModifierTemplate->ResourceIDModel->Value(), "UI/PreZidor/FairBonus");
    EXPECT_EQ(info->SpecialBetBarModifier->Multiplier->Value(), 2);
    RecordActions({"update_bet_bar_modifier"});
    stage.Play(0.2);
    EXPECT_THAT(Take(), ElementsAre("update_bet_bar_modifier 0")) << "the bar is updated once it has been created";
    sim->Process([&] { sim->EventScheduler()->DeactivateEvent("june"); });
    EXPECT_EQ(info->SpecialBetBarModifierTemplate->ResourceIDModel->Value(), "");
}

TEST_F(PrebingoTest, RoomsOpenWithACelebration) {
    auto rooms = Open<PreZidorRoomSelectDataProvider>(nullptr);
    const int32_t second = IndexOf<RoomSelectionModel>(*rooms->Rooms, "kitchen");
    const auto roomAt = [&](int32_t index) { return rooms->Rooms->At<RoomSelectionModel>(index); };
    EXPECT_EQ(roomAt(second)->LockedDescription->Value(), "Earn a star in London to open the kitchen.");
    EXPECT_TRUE(roomAt(0)->Unlocked->Value()) << "the first room is open, because the tutorial leads there";
    EXPECT_THAT(Take(), ElementsAre("SeenRoomUnlockCmd"));
    Data()->HandleDataAction(DataKey{"Rooms", 0}, "Select", {});
    EXPECT_THAT(Take(), ElementsAre("drevask_strip_camera_zoom_in"));
    Data()->HandleDataAction(DataKey{"Rooms", second}, "Select", {});
    EXPECT_THAT(Take(), IsEmpty());

    Actions()->TriggerAction("room_selection_scrolled_to", second + 1);
    EXPECT_EQ(rooms->CurrentRoomSelectionDescription->Value(), "Earn a star in London to open the kitchen.");

    EXPECT_EQ(rooms->CasinoStarsModel->Stars->Count(), 2);
    sim->Process([&] { casino->SetStars(1); });
    PublishGlobal(Sim::ClientEventDomains::Presentation(), AdventurePointStarsUpdatedEvent{casino, 0});
    EXPECT_TRUE(rooms->CasinoStarsModel->Stars->At<StarModel>(0)->Unlocked->Value());
    EXPECT_FALSE(rooms->CasinoStarsModel->IsMaxStars->Value());
    PublishGlobal(Sim::ClientEventDomains::Presentation(), StickerBookClosedOnStarUpEvent());
    EXPECT_EQ(rooms->CurrentRoomSelectionDescription->Value(), roomAt(second)->FriendlyDescription->Value());
    Take();
    casino->ActiveZidorRooms.At(kitchen)->HasSeenRoomSelectRoomUnlock = false; // so that it is celebrated
    Data()->RemoveDataProvider(rooms);

    rooms = Open<PreZidorRoomSelectDataProvider>(nullptr);
    EXPECT_EQ(rooms->CurrentSelectedScrollIndex, second); // the newly unlocked room
    EXPECT_TRUE(roomAt(0)->Unlocked->Value());
    EXPECT_FALSE(roomAt(second)->Unlocked->Value()); // looks locked until the celebration
    EXPECT_THAT(Take(), ElementsAre("SeenRoomUnlockCmd"));
    Data()->HandleDataAction(DataKey{"Rooms", second}, "Select", {}); // the player doesn't wait for the celebration
    EXPECT_THAT(Take(), ElementsAre("drevask_strip_camera_zoom_in"));
    stage.Play(4.1);
    EXPECT_TRUE(roomAt(second)->Unlocked->Value());
    EXPECT_TRUE(roomAt(second)->ShowInfoButton->Value());
}

TEST_F(PrebingoTest, AnUnlockedRoomIsAnnounced) {
    const auto unlocked = New<RoomUnlockIntent>();
    unlocked->AdventurePoint = casino;
    unlocked->UnlockedZidorRoom = kitchen;
    const auto dialog = container->Create<RoomUnlockDataProvider>();
    dialog->Initialize(unlocked);
    Data()->AddDataProvider(dialog);
    EXPECT_EQ(Data()->TryGetModel<StringModel>(DataKey{"_roomUnlockData", "UnlockedRoomName"})->Value(),
              "Grandma's kitchen");
    Actions()->TriggerAction("room_unlock_goto");
    EXPECT_THAT(Take(), ElementsAre("room_unlock_dialog_done"));
}

} // namespace Brackwen::Client
