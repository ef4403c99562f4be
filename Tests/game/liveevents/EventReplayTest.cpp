// Simulates several days of live events on a client. After each batch of commands, a server loads the player's previous
// state and replays the batch. Both states must then be identical, byte for byte.
#include "core/random/LCGRandom.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/leagues/LeagueCommands.h"
#include "game/liveevents/EventCommands.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/liveevents/Popups.h"
#include "game/mail/MailCommands.h"
#include "game/mail/Mailbox.h"
#include "game/player/Player.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestManager.h"
#include "game/shared/SessionData.h"
#include "game/zidor/GameContent.h"
#include "serialization/SerializationUtil.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace Brackwen::Sim::MetaTest {
namespace {

struct EventReplayTest : testing::Test {
    MetaWorld client{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = client.NewPlayer(7);
    LCGRandom script{11};
    std::string state;

    EventReplayTest() {
        client.player->SetSim(sim);
        sim->UpdateTo(client.clock.UtcNow());
        sim->Guild()->Descriptor = {.GroupId = "12", .Name = "Owls", .ChatChannel = "chat"};
        sim->Guild()->AddMember({.MemberId = 7});
        sim->Guild()->LeagueEvents["cup"] = {.GroupSize = 10};
        StartSession();
        SessionData::ReplaceDocument(*client.store, MetaSharedKeys::GroupScoreboardEntry.PersistenceID(),
                                     JsonObject{{"id", "12"}, {"bucket", "b"}, {"rank", 1}, {"score", 5}});
        client.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
        state = client.store->RetrievePersistencyData();
    }
    // Starts a session. Its calendar contains a fair of one day, a cup that lasts slightly longer, and then another
    // fair. If `isFairOver` is true, the first fair is missing.
    void StartSession(bool isFairOver = false) {
        const auto run = [](const char* event, const char* id, double from, double to) {
            const auto at = [](double hour) {
                return (DateTime({2021, 3, 4}, DateTimeKind::Utc) + TimeSpan::FromHours(hour)).ToUnixMilliseconds();
            };
            return JsonObject{{"event", event},
                              {"times", JsonArray{JsonObject{{"id", id}, {"start", at(from)}, {"end", at(to)}}}}};
        };
        StartSessionOptions options{.QzID = 7};
        JsonArray schedule{run("scheduled_events.weekend_cup", "cup", 6, 36),
                           run("scheduled_events.weekend_fair", "next", 40, 50)};
        if (!isFairOver) schedule.Add(run("scheduled_events.weekend_fair", "fair", 5, 29));
        options.Data.Set("schedule", schedule);
        sim->StartSession(options);
        sim->Mailbox().StartSession(*sim, client.clock.UtcNow(), options.QzID);
    }
    Ref<ISimCommand> NextCommand() {
        if (sim->NewDayEventScheduler()->IsNextDay()) return New<NewDayStartedCmd>();
        const auto letters = sim->Mailbox().Messages();
        const auto cups = sim->Leagues()->Events();
        switch (script.Range(0, 7)) {
        case 0: return New<SeenScheduledEventsStartCmd>();
        case 1: return New<SeenScheduledEventsEndCmd>();
        case 2: return New<SeenBoostInfoPageCmd>();
        case 3: return New<IncrementPopupViewCountCmd>(GameContent<ProtoPopup>("pop_ups.weekend_fair"));
        case 4:
            if (!letters.empty()) return New<ClaimMailCmd>(letters[0]->ID());
            return New<SeenTownCmd>();
        case 5:
            if (letters.size() > 1) return New<DeleteMailCmd>(letters[0]->ID());
            return New<SeenTownCmd>();
        case 6:
            if (!cups.IsEmpty()) return New<EndLeagueEventCmd>(cups.At("cup"));
            return New<SeenTownCmd>();
        default: {
            const auto quests = sim->QuestManager()->GetEventQuestSlot()->ActiveQuests();
            if (!quests.empty()) return New<ProgressQuestCmd>(quests[0].Quest, 0, 7);
            return New<SeenTownCmd>();
        }
        }
    }
    // Reads the data that the lobby shows. Reading it mustn't change the state.
    void ReadShownData() const {
        sim->EventScheduler()->GetActiveBoostedEvent();
        sim->PopupManager()->GetPopupViewedCount(GameContent<ProtoPopup>("pop_ups.weekend_fair"));
        for (const Ref<Mail::Message>& letter : sim->Mailbox().Messages()) letter->Content()->Text("title");
        for (const auto& [id, event] : sim->EventScheduler()->Events()) event->ShouldShowBoostInfoPage();
    }
    void Play(int32_t commands) {
        SimCommandBatch batch;
        for (; commands > 0; --commands) {
            client.clock.Advance(TimeSpan::FromMinutes(script.Range(0, 60)));
            const SimTime now = client.clock.UtcNow();
            sim->UpdateTo(now);
            const Ref<ISimCommand> command = NextCommand();
            const int32_t before = sim->GetStateHash();
            client.Handle(command);
            batch.Commands.push_back(New<TimeStampedSimCommand>(now, command, before, sim->GetStateHash()));
            ReadShownData();
        }
        ASSERT_EQ(Replay(state, Serialization::SerializationUtil::SerializeToBase64(batch), client.content), "");
        ASSERT_EQ(state, client.store->RetrievePersistencyData());
    }
};

TEST_F(EventReplayTest, ReachesTheSameStateOnAServerThatLoadsItForEachBatch) {
    const EventScheduler& events = *sim->EventScheduler();
    std::string seen;
    for (int32_t batches = 0; batches < 45; ++batches) {
        ASSERT_NO_FATAL_FAILURE(Play(script.Range(1, 5)));
        std::string now;
        for (const auto& [id, event] : events.Events())
            if (event->IsActive()) now += id + ' ';
        if (!seen.ends_with('|' + now)) seen += '|' + now;
        if (now != "cup ") continue;
        StartSession(true); // the calendar drops the fair, even if the player hasn't seen its end yet
        state = client.store->RetrievePersistencyData();
    }
    EXPECT_EQ(seen, "||cup fair |cup ||next |");
    EXPECT_EQ(sim->NewDayEventScheduler()->LastDay().Date(), sim->Now().ToDateTime().Date());
    EXPECT_EQ(sim->Guild()->Descriptor.LeagueIndex, 1);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
