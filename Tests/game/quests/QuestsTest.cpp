// Tests the progress and the rewards of quests.
#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/loot/LootEvents.h"
#include "game/loot/Reward.h"
#include "game/quests/AdventureQuest.h"
#include "game/quests/GenericQuestUpdate.h"
#include "game/quests/PatchedContent.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestEventBased.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/QuestKinds.h"
#include "game/quests/QuestManager.h"
#include "game/rewards/DailyRewards.h"
#include "game/stats/StatTracker.h"
#include "game/store/EconEQMetaData.h"
#include "game/time/CalendarEvents.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/round/RoundEvents.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr std::string_view cContent = R"j({
    "resources": {"stamina": {"initial_stack_count": 1000, "soft_limit": 99999, "hard_limit": 99999},
                  "gold": {"soft_limit": 999, "hard_limit": 999}},
    "econ_modifiers": {"happy": {"requirement": {"exp": true}, "resource_multiplier": {
        "resources.stamina": {"daily_bonus": "1.5", "offers": "1.5"}}}},
    "daily_rewards_config": {"feature_requirement": {"exp": true}, "notification_message": "^Come!^",
        "chip_loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 100}]},
        "diamond_loot": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.gold", "min_amount": 2}]}},

    "quest_slot": {
        "dailies": {"name": "D", "description": "D", "show": true, "quest_list": "quest_lists.daily",
                    "number_quests_to_complete": 2, "normal_progression_rewards": ["quests_progress_rewards.half"]},
        "events": {"name": "E", "description": "E", "category": "Event"}},
    "quest_lists": {"daily": ["quests_resource_granted.a", "quests_generic_event.b"], "party": ["quests_daub.p", "quests_daub.q"],
                    "stats": ["quests_fulfillment.games"], "trip": ["quests_fulfillment.trip"],
                    "poor": ["quests_fulfillment.poor"], "lost": ["quests_generic_event.lost"],
                    "none": {"quest_table": {"roll_strategy": "SelectAll", "table_entries": [
                        {"include_if": "Sim.AdventureManager.GetAdventure(@p{adventures.trip}).IsCompleted", "proto": "quests_daub.p"}]}}},
    "quests_progress_rewards": {"half": {"icon": "i", "percent_to_collect": 0.5, "rewards": {
        "roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.gold", "min_amount": 10}]}}},
    "quests_resource_granted": {"a": {
        "friendly_name": "^Get {Instance.Goal}^", "goal": 300, "event_progress": "Event.Amount",
        "event_requirements": {"exp": "Event.Proto == @p{resources.stamina}"},
        "rewards": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 40}]}}},
    "quests_generic_event": {"b": {
        "event_requirements": {"exp": "Event.CommandId == 'show_lp_store'"},
        "rewards": {"roll_strategy": "SelectAll", "table_entries": [
            {"loot_type": "Resource", "resource": "resources.gold", "min_amount": 5}]}},
        "lost": {"category": "CasinoAdvancement", "friendly_name": "^{Instance.QuestAdventurePoint.Name}^",
                 "event_progress": "Instance.QuestAdventurePoint.MaxStars"}},
    "quests_daub": {"p": {"category": "CasinoAdvancement", "objectives": [{"goal": 3}, {"goal": 2}]},
                    "q": {"category": "CasinoAdvancement", "goal": 5}},
    "stats": {"games": {"id": "games", "friendly_name": "G", "friendly_description": "G", "icon": "g",
                        "reset_frequency": "Daily"}},
    "stat_tracking_config": {"stats": {"games": "stats.games"}},
    "quests_fulfillment": {"games": {"category": "CasinoAdvancement", "stats": ["stats.games"], "goal": 2,
                                     "progress": "Sim.Stats.GetStatValue(@p{stats.games})"},
                           "trip": {"category": "CasinoAdvancement",
                               "goal": "Sim.AdventureManager.GetAdventure(@p{adventures.trip}).CompletionQuest.Goal",
                               "progress": "Sim.AdventureManager.GetAdventure(@p{adventures.trip}).CompletionQuest.Progress"},
                           "poor": {"goal": 1, "progress": "Sim.Resources.Chips.Current > 1000 ? 0 : 1", "rewards": {
                               "roll_strategy": "SelectAll", "table_entries": [
                                   {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 40}]}}},
    "scheduled_events": {"party": {"quests": "quest_lists.party"}},

    "quality": {"rare": {"friendly_name": "^Rare^", "friendly_description": "^Rare^"}}, "stickers": {"tower": {"quality": "quality.rare", "resource": "resources.gold"}},
    "sticker_collections": {"towers": {"friendly_name": "Towers", "stickers": [{"sticker_proto": "stickers.tower"}],
                                       "loot": {"roll_strategy": "SelectAll"}}},
    "adventures": {"trip": {"points": ["adventure_points.x", "adventure_points.y"],
                            "complete_requirements": {"exp": false}}},
    "adventure_points": {"x": {"locked_template": "L", "level_templates": ["T"],
                               "rank_data": [{"rank_up_collection": "sticker_collections.towers"}]},
                         "y": {"_import_": "adventure_points.x"}},
    "quests_adventures": {"trip": {"adventure": "adventures.trip", "progress_goal": 2, "get_progress":
        "2 - Adventure.CompletedPointsCount", "complete": "Adventure.AreAllPointsCompleted"}},

    "meta_sim_commands": {
        "claim_daily_reward": {"requirement": {"exp": "Sim.DailyRewards.ReadyToCollect"}},
        "claim_quest_rewards": {"requirement": {"exp": "Sim.QuestManager.CanClaim(Command.QuestRef.Instance)"}},
        "claim_quest_progress_award": {"requirement": {"exp":
            "Command.QuestSlotRef.Instance.CanClaim(Command.ProtoQuestProgressReward)"}}
    }
})j";

