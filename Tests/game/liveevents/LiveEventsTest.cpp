#include "core/events/Subscriber.h"
#include "core/logging/BufferedChannelLogger.h"
#include "core/logging/QzLogger.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/Guild.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/BonusRoundReport.h"
#include "game/liveevents/BonusRounds.h"
#include "game/liveevents/EventCommands.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/liveevents/Popups.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/EventLootTables.h"
#include "game/loot/LootEvents.h"
#include "game/mail/Mailbox.h"
#include "game/player/Player.h"
#include "game/powerups/PowerupBundles.h"
#include "game/quests/PatchedContent.h"
#include "game/quests/QuestManager.h"
#include "game/quests/StickerBook.h"
#include "game/quests/StickerCommands.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/ZidorGameSession.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// Events that these tests add to the game's own.
constexpr std::string_view cContent = R"j({
    "scheduled_events": {
        "plain": {},
        "late": {"requirement": {"exp": "Sim.Player.Level >= 5"}},
        "stubborn": {"ignore_schedule": true},
        "levelled": {"duration": "1h", "ignore_schedule": true, "activation_triggers": [{"event": "PlayerLevelUpEvent"}],
                     "deactivation_triggers": [{"event": "NewDayEvent"}]},
        "harvest": {"duration": "1h", "activation_triggers": [
            {"event": "ExcessLootGrantedEvent", "requirement": {"exp": "Event.SourceAmount > 2"}}]},
        "concert": {},
        "raffle": {"on_deactivated_effects": [
            {"type": "SetEventResourceAmount", "proto": "resources.fair_ticket", "amount": 0}]},
        "encore": {"duration": "1h",
                   "rooms": [{"adventure_point": "adventure_points.campaign_1_1", "room": "zidor_rooms.fairground"}],
                   "activation_triggers": [{"event": "ScheduledEventEndedEvent", "requirement": {
            "exp": "Event.Event.Proto == @p{scheduled_events.concert} || Event.Event.Proto == @p{scheduled_events.encore}"}}]},
        "fair_again": {"rooms": [{"adventure_point": "adventure_points.campaign_1_1", "room": "zidor_rooms.fairground"}]},
        "broken": {"on_activated_effects": [
            {"type": "startadventure", "adventure_proto": "adventures.trip", "duration_exp": "1d"},
            {"type": "SetEventResourceAmount", "proto": "resources.fair_ticket", "amount": "Event.Values.Numbers['none'].ToInt()"},
            {"type": "StartAdventure", "adventure_proto": "adventures.outing"}]},
        "preview": {"on_activated_effects": [
            {"type": "StartAdventure", "adventure_proto": "adventures.outing", "duration_exp": "1d"}]},
        "opening": {"on_activated_effects": [{"type": "StartAdventure", "adventure_proto": "adventures.outing"}]},
        "bonus": {"progression": [{"collection": "sticker_collections.one"}, {"collection": "sticker_collections.two"},
                                  {"collection": "sticker_collections.three"}]}},
    "adventures": {"trip": {"friendly_name": "^Trip^", "points": ["adventure_points.campaign_1_3"]},
                   "outing": {"_import_": "adventures.trip"}},
    "bonus_round": {"share": {"add_percent_bet_chip": 0.5}},
    "sticker_collections": {
        "one": {"friendly_name": "1", "bonus_round_data": "bonus_round.share", "loot": {"ref": "@p{sticker_loot_tables.album}"},
                "stickers": [{"sticker_proto": "stickers.bus", "quantity": 3}]},
        "two": {"friendly_name": "2", "bonus_round_data": "bonus_round.share", "loot": {"ref": "@p{sticker_loot_tables.album}"},
                "stickers": [{"sticker_proto": "stickers.bus", "quantity": 3}]},
        "three": {"friendly_name": "3", "bonus_round_data": "bonus_round.share", "loot": {"ref": "@p{sticker_loot_tables.album}"},
                  "reset_progression": true, "stickers": [{"sticker_proto": "stickers.tower", "quantity": 4}]}}
})j";

const Ref<ProtoDataRoot>& Compiled() {
    static const CompileResult sContent = CompileGameContentWith(cContent);
    EXPECT_EQ(sContent.messages, "");
    return sContent.root;
}

