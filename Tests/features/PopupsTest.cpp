// Tests dialogs that open automatically, with the game's own content: their order, their conditions, and the offers for
// players who can't pay.
#include "features/popups/PopupManagerDataProvider.h"

#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "core/events/Subscriber.h"
#include "features/links/DeepLinks.h"
#include "features/lobby/LiveEventNews.h"
#include "features/lobby/Shortages.h"
#include "features/quests/QuestPresentations.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/PrizeBoxes.h"
#include "game/loot/Reward.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/Player.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/quests/PatchedContent.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/QuestManager.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "game/rewards/TimeBonus.h"
#include "game/store/EconEQMetaData.h"
#include "game/zidor/meta/GameChoices.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct PopupsTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    Ref<PopupManagerDataProvider> popups;
    LogWatch log; // must stay empty

    PopupsTest() {
        container->AddInstance(RefTo(ui));
        container->AddInstance(New<SharedValueFetcher>(nullptr, nullptr, nullptr));
        HUDFeature().Install(*container);
        LinksFeature().Install(*container);
        container->Remove<ToasterManager>(); // the old manager was created before the player
        container->AddInstance(container->Create<ToasterManager>());
        popups = container->Create<PopupManagerDataProvider>();
        popups->Initialize(New<PopupManagerIntent>(New<PopupLobby>(container)));
        Data()->AddDataProvider(popups);
        RecordActions({"popup_queue_done"});
    }
    void TearDown() override { EXPECT_THAT(log.Messages(), IsEmpty()); }

    void ReachLevel(int32_t level) {
        sim->Process([&] { sim->Player()->SetLevel(level); });
    }
    void Trigger(const char* action, const Value& param = {}) {
        Actions()->TriggerAction(action, param);
        Play();
    }
    void Play() { // also finishes pending loads
        for (int i = 0; i < 3; ++i) {
            for (const auto& load : std::exchange(loader->Waiting, {})) load();
            stage.Play(0.5);
        }
    }
    std::vector<std::string> Open() {
        std::vector<std::string> names;
        for (const BrackwenStackedPanel* panel : ui->StackPanelManager->DisplayedPanels())
            names.push_back(panel->PanelId);
        return names;
    }
};

} // namespace

TEST_F(PopupsTest, AQueueContinuesAfterItsLastShownPopup) {
    const auto fill = [&](PopupQueue& queue) {
        for (const int32_t priority : {4, 2, 1, 3}) {
            const auto proto = New<ProtoPopup>();
            proto->Priority = priority;
            queue.Add(New<Popup>(popups->Lobby(), proto));
        }
    };
    const auto showAll = [](PopupQueue& queue) {
        std::vector<int32_t> shown;
        while (const Ref<Popup> popup = queue.GetPopupToShow()) shown.push_back(popup->Proto()->Priority);
        return shown;
    };
    PopupQueue inTurn(3, PopupQueue::Repeats::Yes), once(3, PopupQueue::Repeats::No), none(0, PopupQueue::Repeats::Yes);
    for (PopupQueue* queue : {&inTurn, &once, &none}) fill(*queue);
    EXPECT_THAT(showAll(inTurn), ElementsAre(1, 2, 3));
    EXPECT_THAT(showAll(inTurn), ElementsAre(4, 1, 2));
    EXPECT_THAT(showAll(once), ElementsAre(1, 2, 3));
    EXPECT_THAT(showAll(once), ElementsAre(4));
    EXPECT_THAT(showAll(none), IsEmpty());
}