struct QuestsTest : testing::Test {
    static const Ref<ProtoDataRoot>& Root() {
        static const Ref<ProtoDataRoot> sRoot = CompileWithAllCommands(cContent);
        return sRoot;
    }

    const MetaWorld world{Root()};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    QuestManager& quests = *sim->QuestManager();
    const Ref<QuestSlot> dailies = quests.GetQuestSlot(eQuestCategory::Daily), events = quests.GetEventQuestSlot();
    std::string progress; // the quest of each progress event, followed by ! if complete
    Subscriber subscriber;

    QuestsTest() {
        world.player->SetSim(sim);
        sim->UpdateTo(sim->CommandTime());
        subscriber.SubscribeGlobal(sim->EventDispatcher(), [this](const QuestUpdateProgressEvent& event) {
            progress += Format("{0}{1} ", event.Quest->Proto()->ProtoName(), event.Complete ? "!" : "");
        });
    }
    template<class T> static Ref<T> Find(const char* path) { return Root()->GetByID<T>(ProtoIDGen::FromPath(path)); }
    void Do(const std::function<void()>& work) { sim->Process(work); }
    Ref<QuestBase> Quest(const QuestSlot& slot, size_t index) { return slot.ActiveQuests().at(index).Quest; }
    static std::string ProgressOf(const QuestSlot& slot) {
        std::string text;
        for (const QuestData& entry : slot.ActiveQuests())
            text +=
                Format("{0} {1}/{2} ", entry.Quest->Proto()->ProtoName(), entry.Quest->Progress(), entry.Quest->Goal());
        return text;
    }
    int32_t Chips() { return sim->Resources()->Chips()->Current(); }
    int32_t Diamonds() { return sim->Resources()->At(IDs::Resources::Diamonds)->Current(); }
};

TEST_F(QuestsTest, EachQuestRewardIsPaidOnceADay) {
    Do([&] { sim->EconEQMetaData()->StartSession(); }); // multiplies daily bonuses by 1.5
    world.Handle(New<ClaimDailyRewardCmd>());
    EXPECT_EQ(Chips(), 1150);
    EXPECT_EQ(Diamonds(), 2);
    EXPECT_EQ(ProgressOf(*dailies), "a 150/300 b 0/1 ");
    EXPECT_EQ(Quest(*dailies, 0)->FriendlyName(), "Get 300");

    Do([&] {
        GrantLoot(*sim, {{.Type = LootType::Resource,
                          .Proto = sim->Resources()->Chips()->Proto(),
                          .Amount = FixedPointNumber(750)}});
        sim->Publish(GenericQuestUpdate{"claim_daily_reward"});
        sim->Publish(GenericQuestUpdate{"show_lp_store"});
    });
    EXPECT_EQ(ProgressOf(*dailies), "a 300/300 b 1/1 ");
    EXPECT_EQ(progress, "a a! b! ");
    EXPECT_EQ(quests.GetTotalClaimableQuestCount(), 2);

    const Ref<QuestBase> a = Quest(*dailies, 0), b = Quest(*dailies, 1);
    for (int32_t times = 0; times < 2; ++times) world.Handle(New<ClaimQuestRewardsCmd>(a));
    EXPECT_EQ(Chips(), 1940);
    EXPECT_EQ(dailies->CompletedQuestCount(), 1);
    const auto half = Find<ProtoQuestProgressReward>("quests_progress_rewards.half");
    for (int32_t times = 0; times < 2; ++times) world.Handle(New<ClaimQuestProgressAwardCmd>(dailies, half));
    EXPECT_EQ(Diamonds(), 12);
    world.Handle(New<ClaimQuestProgressAwardCmd>(events, half)); // refused, because the reward belongs to another slot
    world.Handle(New<ClaimQuestRewardsCmd>(b));
    EXPECT_EQ(Diamonds(), 17);
    EXPECT_TRUE(quests.IsQuestLineCompleted(Find<ProtoQuestList>("quest_lists.daily"), eQuestCategory::Daily));
    EXPECT_EQ(ProgressOf(*dailies), "");

    Do([&] { sim->Publish(NewDayEvent()); });
    EXPECT_EQ(ProgressOf(*dailies), "a 0/300 b 0/1 ");
    EXPECT_EQ(dailies->CompletedQuestCount(), 0);
    EXPECT_FALSE(dailies->IsClaimed(half));
}