struct LiveEventsTest : testing::Test {
    MetaWorld world{Compiled()};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const EventScheduler& events = *sim->EventScheduler();
    Subscriber listener;
    std::string happened;

    LiveEventsTest() {
        world.player->SetSim(sim);
        listener.SubscribeGlobal(sim->EventDispatcher(), [this](const ScheduledEventStartedEvent& start) {
            happened += "+" + start.Event->EventId() + ' ';
        });
        listener.SubscribeGlobal(sim->EventDispatcher(), [this](const ScheduledEventEndedEvent& end) {
            happened += "-" + end.Event->EventId() + ' ';
        });
        sim->UpdateTo(world.clock.UtcNow());
        sim->Mailbox().StartSession(*sim, world.clock.UtcNow(), 7);
    }
    template<class T> Ref<T> Find(const char* path) const {
        return world.content->GetByID<T>(ProtoIDGen::FromPath(path));
    }
    void Do(const std::function<void()>& work) {
        happened.clear();
        sim->Process(work);
    }
    // A scheduled run of an event, such as {"plain", "p", 1, 3}. The times are in hours after the start of the test.
    struct Plan {
        const char* event;
        const char* id;
        double start, end;
    };
    TimelineSchedule Calendar(std::initializer_list<Plan> plans) const {
        JsonArray schedule;
        const auto at = [](double hour) {
            return (DateTime({2021, 3, 4}, DateTimeKind::Utc) + TimeSpan::FromHours(hour)).ToUnixMilliseconds();
        };
        for (const Plan& plan : plans)
            schedule.Add(JsonObject{
                {"event", std::string("scheduled_events.") + plan.event},
                {"times", JsonArray{JsonObject{{"id", plan.id}, {"start", at(plan.start)}, {"end", at(plan.end)}}}}});
        return TimelineSchedule::FromJson(*world.content, schedule);
    }
    void Load(std::initializer_list<Plan> plans) {
        Do([&] { sim->EventScheduler()->LoadEventSchedule(Calendar(plans)); });
    }
    std::string After(double hours) {
        world.clock.Advance(TimeSpan::FromHours(hours));
        happened.clear();
        sim->UpdateTo(world.clock.UtcNow());
        return happened;
    }
};

TEST_F(LiveEventsTest, RunningEventsSurviveMistakesInTheCalendar) {
    Load({{"plain", "p", 0, 9},
          {"plain", "s", 0, 9},
          {"opening", "o", 0, 9},
          {"late", "l", 0, 9},
          {"plain", "n", 0, 9}});
    const JsonValue schedule = JsonValue::Parse(R"j([{"event": "scheduled_events.plain", "times": [
        {"id": "p", "start": 1614816000000, "end": null}, {"id": "s", "start": 1614816000, "end": 1614848400},
        {"id": "new", "start": "tomorrow"}, {"id": "turned", "start": 1614848400000, "end": 1614816000000}]},
        {"event": "scheduled_events.opening", "times": null},
        {"event": "scheduled_events.laet", "times": [{"id": "n", "start": 1614816000000, "end": 1614848400000}]}])j");
    Do([&] { sim->EventScheduler()->LoadEventSchedule(TimelineSchedule::FromJson(*world.content, schedule)); });
    EXPECT_TRUE(events.Events().At("p")->IsActive());
    EXPECT_TRUE(events.Events().At("s")->IsActive()); // its new times are in seconds, not milliseconds
    EXPECT_TRUE(events.Events().At("o")->IsActive());
    EXPECT_TRUE(events.Events().At("n")->IsActive()); // the calendar misspells its event's name
    EXPECT_FALSE(events.Events().Contains("l"));
    EXPECT_FALSE(events.Events().Contains("new"));
    EXPECT_FALSE(events.Events().Contains("turned"));
}