TEST_F(PopupsTest, UnlocksAndRewardsOpenOneAfterAnotherAfterARound) {
    Trigger("session_start");
    EXPECT_THAT(Open(), IsEmpty()) << "no dialog opens before the player has seen the city";
    EXPECT_THAT(Take(), testing::Contains("popup_queue_done"));
    sim->HasSeenTown = true;

    Actions()->AddActionListener("casino_unlock_dialog_done", [this](const std::string&, const Value&) {
        popups->Lobby()->Unlocks->QueuedCasinoUnlocks.clear();
    });
    ReachLevel(3);
    sim->Process([&] { sim->DailyRewards()->SetInitialClaimDelayTime(); });
    popups->Lobby()->IsInRound = [] { return true; };
    Trigger("session_start");
    EXPECT_THAT(Open(), IsEmpty());
    popups->Lobby()->IsInRound = [] { return false; };
    Trigger("return_from_game");
    EXPECT_THAT(Open(), ElementsAre("DailyRewardDialog")) << "the dialog opens after the round that postponed it";
    sim->Process([&] { sim->DailyRewards()->Claim(); });
    Trigger("close_daily_reward");
    EXPECT_THAT(Open(), ElementsAre("CasinoUnlockDialog"));
    Trigger("close_casino_unlock");
    EXPECT_THAT(Open(), ElementsAre("ClubsUnlockDialog"));
    EXPECT_THAT(Take(), testing::Not(testing::Contains("popup_queue_done")));
    sim->Process([&] { sim->UnlockNavBar(Sim::Meta::NavBarIds::Clubs); });
    Trigger("close_clubs_unlock");
    EXPECT_THAT(Open(), ElementsAre("PopupDialog")) << "the popup for return_from_game opens last";
    EXPECT_TRUE(stage.LooksLike("popup"));
    Trigger("cancel_all_popup_queues");
    Trigger("close_popup");
    EXPECT_THAT(Open(), IsEmpty());
}

TEST_F(PopupsTest, ACancelledQueueCountsItsPopupsAgainFromZero) {
    sim->HasSeenTown = true;
    ReachLevel(3);
    sim->Process([&] { sim->DailyRewards()->SetInitialClaimDelayTime(); });
    Trigger("back_in_town"); // opens at most three popups
    EXPECT_THAT(Open(), ElementsAre("DailyRewardDialog"));
    popups->Lobby()->IsInRound = [] { return true; };
    Trigger("close_daily_reward");
    Trigger("cancel_all_popup_queues");
    popups->Lobby()->IsInRound = [] { return false; };
    Trigger("back_in_town");
    for (const auto& [panel, close] : {std::pair("CasinoUnlockDialog", "close_casino_unlock"),
                                       {"ClubsUnlockDialog", "close_clubs_unlock"},
                                       {"PopupDialog", "close_popup"}}) {
        EXPECT_THAT(Open(), ElementsAre(panel));
        Trigger(close);
    }
}

TEST_F(PopupsTest, NoPopupOpensBelowAPrizeBox) {
    sim->HasSeenTown = true;
    ReachLevel(3);
    PrizeBoxes boxes;
    boxes[GameContent<Sim::Proto::ProtoPrizeBox>("prize_boxes.small")] = 2;
    for (const auto& [box, count] : boxes)
        sim->Process([&] {
            Sim::ClaimLoot(*sim, {{.Type = LootType::PrizeBox, .Proto = box, .Amount = FixedPointNumber(count + 1)}});
        });
    Actions()->AddActionListener("loot_vomit", [](const std::string&, const Value&) {});
    {
        const LogWatch failure;
        loader->Missing = "/UI/SimpleRewardsDialog";
        DeferredClient::ForgetTask(OpenPrizeBoxes(popups->Lobby()->Services, boxes, -1, ""));
        Play();
        EXPECT_FALSE(popups->IsHeld()) << "a dialog that fails to open doesn't block others";
        loader->Missing = "";
    }
    DeferredClient::ForgetTask(OpenPrizeBoxes(popups->Lobby()->Services, boxes, -1, ""));
    Trigger("back_in_town");
    for (int32_t box = 0; box < 2; ++box) {
        EXPECT_THAT(Open(), ElementsAre("SimpleRewardsDialog"));
        Trigger("simple_rewards_finish");
    }
    EXPECT_THAT(Open(), ElementsAre("CasinoUnlockDialog"));
}

TEST_F(PopupsTest, TheDialogAboutAnUnlockedRoomOpensOnce) {
    const auto london = sim->AdventureManager()->GetAdventures().front()->GetPoints().front();
    Trigger("check_for_room_unlock_popup");
    EXPECT_THAT(Open(), IsEmpty());
    sim->HasSeenTown = true;
    sim->Process([&] { london->SetStars(1); });
    Trigger("check_for_room_unlock_popup");
    EXPECT_THAT(Open(), ElementsAre("RoomUnlockDialog"));
    EXPECT_TRUE(stage.LooksLike("room-unlock"));
    Trigger("close_room_unlock");
    Trigger("check_for_room_unlock_popup");
    EXPECT_THAT(Open(), IsEmpty());
}