TEST_F(QuestsTest, ObjectivesCountUpToTheirGoals) {
    Ref<QuestEventBased> quest;
    Do([&] {
        quest = events->StartQuestLine(Find<ProtoQuestList>("quest_lists.party"))
                    ->ActiveQuests()
                    .at(0)
                    .Quest.Cast<QuestEventBased>();
    });
    const auto credit = [&](int32_t objective, int32_t amount) {
        world.Handle(New<ProgressQuestCmd>(quest, objective, amount));
        return quest->Progress();
    };
    EXPECT_EQ(credit(0, 2), 2);
    EXPECT_EQ(credit(0, INT32_MAX), 3);
    EXPECT_EQ(credit(2, 1), 3);
    EXPECT_EQ(credit(-1, 1), 3);
    EXPECT_EQ(credit(1, 2), 5);
    EXPECT_EQ(credit(1, 1), 5);
    EXPECT_EQ(progress, "p p p! ");
}

TEST_F(QuestsTest, ProgressOfAQuestThatIsGoneIsIgnored) {
    const auto late = New<ProgressQuestCmd>(Quest(*dailies, 0), 0, 5);
    world.Handle(late);
    EXPECT_EQ(ProgressOf(*dailies), "a 0/300 b 0/1 ") << "the client mustn't be able to report progress for quest `a`";
    const auto claim = New<ClaimQuestRewardsCmd>(Quest(*dailies, 0));
    Do([&] { sim->Publish(NewDayEvent()); });
    late->ResolveSimInstances(*sim);
    EXPECT_TRUE(late->Ignore);
    world.Handle(late);
    EXPECT_EQ(ProgressOf(*dailies), "a 0/300 b 0/1 ");
    EXPECT_THROW(claim->ResolveSimInstances(*sim), SimInstanceNotFoundException);
}

TEST_F(QuestsTest, QuestsOnDailyStatsRestartEachDay) {
    const auto play = [&] { Do([&] { sim->Stats()->ReportStat({"games", 1}); }); };
    Do([&] { events->StartQuestLine(Find<ProtoQuestList>("quest_lists.stats")); });
    play();
    play();
    play();
    EXPECT_EQ(ProgressOf(*events), "games 2/2 "); // complete quests make no further progress
    EXPECT_EQ(progress, "games games! ");
    Do([&] { sim->Publish(NewDayEvent()); });
    EXPECT_EQ(ProgressOf(*events), "games 0/2 ");
    play();
    EXPECT_EQ(ProgressOf(*events), "games 1/2 ");
}

// The expressions of a quest may refer to something that only some players have, such as an adventure.
TEST_F(QuestsTest, QuestsThatCantBeEvaluatedDontStopThePlayer) {
    for (const char* list : {"quest_lists.trip", "quest_lists.none", "quest_lists.lost"})
        Do([&] { events->StartQuestLine(Find<ProtoQuestList>(list)); });
    Do([&] { sim->Publish(GenericQuestUpdate{"show_lp_store"}); });
    EXPECT_EQ(ProgressOf(*events), "lost 0/1 ");
    EXPECT_EQ(Quest(*events, 0)->FriendlyName(), "");
}