TEST_F(LiveEventsTest, RunsThatTakeTheTicketsOfOthersAreLogged) {
    const auto mistakesIn = [&](std::initializer_list<Plan> plans) {
        const auto log = New<Utils::BufferedChannelLogger>(Utils::LoggingLevel::Error);
        const auto logger = std::exchange(QzLogger::DefaultLogger, log);
        Load(plans);
        QzLogger::DefaultLogger = logger;
        return log->GetFullLogText(10'000);
    };
    EXPECT_EQ(mistakesIn({{"every_fair", "first", 0, 3}, {"weekend_fair", "second", 3, 6}, {"plain", "other", 2, 5}}),
              "");
    EXPECT_THAT(mistakesIn({{"every_fair", "first", 0, 4}, {"weekend_fair", "second", 3, 6}}),
                HasSubstr("'second' starts before 'first' ends"));
    After(3.5);
    EXPECT_EQ(mistakesIn({{"every_fair", "first", 0, 4}, {"weekend_fair", "second", 3, 6}}), "") << "it's too late";
    EXPECT_THAT(mistakesIn({{"raffle", "third", 6, 9}, {"weekend_fair", "fourth", 8, 12}}),
                HasSubstr("'fourth' starts before 'third' ends"));
}

// A withdrawn run would take the tickets of the run that takes place instead.
TEST_F(LiveEventsTest, RunsThatPlayersHaveMissedTakePlaceUnlessTheyWereWithdrawn) {
    Load({{"plain", "missed", 1, 3}, {"plain", "withdrawn", 1, 3}, {"plain", "planned", 4, 9}});
    world.clock.Advance(TimeSpan::FromHours(5));
    Do([&] { sim->EventScheduler()->UpdatePlans(Calendar({{"plain", "missed", 1, 3}})); });
    EXPECT_EQ(After(0), "+missed -missed ");
}

TEST_F(LiveEventsTest, ShortenedEventsEndOnTimeWhilePlayersAreAway) {
    Load({{"plain", "p", 0, 9}});
    world.clock.Advance(TimeSpan::FromHours(5));
    Do([&] { sim->EventScheduler()->UpdatePlans(Calendar({{"plain", "p", 0, 3}})); });
    EXPECT_EQ(After(0), "-p ");
}

TEST_F(LiveEventsTest, EventsFollowTheCalendar) {
    Load({{"plain", "p", 1, 3}, {"late", "l", 1, 3}, {"gone", "g", 0, 9}});
    EXPECT_EQ(happened, "");
    EXPECT_EQ(After(1), "+p ");
    EXPECT_EQ(events.UnseenActivatedEvents().size(), 1u);
    const auto log = New<Utils::BufferedChannelLogger>();
    const auto logger = std::exchange(QzLogger::DefaultLogger, log);
    Load({{"plain", "p", 2, 4}, {"late", "l", 1, 3}, {"stubborn", "l", 1, 3}}); // only changes the end of `p`
    QzLogger::DefaultLogger = logger;
    EXPECT_THAT(log->GetFullLogText(10000),
                AllOf(HasSubstr("events.plain"), HasSubstr("events.stubborn"), Not(HasSubstr("events.late"))));
    EXPECT_EQ(After(2), "");
    EXPECT_TRUE(events.Events().At("l")->WasSkipped());
    EXPECT_EQ(After(1), "-p ");
    world.Handle(New<SeenScheduledEventsStartCmd>());
    EXPECT_TRUE(events.UnseenActivatedEvents().empty());
    EXPECT_EQ(events.UnseenDeactivatedEvents().size(), 1u);

    Load({{"late", "now", 0, 9}, {"stubborn", "s", 0, 9}, {"plain", "q", 0, 9}});
    EXPECT_EQ(happened, "+s +q ");
    Do([&] { sim->Player()->SetLevel(5); });
    EXPECT_EQ(happened, "+now +levelled ");
    Load({});
    EXPECT_EQ(happened, "-now -q ");
    EXPECT_EQ(events.Events().Count(), 2); // `ignore_schedule` keeps the other events active
    EXPECT_EQ(events.UnseenDeactivatedEvents().size(), 1u);
    After(5);
    Load({});
    EXPECT_EQ(events.Events().Count(), 0); // expired events are removed despite `ignore_schedule`
}

TEST_F(LiveEventsTest, TriggersStartAndEndEvents) {
    Do([&] { sim->Player()->SetLevel(2); });
    EXPECT_EQ(happened, "+levelled ");
    After(0.5);
    Do([&] { sim->Player()->SetLevel(3); });
    EXPECT_EQ(happened, ""); // the running event is extended, not started again
    EXPECT_EQ(After(0.75), "");
    EXPECT_EQ(After(0.25), "-levelled ");
    Do([&] { sim->Player()->SetLevel(4); });
    EXPECT_EQ(happened, "+levelled ");
    Load({{"levelled", "planned", 0, 99}});
    happened.clear();
    world.Handle(New<NewDayStartedCmd>());
    EXPECT_EQ(happened, "-planned -levelled ");
    EXPECT_FALSE(events.GetEvent("levelled"));
    Load({{"levelled", "planned", 0, 99}});
    EXPECT_EQ(happened, "") << "each planned event must run only once";
    happened.clear();
    Do([&] { sim->Player()->Publish(ExcessLootGrantedEvent{.SourceAmount = 2}); });
    EXPECT_EQ(happened, "");
    Do([&] { sim->Player()->Publish(ExcessLootGrantedEvent{.SourceAmount = 3}); });
    EXPECT_EQ(happened, "+harvest ");
}

TEST_F(LiveEventsTest, EventsAddRoomsQuestsAndRewards) {
    const auto fairground = Find<Proto::ProtoZidorRoom>("zidor_rooms.fairground");
    EXPECT_EQ(fairground->RoomEvent.ProtoID(), ProtoIDGen::FromPath("scheduled_events.fair_again"));
    const auto point =
        sim->AdventureManager()->GetAdventurePoints(Find<ProtoAdventurePoint>("adventure_points.campaign_1_1")).at(0);
    const Ref<Resource> tickets = sim->Resources()->At(ProtoIDGen::FromPath("resources.fair_ticket"));
    const auto quests = [&] { return sim->QuestManager()->GetEventQuestSlot()->ActiveQuests().size(); };
    const size_t before = quests();
    Load({{"weekend_fair", "fair", 0, 2}, {"fair_again", "again", 1, 3}});
    EXPECT_TRUE(point->ActiveZidorRooms.Contains(fairground));
    EXPECT_EQ(events.GetActiveEventsIn(fairground).size(), 1u);
    EXPECT_EQ(tickets->Current(), 3);
    EXPECT_EQ(quests(), before + 2);
    EXPECT_TRUE(events.IsEventTypeActive(Find<ProtoScheduledEventsType>("scheduled_events_type.fair")));
    After(1);
    EXPECT_EQ(events.GetActiveEventsIn(fairground).size(), 2u);
    After(1);
    EXPECT_TRUE(point->ActiveZidorRooms.Contains(fairground)); // `fair_again` still uses the room
    EXPECT_EQ(tickets->Current(), 0);
    EXPECT_EQ(quests(), before);
    After(1);
    EXPECT_FALSE(point->ActiveZidorRooms.Contains(fairground));
}

TEST_F(LiveEventsTest, TheNextRunKeepsTheRoom) {
    const auto fairground = Find<Proto::ProtoZidorRoom>("zidor_rooms.fairground");
    const auto& rooms = sim->AdventureManager()
                            ->GetAdventurePoints(Find<ProtoAdventurePoint>("adventure_points.campaign_1_1"))
                            .at(0)
                            ->ActiveZidorRooms;
    Load({{"weekend_fair", "next", 2, 4}, {"weekend_fair", "fair", 0, 2}});
    const Ref<ZidorRoom> room = rooms.At(fairground);
    EXPECT_EQ(After(2), "-fair +next ");
    EXPECT_EQ(sim->Resources()->At(ProtoIDGen::FromPath("resources.fair_ticket"))->Current(), 3);
    EXPECT_EQ(rooms.At(fairground), room) << "the room must keep the player's powerups";
    const auto roll = New<RollPowerupBundleCmd>();
    roll->ZidorRoomProtoRef = fairground;
    roll->AdventurePointRef = sim->AdventureManager()->GetAdventures().at(0)->AllPoints().at(0);
    const Ref<Resource> diamonds = sim->Resources()->At(IDs::Resources::Diamonds);
    for (const auto& [isPremium, numCards] : {std::pair(true, 2), {false, 2}, {false, 1}}) {
        roll->IsPremium = isPremium;
        roll->NumCards = numCards;
        world.Handle(roll);
    }
    EXPECT_EQ(diamonds->Current(), 14);
    const auto cancelRound = [&](int64_t round, std::vector<SerializedCost> drawn) {
        const auto powerups = New<PowerupsBundle>(Array<ProtoRef<ProtoPowerup>>(), false, std::move(drawn));
        sim->Process([&] {
            sim->StartGameSession({.Ticket = round, .RoomProto = fairground, .NumCards = 2, .Powerups = {powerups}},
                                  {});
            sim->EndGameSession(round, true);
        });
    };
    cancelRound(1, {}); // there is nothing to refund
    Load({});
    EXPECT_FALSE(rooms.Contains(fairground));
    EXPECT_EQ(diamonds->Current(), 20) << "unused powerups must be refunded when the room closes";
    cancelRound(2, {{IDs::Resources::Diamonds, 7}});
    EXPECT_EQ(diamonds->Current(), 27);

    Load({{"concert", "first", 2, 3}, {"concert", "second", 3, 4}});
    After(1);
    const Ref<ZidorRoom> ofEncore = rooms.At(fairground);
    EXPECT_EQ(After(1), "-encore +encore -second ")
        << "the encore and the concert end together, but must start only one new encore";
    EXPECT_EQ(rooms.At(fairground), ofEncore);
    EXPECT_EQ(std::ssize(events.Children()), events.Events().Count());
}

TEST_F(LiveEventsTest, RunningEventsGetEffectsFromNewContent) {
    const auto content = New<ProtoDataStore>();
    content->SetLoadedData(Compiled());
    const MetaWorld growing{content};
    const Ref<MetaSimulation> player = growing.NewPlayer(7);
    growing.player->SetSim(player);
    player->UpdateTo(growing.clock.UtcNow());
    player->Process([&] {
        player->EventScheduler()->ActivateEvent(Find<ProtoScheduledEvent>("scheduled_events.levelled"), "levelled");
    });
    const auto tables = [&] {
        return player->EventLootTables
            .For(New<Proto::EventLootTableRequirementContext>(
                player, content->GetByID<Proto::ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.london")),
                content->GetByID<Proto::ProtoZidorBetLevel>(ProtoIDGen::FromPath("zidor_bet_levels.london_200"))))
            .size();
    };
    EXPECT_EQ(tables(), 0);
    content->SetLoadedData(
        WithPatch(Compiled(), R"j({"scheduled_events": {"levelled": {"duration": "1h", "on_activated_effects": [
        {"type": "AddZidorLootTable", "event_loot_table": "event_loot_tables.double_xp"}]}}})j"));
    for (int32_t session = 0; session < 2; ++session) {
        player->Process([&] { player->EventScheduler()->StartSession(); });
        EXPECT_EQ(tables(), 1);
    }
}