TEST_F(PopupsTest, TheFirstPopupsWaitForTheServerAndForOpenDialogs) {
    sim->HasSeenTown = true;
    sim->Process([&] { sim->AdventureManager()->GetAdventures().front()->GetPoints().front()->SetStars(1); });
    Ref<Object> isUnanswered = HoldPopups(*Actions());
    Trigger("session_start");
    ui->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, std::string("Hello"), std::string(),
                                                     true);
    isUnanswered = nullptr;
    Play();
    EXPECT_THAT(Open(), ElementsAre("GenericMessageBox"));
    PressBack();
    Play();
    EXPECT_THAT(Open(), ElementsAre("RoomUnlockDialog"));
}

TEST_F(PopupsTest, OnlyThePopupsButtonFollowsItsLink) {
    const auto proto = New<ProtoPopup>();
    proto->Panel = "PopupDialog";
    proto->UILayerID = "LocalPopupLayer5";
    proto->Links["button"] = New<ProtoLink>();
    proto->Links["button"]->Uri = "internal://intent/harbour";
    int32_t visits = 0;
    container->Resolve<DeepLinks>()->Add("harbour", [&](const DeepLinks::Params&) { ++visits; });
    for (int32_t attempt = 0; attempt < 2; ++attempt) {
        New<Popup>(popups->Lobby(), proto)->Show("session_start");
        Play();
        if (attempt == 0)
            stage.Tap("LocalPopupLayer5/PopupDialog/Okay");
        else
            PressBack();
        Play();
        EXPECT_THAT(Open(), IsEmpty());
        EXPECT_EQ(visits, 1);
    }
}

TEST_F(PopupsTest, NewsOfTheEconomyOpensOnce) {
    ReachLevel(9);
    PublishGlobal(Sim::ClientEventDomains::Presentation(),
                  EconEQChangedEvent{GameContent<ProtoPopup>("pop_ups.ninth_level")});
    Play();
    EXPECT_THAT(Open(), ElementsAre("EconEQInforPopup"));
    Trigger("close_econ_eq_infor_popup");
    Trigger("ninth_level");
    EXPECT_THAT(Open(), IsEmpty());
}

TEST_F(PopupsTest, AnOffersPopupOpensDespiteOtherOffers) {
    OffersFeature().Install(*container);
    const auto shortages = New<Shortages>(container, popups); // is notified when the popup closes
    shortages->StartListening();
    sim->HasSeenTown = true;
    const auto& offers = sim->TacticalOfferManager();
    const auto startOffer = [&](const char* name, const char* id) {
        const auto proto = GameContent<ProtoTacticalOffer>(std::string("tactical_offers.") + name);
        const DateTime end = sim->Now().ToDateTime() + TimeSpan::FromHours(1);
        Ref<TacticalOffer> offer;
        sim->Process([&] { offer = offers->ActivateOffer(proto, id, end); });
        PublishGlobal(Sim::ClientEventDomains::Presentation(), TacticalOfferActivatedEvent{offer});
        return offer;
    };
    startOffer("treasure", "treasure"); // the popup of this offer requires a higher level
    startOffer("rescue", "rescue");
    const auto second = startOffer("rescue", "second");
    PublishGlobal(Sim::ClientEventDomains::Presentation(), TacticalOfferDeactivatedEvent{second});
    Trigger("back_in_town");
    EXPECT_THAT(Open(), ElementsAre("ChipsOfferPopup"));
    EXPECT_EQ(sim->TacticalOfferManager()->GetTacticalOffer("rescue")->PopupShownCount, 1);
}

TEST_F(PopupsTest, NoPopupOpensForEventsAndOffersThatAPatchRemoved) {
    const auto proto = GameContent<ProtoPopup>("pop_ups.season_pass");
    EXPECT_TRUE(New<Popup>(popups->Lobby(), proto)->CheckRequirements());
    for (const auto& owner :
         {Popup::Owner{.Event = New<Sim::Meta::ScheduledEvent>()}, Popup::Owner{.Offer = New<TacticalOffer>()}})
        EXPECT_FALSE(New<Popup>(popups->Lobby(), proto, owner)->CheckRequirements());
}