// The quest is complete while the player has at most 1000 chips. Its own reward makes it incomplete again, and so do
// chips that are credited without an event.
TEST_F(QuestsTest, QuestsAreClaimedOnceEvenIfTheirRewardUndoesThem) {
    Do([&] { events->StartQuestLine(Find<ProtoQuestList>("quest_lists.poor")); });
    const Ref<QuestBase> poor = Quest(*events, 0);
    sim->Resources()->Chips()->Credit(1);
    world.Handle(New<ClaimQuestRewardsCmd>(poor));
    EXPECT_EQ(Chips(), 1001);
    sim->Resources()->Chips()->Spend(1);
    Do([&] { sim->Publish(LootGeneratedEvent()); });
    world.Handle(New<ClaimQuestRewardsCmd>(poor));
    EXPECT_EQ(Chips(), 1040);
    EXPECT_TRUE(events->QuestLines().empty());
}

TEST_F(QuestsTest, NewQuestsAppearForPlayersWhoHadFinishedAllQuests) {
    const auto content = New<ProtoDataStore>();
    content->SetLoadedData(Root());
    const MetaWorld growing{content};
    const Ref<MetaSimulation> player = growing.NewPlayer(7);
    growing.player->SetSim(player);
    player->UpdateTo(player->CommandTime());
    const Ref<QuestSlot> slot = player->QuestManager()->GetQuestSlot(eQuestCategory::Daily);
    player->Process([&] {
        for (const QuestData& entry : slot->ActiveQuests()) {
            entry.Quest.Cast<QuestEventBased>()->CreditProgress(0, 300);
            slot->CompleteQuest(entry.Quest);
        }
    });
    EXPECT_EQ(ProgressOf(*slot), "");
    player->Process([&] { player->QuestManager()->StartSession(); });
    EXPECT_EQ(ProgressOf(*slot), "");

    content->SetLoadedData(WithPatch(Root(), R"j({"quest_lists": {"daily": [
        "quests_resource_granted.a", "quests_generic_event.b", "quests_daub.q"]}})j"));
    player->Process([&] { player->QuestManager()->StartSession(); });
    EXPECT_EQ(ProgressOf(*slot), "q 0/5 ");

    // The player doesn't have the adventure that the new goal refers to.
    content->SetLoadedData(WithPatch(content->LoadedData(), R"j({"quests_daub": {
        "q": {"category": "CasinoAdvancement", "objectives": [{"goal": 5},
            {"goal": "Sim.AdventureManager.GetAdventure(@p{adventures.trip}).CompletionQuest.Goal"}]}}})j"));
    player->Process([&] { player->QuestManager()->StartSession(); });
    EXPECT_EQ(ProgressOf(*slot), "q 0/5 ");

    // A complete quest stays complete when a patch adds objectives.
    Quest(*slot, 0).Cast<QuestEventBased>()->CreditProgress(0, 5);
    content->SetLoadedData(WithPatch(content->LoadedData(), R"j({"quests_daub": {
        "q": {"category": "CasinoAdvancement", "objectives": [{"goal": 5}, {"goal": 6}]}}})j"));
    player->Process([&] { player->QuestManager()->StartSession(); });
    EXPECT_EQ(ProgressOf(*slot), "q 5/5 ");
}

TEST_F(QuestsTest, CompleteEventQuestsStayUntilTheyAreClaimed) {
    const auto begin = [&] {
        auto party = New<ScheduledEvent>(Find<ProtoScheduledEvent>("scheduled_events.party"));
        Do([&] {
            sim->AddToSim(party);
            party->Activate();
        });
        return party;
    };
    const Ref<ScheduledEvent> party = begin();
    EXPECT_EQ(ProgressOf(*events), "p 0/5 q 0/5 ");
    sim->IsProcessingAdminInteraction = true;
    world.Handle(New<DEBUG_IncrementQuestProgressCmd>(Quest(*events, 0), 3));
    world.Handle(New<DEBUG_ResetQuestSlotCmd>(events));
    EXPECT_EQ(ProgressOf(*events), "p 0/5 q 0/5 ");

    const Ref<QuestBase> done = Quest(*events, 1);
    world.Handle(New<ProgressQuestCmd>(done, 0, 5));
    Do([&] { party->Deactivate(); });
    EXPECT_EQ(ProgressOf(*events), "q 5/5 ");
    world.Handle(New<ClaimQuestRewardsCmd>(done));
    EXPECT_TRUE(events->QuestLines().empty());

    const Ref<ScheduledEvent> next = begin();
    const Ref<QuestBase> sooner = Quest(*events, 1);
    world.Handle(New<ProgressQuestCmd>(sooner, 0, 5));
    world.Handle(New<ClaimQuestRewardsCmd>(sooner));
    EXPECT_EQ(ProgressOf(*events), "p 0/5 q 5/5 ");
    Do([&] { next->Deactivate(); });
    EXPECT_TRUE(events->QuestLines().empty());
}