TEST_F(LiveEventsTest, RemovedEventsLoseTheirRoomsAndQuests) {
    const auto content = New<ProtoDataStore>();
    content->SetLoadedData(Compiled());
    const MetaWorld updated{content};
    const Ref<MetaSimulation> player = updated.NewPlayer(7);
    const auto quests = [&] { return player->QuestManager()->GetEventQuestSlot()->ActiveQuests().size(); };
    const size_t before = quests();
    player->Process([&] {
        player->EventScheduler()->ActivateEvent(Find<ProtoScheduledEvent>("scheduled_events.weekend_fair"), "fair");
    });
    EXPECT_EQ(quests(), before + 2);
    player->AdventureManager()->GetAdventures().at(0)->AllPoints().at(0)->AddAvailablePowerupsBundle(
        {}, Find<Proto::ProtoZidorRoom>("zidor_rooms.fairground"), 1, true, {{IDs::Resources::Diamonds, 5}});
    content->SetLoadedData(WithPatch(Compiled(), R"j({"scheduled_events": {"weekend_fair": {}}})j"));
    player->Process([&] { PublishGlobal(player->EventDispatcher(), DCC::Shared::DCCUpdateLocalEvent()); });
    EXPECT_EQ(player->Resources()->At(IDs::Resources::Diamonds)->Current(), 25)
        << "the powerups must be refunded when the room closes";
    const Ref<ProtoDataRoot> next = WithPatch(Compiled(), "{}");
    next->RemoveProto(ProtoIDGen::FromPath("scheduled_events.weekend_fair"));
    content->SetLoadedData(next);
    player->Process([&] {
        player->EventScheduler()->StartSession();
        player->QuestManager()->StartSession();
    });
    EXPECT_EQ(quests(), before);
}