TEST_F(PopupsTest, AnEventsPopupOpensOnceAndThenOnlyForRewards) {
    const auto proto = GameContent<ProtoScheduledEvent>("scheduled_events.balloon_tour");
    const ProtoRef<ProtoPopup> popup = proto->Popups.at(0);
    Ref<Sim::Meta::ScheduledEvent> tour;
    const auto opensWith = [&](int32_t energy) {
        sim->Process([&] { sim->Resources()->At(Resources::EventBarEnergy)->SetStackCount(energy); });
        return New<Popup>(popups->Lobby(), popup, Popup::Owner{.Event = tour})->CheckRequirements();
    };
    ReachLevel(2);
    for (const char* week : {"first", "second"}) {
        sim->Process([&] { tour = sim->EventScheduler()->ActivateEvent(proto, week); });
        EXPECT_TRUE(opensWith(0)) << week;
        sim->Process([&] { sim->PopupManager()->IncrementPopupViewedCount(popup); });
        EXPECT_FALSE(opensWith(9)) << week;
        EXPECT_TRUE(opensWith(10)) << week;
    }
}

TEST_F(PopupsTest, NoticesAnnounceEventsExpiredPowerupsAndFinishedQuests) {
    const auto runFair = [this](const char* id) { // schedules the fair for an hour
        const int64_t now = sim->Now().ToDateTime().ToUnixMilliseconds();
        const JsonArray calendar{
            JsonObject{{"event", "scheduled_events.weekend_fair"},
                       {"times", JsonArray{JsonObject{{"id", id}, {"start", now - 1000}, {"end", now + 3600000}}}}}};
        sim->Process(
            [&] { sim->EventScheduler()->LoadEventSchedule(TimelineSchedule::FromJson(*GameContent(), calendar)); });
    };
    runFair("fair");
    const auto news = New<LiveEventNews>(container);
    news->AnnounceMissedEvents();
    const auto toasts = container->Resolve<ToasterManager>();
    const ToasterData begun = toasts->TakeNext().value();
    EXPECT_EQ(begun.title, "Weekend at the fair");
    RecordActions({"drevask_strip_select_casino"});
    begun.onClick();
    EXPECT_THAT(Take(), testing::Contains("drevask_strip_select_casino"));
    EXPECT_THAT(sim->EventScheduler()->UnseenActivatedEvents(), IsEmpty());
    sim->UpdateTo(sim->Now() + TimeSpan::FromDays(7));
    runFair("next");
    news->AnnounceMissedEvents();
    EXPECT_EQ(toasts->TakeNext().value().title, "Weekend at the fair")
        << "the end of the previous event is no longer announced";
    for (const bool hasExpired : {false, true})
        PublishGlobal(Sim::ClientEventDomains::Presentation(),
                      GlobalPowerupDeactivatedEvent{
                          GameContent()->GetByID<ProtoGlobalPowerup>(GlobalPowerups::AutoDaub), hasExpired});
    const ToasterData expired = toasts->TakeNext().value();
    EXPECT_EQ(expired.title, "Auto-daub");
    EXPECT_FALSE(toasts->TakeNext());
    std::string tab; // the store's tab that the notice opens
    Actions()->AddActionListener(
        "enter_store_state", [&tab](const std::string&, const Value& category) { tab = category.As<std::string>(); });
    expired.onClick();
    EXPECT_EQ(tab, "powerups");

    sim->Process([&] { sim->NewDayEventScheduler()->SetLastDay(sim->Now().ToDateTime()); });
    const auto questNotices = New<QuestManagerPresentation>(container);
    questNotices->Initialize();
    const Ref<QuestBase> quest = sim->QuestManager()->ActiveQuests().at(0).Quest;
    PublishGlobal(Sim::ClientEventDomains::Presentation(), QuestUpdateProgressEvent{quest, true});
    EXPECT_EQ(toasts->GetQueuedData(quest->Proto())->title, "Quest done!");
    PublishGlobal(Sim::ClientEventDomains::Presentation(), QuestUpdateEvent{quest});
    EXPECT_FALSE(toasts->HasNext()) << "the notice disappears once the reward is claimed";
    const Sim::MetaTest::TemporaryPatch patch(*GameContent(),
                                              R"({"toasters": {"quest_complete": {"title": "^Yes!^"}}})");
    PublishGlobal(Sim::ClientEventDomains::Presentation(), QuestUpdateProgressEvent{quest, true});
    EXPECT_EQ(toasts->GetQueuedData(quest->Proto())->title, "Yes!") << "a notice needs no message";
}