TEST_F(QuestsTest, AdventureQuestCompletesItsAdventure) {
    Ref<Adventures::Adventure> trip;
    Do([&] { trip = sim->AdventureManager()->AddPersistentAdventure(Find<ProtoAdventure>("adventures.trip")); });
    const Ref<AdventureQuest> quest = trip->CompletionQuest();
    EXPECT_EQ(quest->GetAdventurePoint(), Find<ProtoAdventurePoint>("adventure_points.x"));
    Do([&] { trip->AllPoints().at(0)->Complete(true); });
    EXPECT_EQ(quest->Progress(), 1);
    EXPECT_FALSE(trip->IsCompleted());
    Do([&] { trip->AllPoints().at(1)->Complete(true); });
    EXPECT_TRUE(quest->ReadyToCollect() && trip->IsCompleted());
    EXPECT_EQ(progress, "trip trip! ");

    Do([&] { events->StartQuestLine(Find<ProtoQuestList>("quest_lists.trip")); });
    EXPECT_EQ(ProgressOf(*events), "trip 2/2 ");
    Do([&] { sim->AdventureManager()->RemoveAdventure(trip); });
    EXPECT_FALSE(quest->Sim());
    Do([&] { sim->QuestManager()->StartSession(); });
    EXPECT_EQ(ProgressOf(*events), "trip 2/2 ") << "a complete quest must stay until its reward is claimed";
}

std::string ErrorsOf(const std::string& content) {
    testing::internal::CaptureStdout();
    const bool isGood = static_cast<bool>(Compile("{" + content + "}"));
    const std::string errors = testing::internal::GetCapturedStdout();
    return isGood ? "" : errors;
}

TEST(QuestContentTest, ReportsInvalidQuests) {
    const std::pair<const char*, const char*> cases[] = {
        {R"("quests_daub": {"x": {"goal": 5}})", ""}, // quests played in rounds may get their rewards from a list
        {R"("quests_play_slots": {"x": {}})", "Quest 'quests_play_slots.x' must have rewards."},
        {R"("quests_play_slots": {"x": {"category": "CasinoAdvancement"}})", ""},
        {R"("quests_daub": {"x": {"goal": -5}})", "Value for 'goal' must be > 0."},
        {R"("quests_daub": {"x": {"objectives": [{"goal": 0}]}})", "Value for 'goal' must be > 0."},
        {R"("quests_daub": {"x": {"objectives": []}})", "Objectives array cannot be empty."},
        {R"("quests_daub": {"x": {"objectives": [{"goal": 1}], "goal": 2}})",
         "Cannot define both an objectives array and a loose single objective."},
        {R"("quests_fulfillment": {"x": {"category": "CasinoAdvancement"}})", "no progress expression defined"},
        {R"("quest_lists": {"x": {}})", "ProtoQuestList must have EITHER quest_table OR quests"},
        {R"("quest_lists": {"x": []})", "A ProtoCouncilQuestList must have a quest in its quests array"},
        {R"("quests_adventures": {"x": {"adventure": "adventures.x", "progress_goal": 1, "get_progress": 0, "complete": true}},
            "quest_lists": {"x": ["quests_adventures.x"]})",
         "quests_adventures.x begins with its adventure, so it can't be in a list."},
        {R"("quest_slot": {"x": {"name": "n"}})", "ProtoCouncilHallQuestSlot had invalid description"},
        {R"("quest_slot": {"x": {"name": "", "description": "d"}})", "ProtoCouncilHallQuestSlot had invalid name"},
        {R"("quests_progress_rewards": {"x": {"icon": "i"}})",
         "Quests Reward 'quests_progress_rewards.x' must have rewards."},
    };
    for (const auto& [content, error] : cases) EXPECT_THAT(ErrorsOf(content), HasSubstr(error)) << content;
}