TEST_F(LiveEventsTest, TheBoostInfoPageIsShownOnceForAllEvents) {
    Do([&] { sim->Player()->SetLevel(2); });
    Load({{"weekend_fair", "fair", 0, 2}, {"apple_harvest", "harvest", 0, 2}});
    world.Handle(New<SeenBoostInfoPageCmd>());
    for (const char* id : {"fair", "harvest"}) EXPECT_FALSE(events.Events().At(id)->ShouldShowBoostInfoPage()) << id;
}

TEST_F(LiveEventsTest, EventsStartEvenIfAnEffectFails) {
    const size_t before = sim->AdventureManager()->GetAdventures().size();
    Load({{"broken", "b", 0, 2}});
    EXPECT_EQ(happened, "+b ");
    EXPECT_EQ(sim->AdventureManager()->GetAdventures().size(), before + 1); // the failure skips the remaining effects
}

TEST_F(LiveEventsTest, PersistentAdventuresAreAddedOnce) {
    const size_t before = sim->AdventureManager()->GetAdventures().size();
    Load({{"preview", "before", 0, 1}, {"opening", "first", 0, 1}, {"opening", "second", 2, 3}});
    After(2);
    EXPECT_TRUE(events.Events().At("second")->IsActive());
    EXPECT_EQ(sim->AdventureManager()->GetAdventures().size(), before + 1);
    EXPECT_TRUE(sim->AdventureManager()->GetAdventures().back()->IsPersistent());
}