TEST_F(PopupsTest, EachRunOfAnEventIsAnnounced) {
    const auto news = New<LiveEventNews>(container);
    const auto toasts = container->Resolve<ToasterManager>();
    ReachLevel(2);
    for (int32_t run = 0; run < 2; ++run) { // started by a trigger, so that both runs have the same id
        sim->Process([&] {
            sim->EventScheduler()->ActivateEvent(GameContent<ProtoScheduledEvent>("scheduled_events.balloon_tour"),
                                                 "balloon_tour", sim->Now() + TimeSpan::FromHours(1));
        });
        news->AnnounceMissedEvents();
        EXPECT_EQ(toasts->TakeNext().value().title, "The balloon tour");
        sim->UpdateTo(sim->Now() + TimeSpan::FromDays(1));
        news->AnnounceMissedEvents();
        EXPECT_EQ(toasts->TakeNext().value().title, "That's all!");
    }
}

TEST_F(PopupsTest, PlayersWhoCantPayAreOfferedFewerCardsOrChips) {
    const auto shortages = New<Shortages>(container, popups);
    shortages->StartListening();
    const auto room = GameContent<ProtoZidorRoom>("zidor_rooms.london");
    const auto& chips = sim->Resources()->Chips();
    const auto& vouchers = sim->Resources()->At(Resources::Vouchers);
    const auto setChips = [&](int32_t amount) { sim->Process([&] { chips->Spend(chips->Current() - amount); }); };
    const auto requestRound = [&](int32_t cards, int32_t price) {
        Trigger("pre_zidor_not_enough_chips", StartZidorGameParam{.ZidorRoomProto = room,
                                                                  .NumCards = cards,
                                                                  .BetLevel = room->BetLevels[0].Proto(),
                                                                  .CostToPlay = {{vouchers, 0}, {chips, price}}});
    };
    int32_t needed = 0;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(),
                               [&](const NotEnoughResourcesEvent& event) { needed = event.AmountNeeded; });
    setChips(450);
    requestRound(2, 500); // more than the bets for two cards
    EXPECT_EQ(needed, 500);
    EXPECT_THAT(Open(), ElementsAre("GenericMessageBox")) << "a message advises the player to play fewer cards";
    Trigger("close_message_box_without_action");
    Trigger("powerup_draw_not_enough_diamonds"); // triggered by a button that doesn't know the price
    EXPECT_THAT(Open(), ElementsAre("GenericMessageBox"));
    Trigger("close_message_box_without_action");

    setChips(50);
    requestRound(1, 200);
    EXPECT_THAT(Open(), ElementsAre("OutOfChipsDialog"));
    EXPECT_TRUE(stage.LooksLike("out-of-chips"));
    Trigger("accept_out_of_chips_consolation");
    EXPECT_EQ(chips->Current(), 200);
    Trigger("jit_offer_popup_close"); // the player has enough chips now
    EXPECT_THAT(Open(), IsEmpty());

    std::vector<std::string> triggered;
    for (const char* action : {"Back", "enter_store_state_to_chips", "award_low_chip_bonus"})
        Actions()->AddActionListener(action, [&](const std::string& name, const Value&) { triggered.push_back(name); });
    setChips(50);
    Trigger("jit_offer_popup_close");
    sim->Process([&] { sim->TimeBonus()->Claim(); });
    setChips(50);
    Trigger("jit_offer_popup_close");
    for (int press = 0; press < 2; ++press) PressBack(); // the back button also takes the gift, but only once
    EXPECT_THAT(triggered, ElementsAre("Back", "enter_store_state_to_chips", "award_low_chip_bonus"));
}

} // namespace Brackwen::Client
