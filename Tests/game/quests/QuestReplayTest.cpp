// Plays several days of quests, stickers and the tutorial on a client, and replays the commands on a server. Both must
// reach the same state.
#include "content/compiler/ProtoDataStore.h"
#include "core/random/LCGRandom.h"
#include "game/DCCSyncCmd.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/powerups/PowerupBundles.h"
#include "game/quests/PatchedContent.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestFulfillment.h"
#include "game/quests/QuestManager.h"
#include "game/quests/StickerBook.h"
#include "game/quests/StickerCommands.h"
#include "game/rewards/DailyRewards.h"
#include "game/time/CalendarEvents.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "serialization/SerializationUtil.h"
#include "simulation/commands/TimeStampedSimCommand.h"
#include "simulation/persistency/StateDifference.h"

namespace Brackwen::Sim::MetaTest {

class NextDayCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<NextDayCmd>& type);
    void Apply(MetaSimulation& sim) const override {
        sim.Publish(NewDayEvent());
        sim.Publish(CheckStickerBookCompleteEvent());
    }
};
QZ_COMMAND(NextDayCmd, "meta_sim_commands.next_day")

namespace {

// A quest whose progress repeatedly falls below its goal.
constexpr std::string_view cExtraContent = R"j({
    "meta_sim_commands": {"next_day": {}},
    "quest_slot": {"casino_advancement": {"name": "R", "description": "R", "category": "CasinoAdvancement",
                                          "quest_list": "quest_lists.moody"}},
    "quest_lists": {"moody": ["quests_fulfillment.moody"]},
    "quests_fulfillment": {"moody": {"category": "CasinoAdvancement", "goal": 500,
                                     "progress": "Sim.Resources.Chips.Current % 1000"}}})j";

// Lowers the goal of `moody`, changes the objectives of `busy_fingers`, and adds a quest to the `moody` list.
constexpr std::string_view cPatch = R"j({
    "quests_fulfillment": {"moody": {"category": "CasinoAdvancement", "goal": 400,
                                     "progress": "Sim.Resources.Chips.Current % 1000"}},
    "quests_daub": {"busy_fingers": {"friendly_name": "^Busier^", "objectives": [{"goal": 5}, {"goal": 6}]}},
    "quest_lists": {"moody": ["quests_fulfillment.moody", "quests_play_slots.lucky"]}})j";

Ref<ProtoDataRoot> WithoutTourist(const Ref<ProtoDataRoot>& content) {
    content->RemoveProto(ProtoIDGen::FromPath("quests_daub.tourist"));
    return content;
}

struct QuestReplayTest : testing::Test {
    const Ref<ProtoDataRoot> before = [] {
        SimCommandHandlers::Register({&TypeOf<NextDayCmd>()});
        return WithPatch(CompiledGameContent().root, cExtraContent);
    }();
    const Ref<ProtoDataRoot> after = WithoutTourist(WithPatch(before, cPatch));
    const Ref<ProtoDataStore> content = [this] {
        auto store = New<ProtoDataStore>();
        store->SetLoadedData(before);
        return store;
    }();
    MetaWorld client{content};
    const Ref<MetaSimulation> sim = client.NewPlayer(7);
    LCGRandom random{11};
    std::string state; // the player's state on the server
    SimCommandBatch batch;
    Ref<ClaimQuestRewardsCmd> delayedClaim; // a claim that is sent after the next command
    int32_t claims = 0, lateClaims = 0, relapses = 0;
    bool wasDone = false;

    template<class T> Ref<T> Find(const char* path) const { return content->GetByID<T>(ProtoIDGen::FromPath(path)); }
    template<class T> const T& PickAny(const std::vector<T>& list) {
        return list[static_cast<size_t>(random.Range(0, static_cast<int32_t>(list.size()) - 1))];
    }