TEST_F(LiveEventsTest, TheClubsWeekEndsAtItsPlannedTime) {
    sim->Guild()->Descriptor = {.GroupId = "12", .Name = "Owls", .ChatChannel = "chat"};
    sim->Guild()->AddMember({.MemberId = sim->Player()->QzID()});
    int32_t requests = 0;
    listener.SubscribeGlobal(sim->EventDispatcher(), [&](const RequestSharedValueOp&) { ++requests; });
    Load({{"club_bingo_week", "first", 0, 2}});
    EXPECT_EQ(sim->ClubZidorScheduledResetTime, world.clock.UtcNow() + TimeSpan::FromHours(2));
    Load({{"club_bingo_week", "second", 0, 3}}); // cancels the first week
    EXPECT_EQ(requests, 0);
    EXPECT_EQ(After(3), "-second ");
    EXPECT_EQ(requests, 1);
    Load({{"club_bingo_week", "missed", 1, 2}});
    EXPECT_EQ(requests, 2) << "the first member who returns may have missed a whole week";
}

TEST_F(LiveEventsTest, BonusEventsSaveAShareOfTheBets) {
    Load({{"bonus", "b", 0, 9}});
    const Ref<ScheduledEvent> event = events.GetActiveBonusRoundEvent();
    ASSERT_TRUE(event);
    const auto bet = [&](const char* collection, int32_t cards) {
        const auto level = New<ProtoZidorBetLevel>();
        level->BetAmount = 100;
        Do([&] {
            sim->Publish(
                StickerCollectionPiggyBetSave{Find<Proto::ProtoStickerCollection>(collection), sim, level, cards});
        });
    };
    const Ref<Resource> buses = sim->Resources()->At(ProtoIDGen::FromPath("resources.sticker_bus"));
    buses->SetStackCount(0);
    bet("sticker_collections.one", 2);
    bet("sticker_collections.one", 4);
    bet("sticker_collections.two", 4); // ignored, because the first collection isn't complete yet
    EXPECT_EQ(event->BonusRoundPiggyLoot().At({0, "sticker_collections.one"}), 600);
    buses->SetStackCount(3);
    bet("sticker_collections.one", 1);
    EXPECT_EQ(event->BonusRoundPiggyLoot().At({0, "sticker_collections.two"}), 100);
    buses->SetStackCount(6); // enough for both collections, which use the same stack
    EXPECT_EQ(BonusRounds::CalculateMilestone(*event).Index, 2);
    buses->SetStackCount(2);
    EXPECT_EQ(BonusRounds::ProgressOf(*event->CurrentStickerCollection(), *sim), FixedPointNumber(2) * 100 / 3);

    const GeneratedLoot bus{.Type = LootType::Resource, .Proto = buses->Proto(), .Amount = FixedPointNumber(1)};
    Do([&] {
        const auto report = BonusRoundGameEvent::Of(*sim, {bus, bus}, {}, FixedPointNumber(40));
        ASSERT_EQ(report.Items.size(), 1u);
        EXPECT_EQ(report.Items[0].ItemAdded, 2);
        EXPECT_EQ(report.Items[0].ItemSum, 2);
        EXPECT_EQ(report.Items[0].ItemTarget, 3);
        EXPECT_NEAR(report.Items[0].Progression, 0.66, 0.01);
    });

    const int32_t chips = sim->Resources()->Chips()->Current();
    const auto complete = [&](const char* collection) {
        const auto claim = New<ClaimStickerCollectionCmd>();
        claim->StickerCollectionRef = Find<Proto::ProtoStickerCollection>(collection);
        claim->BonusRoundPiggyLoot = FixedPointNumber(1'000'000); // the amount that the client claims is ignored
        Do([&] { claim->Apply(*sim); });
    };
    complete("sticker_collections.one");
    EXPECT_EQ(sim->Resources()->Chips()->Current(), chips + 300);
    EXPECT_EQ(event->CurrentStickerCollectionIndex(), 1);
    complete("sticker_collections.two");
    sim->Resources()->At(ProtoIDGen::FromPath("resources.sticker_tower"))->SetStackCount(4);
    bet("sticker_collections.three", 2); // this collection is complete, but not claimed yet
    complete("sticker_collections.three");
    EXPECT_EQ(event->CurrentStickerCollectionIndex(), 0);
    EXPECT_EQ(event->CurrentRecompletionIndex(), 1);
    EXPECT_EQ(BonusRounds::SavedChipsFor(*event->CurrentStickerCollection(), *sim), 100);
}