struct QuestRoomsTest : testing::Test {
    const Ref<ProtoDataRoot> root = WithPatch(QuestsTest::Root(), R"j({
        "zidor_rooms": {"a": {"card": "zidor_cards.x", "bonus_tier_rewards": "bet_tier_casino_rewards.x", "bot_settings": "bot_settings.x"},
                        "b": {"_import_": "zidor_rooms.a"}},
        "quest_lists": {"rooms": {
            "quest_table": {"roll_strategy": "SelectAll", "table_entries": [
                {"proto": "quests_daub.p"}, {"proto": "quests_daub.q"}, {"proto": "quests_daub.r"},
                {"proto": "quests_daub.never"}, {"proto": "quests_daub.later"}]},
            "rooms_table": {"roll_strategy": "SelectAll", "table_entries": [
                {"proto": "zidor_rooms.a"}, {"proto": "zidor_rooms.b"},
                {"roll_strategy": "SelectAll", "table_entries": [{"proto": "zidor_rooms.a",
                    "include_if": "Sim.AdventureManager.GetAdventure(@p{adventures.trip}).IsCompleted"}]}]},
            "max_same_room_count": 1, "slot_difficulties": [1, 1.5, 2]}},
        "quests_daub": {"p": {"variable_room": true, "goal": "(Instance.Difficulty * 10).ToInt()",
                              "zidor_room_exp": "Instance.ZidorRoom"},
                        "q": {"_import_": "quests_daub.p"}, "r": {"_import_": "quests_daub.p"},
                        "never": {"activation_requirements": {"exp": "Sim.TotalDaysPlayed > 0"}},
                        "later": {"requirements": {"exp": "Sim.TotalDaysPlayed > 0"}},
                        "here": {"zidor_room": "zidor_rooms.a", "adventure_point": "adventure_points.x"}}})j");
    const MetaWorld world{root};
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    const Ref<QuestSlot> slot = sim->QuestManager()->GetEventQuestSlot();

    template<class T> ProtoRef<T> Find(const char* path) const {
        return root->CreateProtoRef<T>(ProtoIDGen::FromPath(path));
    }
};

TEST_F(QuestRoomsTest, QuestsThatStartTogetherGetDifferentRooms) {
    const auto show = [&] {
        std::string text;
        for (const QuestData& entry : slot->ActiveQuests()) {
            const Ref<ProtoZidorRoom> room = entry.Quest->ZidorRoom();
            text += Format("{0}:{1}{2} ", entry.Quest->Proto()->ProtoName(), room ? room->ProtoName() : "",
                           entry.Quest->Goal());
        }
        return text;
    };
    sim->Process([&] { slot->StartQuestLine(Find<ProtoQuestList>("quest_lists.rooms").Proto()); });
    EXPECT_EQ(show(), "p:a10 q:b15 r:b40 "); // no room is left for `r`, so it shares room `b` with a doubled goal
    sim->TotalDaysPlayed = 1;
    sim->Process([&] { sim->QuestManager()->UpdateQuestSlots(); });
    EXPECT_EQ(show(), "p:a10 q:b15 r:b40 later:1 ");
}

// If a quest specifies both a room and a casino, rounds in either of them count.
TEST_F(QuestRoomsTest, QuestsCountOnlyRoundsInTheirRoomOrCasino) {
    sim->Process([&] { slot->StartQuestLine(Find<ProtoQuestList>("quest_lists.rooms").Proto()); });
    const auto counts = [&](const char* quest, const char* room, const char* point) {
        const auto context = New<EventContext<Vintrel::Sim::ZidorSim::DaubedSpaceEvent, QuestEventContext>>();
        context->Event.ZidorRoom = Find<ProtoZidorRoom>(room);
        context->Event.AdventurePoint = Find<ProtoAdventurePoint>(point);
        for (const QuestData& entry : slot->ActiveQuests())
            if (entry.Quest->Proto()->ProtoPath() == quest) context->Instance = entry.Quest.Cast<QuestEventBased>();
        return Find<ProtoQuestEventBased>(quest)->PreliminaryEventCheck(context);
    };
    EXPECT_TRUE(counts("quests_daub.later", "zidor_rooms.b", "adventure_points.y"));
    EXPECT_TRUE(counts("quests_daub.p", "zidor_rooms.a", "adventure_points.y"));
    EXPECT_FALSE(counts("quests_daub.p", "zidor_rooms.b", "adventure_points.y"));
    EXPECT_TRUE(counts("quests_daub.here", "zidor_rooms.a", "adventure_points.y"));
    EXPECT_TRUE(counts("quests_daub.here", "zidor_rooms.b", "adventure_points.x"));
    EXPECT_FALSE(counts("quests_daub.here", "zidor_rooms.b", "adventure_points.y"));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