    Ref<ISimCommand> NextCommand() {
        const std::vector<QuestData> quests = sim->QuestManager()->ActiveQuests();
        const auto machine = Find<ProtoMinigame>("minigames.chips");
        switch (random.Range(0, 13)) {
        case 0: return New<NextDayCmd>();
        case 1: return New<ClaimDailyRewardCmd>();
        case 2: return New<StartSlotMachineCmd>(machine);
        case 3: {
            const Ref<QuestSlot> slot = sim->QuestManager()->GetQuestSlot(eQuestCategory::Daily);
            return New<ClaimQuestProgressAwardCmd>(slot, PickAny(slot->Proto()->NormalRewards));
        }
        case 4:
            return New<ClaimStickerCollectionCmd>(Find<Proto::ProtoStickerCollection>("sticker_collections.london_1"));
        case 5: {
            const auto step = New<StartFTUEStepCmd>();
            step->SetProtoStep(PickAny(Find<ProtoFTUESequence>("ftue_sequence.first_round")->Steps));
            return step;
        }
        case 6: {
            const auto step = New<EndFTUEStepCmd>();
            step->SetProtoStep(PickAny(Find<ProtoFTUESequence>("ftue_sequence.first_round")->Steps));
            return step;
        }
        case 7:
        case 8: return New<PlaySlotsMinigameCmd>(machine);
        case 9:
        case 10: {
            const auto ready = std::ranges::find_if(quests, [](const QuestData& entry) {
                return entry.IsReadyToCollect() && !entry.Quest.As<QuestFulfillment>();
            });
            return New<ClaimQuestRewardsCmd>(ready == quests.end() ? PickAny(quests).Quest : ready->Quest);
        }
        default: return New<ProgressQuestCmd>(PickAny(quests).Quest, random.Range(0, 1), random.Range(1, 40));
        }
    }
    // Reads the data that screens show. Reading mustn't change the player's state.
    void ReadDisplayedData() {
        if (const auto moody = sim->QuestManager()->GetQuestData(Find<ProtoQuest>("quests_fulfillment.moody"))) {
            relapses += wasDone && !moody->IsReadyToCollect();
            wasDone = moody->IsReadyToCollect();
        }
        for (const QuestData& entry : sim->QuestManager()->ActiveQuests()) {
            entry.Quest->FriendlyDescription();
            entry.Quest->ReadyToCollect();
        }
        sim->QuestManager()->GetTotalClaimableQuestCount();
        sim->StickerBook()->CollectionsReadyToClaim();
        sim->HasReachSequenceInFTUESession(Find<ProtoFTUESequence>("ftue_sequence.first_round"), "first_daub");
        sim->ActiveFTUESteps();
    }
    void Send(const Ref<ISimCommand>& command) {
        try {
            command->ResolveSimInstances(*sim);
        } catch (const SimInstanceNotFoundException&) {
            ++lateClaims; // the command refers to a quest of the previous day
            return;
        }
        const int32_t hash = sim->GetStateHash();
        client.Handle(command);
        batch.Commands.push_back(New<TimeStampedSimCommand>(sim->Now(), command, hash, sim->GetStateHash()));
        ReadDisplayedData();
    }
    void Play(int32_t commands) {
        while (commands-- > 0) {
            client.clock.Advance(TimeSpan::FromMinutes(random.Range(0, 300)));
            const Ref<ISimCommand> command = NextCommand();
            sim->UpdateTo(client.clock.UtcNow());
            if (const auto claim = command.As<ClaimQuestRewardsCmd>(); claim && !delayedClaim) {
                claims += claim->Quest()->ReadyToCollect();
                delayedClaim = claim;
                continue;
            }
            Send(command);
            if (delayedClaim) Send(std::exchange(delayedClaim, nullptr));
        }
    }
    void Sync(const Ref<ProtoDataRoot>& serverContent) {
        Send(New<SyncQuestAvailabilityCmd>()); // also advances the server's time to the client's
        const std::string sent = Serialization::SerializationUtil::SerializeToBase64(std::exchange(batch, {}));
        ASSERT_EQ(Replay(state, sent, serverContent), "");
        ASSERT_EQ(FindDifference(state, client.store->RetrievePersistencyData()), "");
    }
    // Starts the player's next session on the server and on the client.
    void StartSession(const Ref<ProtoDataRoot>& serverContent) {
        const MetaWorld server(serverContent);
        server.store->SetPersistencyData(state, true);
        const auto loaded = server.store->Load<MetaSimulation>(MetaSimulation::PID());
        loaded->UpdateTo(sim->Now());
        loaded->StartSession({});
        state = server.store->RetrievePersistencyData();
        sim->StartSession({});
        ReadDisplayedData();
        ASSERT_EQ(FindDifference(state, client.store->RetrievePersistencyData()), "");
    }
};

TEST_F(QuestReplayTest, ClientAndServerReachTheSameState) {
    client.player->SetSim(sim);
    sim->UpdateTo(client.clock.UtcNow());
    client.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    state = client.store->RetrievePersistencyData();
    for (const Ref<ProtoDataRoot>& version : {before, after}) {
        if (version == after) {
            content->SetLoadedData(after);
            Send(New<DCC::Shared::DCCSyncCmd>());
        }
        for (int32_t batches = 1; batches <= 60; ++batches) {
            Play(random.Range(1, 8));
            ASSERT_NO_FATAL_FAILURE(Sync(version));
            if (batches % 8 == 0) ASSERT_NO_FATAL_FAILURE(StartSession(version));
        }
    }
    EXPECT_GT(claims, 3);
    EXPECT_GT(lateClaims, 0);
    EXPECT_GT(relapses, 0);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