TEST_F(LiveEventsTest, FullCollectionsArePaidAtTheEndOfTheEvent) {
    const Ref<Resource> buses = sim->Resources()->At(ProtoIDGen::FromPath("resources.sticker_bus"));
    Load({{"bonus", "b", 0, 2}});
    buses->SetStackCount(7);
    EXPECT_EQ(After(2), "-b ");
    EXPECT_EQ(buses->Current(), 1);
    ASSERT_EQ(sim->PendingLootContainers.size(), 2u);
    EXPECT_FALSE(sim->PendingLootContainers[0].empty());
}

TEST_F(LiveEventsTest, PopupsPauseAfterEnoughViews) {
    const auto popup = Find<ProtoPopup>("pop_ups.weekend_fair");
    PopupManager& popups = *sim->PopupManager();
    const DateTime now = world.clock.UtcNow();
    EXPECT_EQ(popups.GetPopupAvailableTime(popup), now);
    for (int32_t view = 0; view < 3; ++view) world.Handle(New<IncrementPopupViewCountCmd>(popup));
    EXPECT_EQ(popups.GetPopupViewedCount(popup), 3);
    world.Handle(New<IncrementPopupViewCountCmd>(popup));
    EXPECT_EQ(popups.GetPopupViewedCount(popup), 0);
    EXPECT_EQ(popups.GetPopupAvailableTime(popup), now + TimeSpan::FromDays(3));
    Load({{"weekend_fair", "fair", 0, 2}}); // the event's start ends the popup's cooldown
    EXPECT_EQ(popups.GetPopupAvailableTime(popup), now);
    EXPECT_EQ(Find<ProtoPopupManager>("pop_up_manager")->GetMaxAmountOfPopupsToShow("app_focused"), 2);
}

TEST_F(LiveEventsTest, TheTownSendsItsLetterOnce) {
    for (int32_t i = 0; i < 2; ++i) world.Handle(New<SeenTownCmd>());
    ASSERT_EQ(sim->Mailbox().Messages().size(), 1u);
    EXPECT_EQ(sim->Mailbox().Messages()[0]->OptionalData()["source_sink_02"], JsonValue("new_user"));
}

TEST_F(LiveEventsTest, SchedulingDataListsTheOperatorsChoices) {
    EXPECT_EQ(JsonValue(Find<ProtoScheduledEvent>("scheduled_events.weekend_fair")->ToSchedulingJson()).ToJson(),
              R"({"name":"scheduled_events.weekend_fair","cat":"ScheduledEvents",)"
              R"("desc":"The fair comes to London: a room of its own, and twice the experience",)"
              R"("values":{"tickets":{"name":"tickets","type":"number","default":3.0,"min":0.0,"max":10.0}}})");
    EXPECT_FALSE(Find<ProtoScheduledEvent>("scheduled_events.plain")->ToSchedulingJson().Contains("values"));
    const auto step = New<AdminNumberValue>();
    for (const double shown : {0.1, 0.7, -5.3, 4'000'000'000.0}) {
        step->DefaultValue = FixedPointNumber(shown);
        EXPECT_EQ(step->ToSchedulingJson()["default"], JsonValue(shown));
    }

    const auto valuesOf = [&](std::string_view chosen) {
        return New<AdminValues>(*Find<ProtoScheduledEvent>("scheduled_events.weekend_fair")->AdminData,
                                JsonValue::Parse(chosen))
            ->Numbers();
    };
    EXPECT_EQ(valuesOf(R"({"tickets": 7, "other": 1})").At("tickets"), 7);
    EXPECT_EQ(valuesOf(R"({"tickets": "many"})").At("tickets"), 3);
    EXPECT_THROW(TimelineSchedule::FromJson(*world.content, JsonValue::Parse(R"([{"times": []}])")),
                 InvalidOperationException);
}

TEST(NewDayEventSchedulerTest, FindsTheStartOfTheNextWeekAndMonth) {
    const struct {
        CalendarTime day, week, twoWeeks, month;
    } cases[] = {
        {{2024, 1, 1, 13}, {2024, 1, 7}, {2024, 1, 7}, {2024, 2, 1}},
        {{2024, 1, 8}, {2024, 1, 14}, {2024, 1, 21}, {2024, 2, 1}},
        {{2024, 1, 14}, {2024, 1, 21}, {2024, 1, 28}, {2024, 2, 1}},
        {{2023, 12, 31}, {2024, 1, 7}, {2024, 1, 14}, {2024, 1, 1}},
    };
    const MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    std::string heard;
    Subscriber listener;
    listener.SubscribeGlobal(sim->EventDispatcher(), [&](const NewDayEvent&) { heard += 'd'; });
    listener.SubscribeGlobal(sim->EventDispatcher(), [&](const NewWeekEvent&) { heard += 'w'; });
    listener.SubscribeGlobal(sim->EventDispatcher(), [&](const NewBiWeekEvent&) { heard += 'b'; });
    listener.SubscribeGlobal(sim->EventDispatcher(), [&](const NewMonthEvent&) { heard += 'm'; });
    for (const auto& [day, week, twoWeeks, month] : cases) {
        sim->SetNewDayEventScheduler(New<NewDayEventScheduler>());
        NewDayEventScheduler& calendar = *sim->NewDayEventScheduler();
        calendar.SetLastDay(DateTime(day));
        EXPECT_EQ(calendar.NextWeekTime(), DateTime(week));
        EXPECT_EQ(calendar.NextBiWeekTime(), DateTime(twoWeeks));
        EXPECT_EQ(calendar.NextMonthTime(), DateTime(month));
    }
    heard.clear();
    for (int32_t day : {1, 1, 2, 3, 9}) // the last case set the next week to 7 January, and the next month to 1 January
        sim->NewDayEventScheduler()->SetLastDay(DateTime({2024, 1, day, 12}));
    EXPECT_EQ(heard, "dmdddw");
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
