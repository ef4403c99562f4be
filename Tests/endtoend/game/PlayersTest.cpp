// Tests that the server reaches the same state as each client, byte for byte. Two players play for several days on the
// same server, which runs in another process. The clients execute their commands immediately, in memory. The server
// loads a player's state again for each batch of commands, and serves the other player between two batches.
#include "content/compiler/ProtoIDGen.h"
#include "core/random/LCGRandom.h"
#include "endtoend/ServerProcess.h"
#include "game/EventDomains.h"
#include "game/adventures/AdventureCommands.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/EventCommands.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/loot/LootCommands.h"
#include "game/offers/OfferCommands.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestFulfillment.h"
#include "game/quests/QuestManager.h"
#include "game/rewards/DailyRewards.h"
#include "game/rewards/TimeBonus.h"
#include "game/store/ShopCommands.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "runtime/io/Base64.h"
#include "runtime/time/ManualClock.h"
#include "server/GameClient.h"
#include "server/GameContent.h"
#include "simulation/persistency/StateDifference.h"

#include <gtest/gtest.h>

namespace Brackwen::Server {
namespace {

using EndToEnd::ServerProcess;

// A quest that is complete during two sessions, and incomplete again during the next two.
constexpr std::string_view cMoody = R"j({
    "quest_slot": {"casino_advancement": {"name": "R", "description": "R", "category": "CasinoAdvancement",
                                          "quest_list": "quest_lists.moody"}},
    "quest_lists": {"moody": ["quests_fulfillment.moody"]},
    "quests_fulfillment": {"moody": {"category": "CasinoAdvancement", "goal": 1,
                                     "progress": "Sim.TotalSessionsPlayed % 4 >= 2 ? 1 : 0"}}})j";

// The content of cMoody, new goals for the quest "busy_fingers", and a live event that starts a new adventure.
constexpr std::string_view cParty = R"j({
    "quest_slot": {"casino_advancement": {"name": "R", "description": "R", "category": "CasinoAdvancement",
                                          "quest_list": "quest_lists.moody"}},
    "quest_lists": {"moody": ["quests_fulfillment.moody"]},
    "quests_fulfillment": {"moody": {"category": "CasinoAdvancement", "goal": 1,
                                     "progress": "Sim.TotalSessionsPlayed % 4 >= 2 ? 1 : 0"}},
    "quests_daub": {"busy_fingers": {"friendly_name": "^Busier^", "objectives": [{"goal": 5}, {"goal": 6}]}},
    "adventures": {"harbour": {"friendly_name": "^The harbour^", "description": "^Boats^", "icon": "boat",
                               "points": ["adventure_points.campaign_1_1"]}},
    "scheduled_events": {"party": {"quests": "quest_lists.weekend_fair", "on_activated_effects": [
        {"type": "StartAdventure", "adventure_proto": "adventures.harbour",
         "duration_exp": "9h"}]}}})j";

const Dictionary<std::string, std::string_view> cPatches{{"moody", cMoody}, {"party", cParty}};

// The server process, with both patches. It returns the players' states instead of storing them.
class Service {
public:
    explicit Service(const IClock& clock) : _clock(clock) {
        const JsonObject config{{"versions", JsonObject{{"serialization", TypeVersions()}}},
                                {"game_sim", JsonObject{{"logging_level", "Error"}}},
                                {"enable_debug_session", true},
                                {"collect_state", "data"}};
        Call("Init",
             {JsonValue(config).ToJson(), JsonValue(JsonObject{{"app", EncodeBase64(CompiledContent())},
                                                               {"app_staticHash", std::string(GameClient::cContent)}})
                                              .ToJson()});
        for (const auto& [hash, json] : cPatches) {
            const JsonObject file{{"hash", "live" + hash}, {"name", "live"}, {"content", std::string(json)}};
            Call("AddData", {std::string(GameClient::cContent), hash, JsonValue(JsonArray{file}).ToJson(), "{}"});
        }
    }
    JsonObject Call(const char* entry, JsonArray texts) {
        return _process.Call({{"now", _clock.UtcNow().Ticks()}, {"entry", entry}, {"texts", std::move(texts)}});
    }

private:
    const IClock& _clock;
    ServerProcess _process{ServerProcess::Build::Same, "qz_game_server"};
};

// Reads every property of the simulation, as screens may do at any time. This must not change the state.
void ReadEverything(const MetaSimulation& sim) {
    for (const auto& instance : sim.SimInstances()) {
        if (!instance) continue;
        Object& object = *instance.AsObject();
        for (const Type* type = &object.GetType(); type; type = type->Base())
            for (const Property& property : type->Properties())
                if (property.getter.parameters.empty()) property.Read(object);
    }
}

class Player {
public:
    Player(std::string id, ManualClock& clock, Service& service)
        : _id(std::move(id)), _clock(clock), _service(service), _random(std::stoll(_id)) {
        const DispatcherScope scope(*this);
        _state = service.Call("CreateNewPlayerSaveData", {"FF", _id, "{}"})["data"].As<std::string>();
        _client.emplace(_state, clock);
        for (const auto& [hash, json] : cPatches) _client->AddPatch(hash, {{"live", JsonValue::Parse(json)}});
    }

    void StartSession(const std::string& patch, const JsonArray& schedule) {
        const DispatcherScope scope(*this);
        const JsonObject session{{"dynamic_hash", patch}, {"schedule", schedule}};
        _state =
            _service.Call("StartSession", {_id, _state, JsonValue(session).ToJson(), ""})["data"].As<std::string>();
        _client->Load(_state);
    }
    void UsePatch(const std::string& hash) {
        const DispatcherScope scope(*this);
        _client->UsePatch(hash, [&](const std::string& batch) { return Send(batch); });
    }
    void PlayBatch() {
        const DispatcherScope scope(*this);
        for (int32_t commands = _random.Range(1, 7); commands > 0; --commands) {
            _clock.Advance(TimeSpan::FromMinutes(_random.Range(0, 60)));
            const Ref<ISimCommand> command = NextCommand();
            const bool isDone = TryDo(command);
            claims += isDone && command.As<ClaimQuestRewardsCmd>();
            ReadAndRecordState();
        }
        SendAndCompare();
    }
    // Tries to claim the rewards of a daily quest after its day has ended.
    void ClaimAfterMidnight() {
        const DispatcherScope scope(*this);
        StartDay();
        const QuestManager& quests = *_client->Sim().QuestManager();
        const auto quest = quests.GetQuestSlot(Sim::Proto::eQuestCategory::Daily)->ActiveQuests().at(0).Quest;
        for (const int32_t objective : {0, 1}) _client->TryDo(New<ProgressQuestCmd>(quest, objective, 1'000'000));
        EXPECT_TRUE(quests.CanClaim(quest));
        const auto claim = New<ClaimQuestRewardsCmd>(quest);
        StartDay();
        EXPECT_FALSE(_client->TryDo(claim));
        SendAndCompare();
    }

    int32_t claims = 0;
    int32_t relapses = 0; // how often the quest of cMoody became incomplete again
    std::string seen;     // history of the active events, and of the adventure "harbour"

private:
    // Makes the player's own event dispatcher the current one, as if this were the only game in the process.
    class DispatcherScope {
    public:
        explicit DispatcherScope(Player& player) : _player(player) { Swap(); }
        ~DispatcherScope() { Swap(); }

    private:
        void Swap() { _player._events = SimEventDomains::Meta()->ReplaceCurrentDispatcher(_player._events); }
        Player& _player;
    };

    void StartDay() {
        _clock.Advance(TimeSpan::FromDays(1));
        _client->Do(New<NewDayStartedCmd>());
    }
    // Returns false if the command isn't possible. Commands that the server must execute first are sent alone.
    bool TryDo(const Ref<ISimCommand>& command) {
        if (!_client->IsServerFirst(*command)) return _client->TryDo(command);
        if (!_client->CanDo(*command)) return false;
        SendAndCompare();
        _client->DoAfterServer(command, [&](const std::string& batch) { return Send(batch); });
        return true;
    }
    void SendAndCompare() {
        _client->Do(New<SyncQuestAvailabilityCmd>()); // also advances the server to the current time
        const JsonValue states = Send(_client->TakeBatch())["state_data"];
        const JsonValue& last = *std::prev(states.As<JsonArray>().end());
        ASSERT_EQ(FindDifference(_client->State(), last.As<std::string>()), "") << _id;
    }

    template<class T> const T& PickRandom(const std::vector<T>& list) {
        return list.at(static_cast<size_t>(_random.Range(0, static_cast<int32_t>(list.size()) - 1)));
    }
    template<class T> Ref<T> Find(const char* path) const { // returns null if the player's content doesn't contain it
        return _client->Sim().ProtoResolver()->GetOrDefaultByID<T>(ProtoIDGen::FromPath(path));
    }
    Ref<ISimCommand> NextCommand() {
        const MetaSimulation& sim = _client->Sim();
        if (sim.NewDayEventScheduler()->IsNextDay()) return New<NewDayStartedCmd>();
        const auto fruits = Find<ProtoMinigame>("minigames.chips");
        const std::vector<QuestData> quests = sim.QuestManager()->ActiveQuests();
        const auto adventure = PickRandom(sim.AdventureManager()->GetAdventures());
        switch (_random.Range(0, 24)) {
        case 0: return New<ClaimDailyRewardCmd>();
        case 1: return New<ClaimTimeBonusCmd>();
        case 2:
        case 3:
            if (!sim.SlotsManager()->IsSlotMachineRunning(fruits)) return New<StartSlotMachineCmd>(fruits);
            return New<PlaySlotsMinigameCmd>(fruits);
        case 4: return New<SeenAdventureUnlockCmd>(adventure);
        case 5: return New<SeenAdventurePointUnlockCmd>(PickRandom(adventure->AllPoints()));
        case 6: return New<SeenScheduledEventsStartCmd>();
        case 7: return New<SeenScheduledEventsEndCmd>();
        case 8: return New<PurchaseShopItemCmd>("shop_items.daily_gift");
        case 9:
        case 10: return New<IncreaseChipsCmd>(1000);
        default: {
            const auto ready = std::ranges::find_if(quests, [&](const QuestData& entry) {
                return sim.QuestManager()->CanClaim(entry.Quest) && !entry.Quest.As<QuestFulfillment>();
            });
            if (ready != quests.end()) return New<ClaimQuestRewardsCmd>(ready->Quest);
            return New<ProgressQuestCmd>(PickRandom(quests).Quest, _random.Range(0, 1), _random.Range(1, 400));
        }
        }
    }
    void ReadAndRecordState() {
        const MetaSimulation& sim = _client->Sim();
        ReadEverything(sim);
        if (const auto moody = sim.QuestManager()->GetQuestData(Find<ProtoQuest>("quests_fulfillment.moody"))) {
            relapses += _wasDone && !moody->IsReadyToCollect();
            _wasDone = moody->IsReadyToCollect();
        }
        std::string now;
        for (const auto& [id, event] : sim.EventScheduler()->Events())
            if (event->IsActive()) now += id + ' ';
        const auto harbour = sim.AdventureManager()->GetAdventure(Find<ProtoAdventure>("adventures.harbour"));
        if (harbour && harbour->State() == AdventureState::ActiveUnlocked) now += "harbour ";
        if (!seen.ends_with('|' + now)) seen += '|' + now;
    }
    JsonValue Send(const std::string& batch) {
        const JsonObject answer = _service.Call("RunSimCommands", {_state, batch, ""});
        _state = answer["data"].As<std::string>();
        return answer["response"];
    }

    const std::string _id;
    ManualClock& _clock;
    Service& _service;
    LCGRandom _random;
    Ref<Core::DirectEventDispatcher> _events = New<Core::DirectEventDispatcher>();
    std::optional<GameClient> _client;
    std::string _state; // the latest state that the server has returned
    bool _wasDone = false;
};

TEST(PlayersTest, ServerReachesTheSameStateAsEachClient) {
    TypeVersions();
    ManualClock clock(DateTime({2021, 3, 4, 18}, DateTimeKind::Utc));
    Service service(clock);
    const auto scheduleEntry = [&](const char* event, const char* id, int32_t from, int32_t to) {
        const auto at = [&](int32_t hours) {
            return (clock.UtcNow() + TimeSpan::FromHours(hours)).ToUnixMilliseconds();
        };
        return JsonObject{{"event", event},
                          {"times", JsonArray{JsonObject{{"id", id}, {"start", at(from)}, {"end", at(to)}}}}};
    };
    const JsonArray fair{scheduleEntry("scheduled_events.weekend_fair", "fair", 3, 30)};
    Player ann("42", clock, service), bob("43", clock, service);
    const auto play = [&](int32_t batches) {
        for (; batches > 0 && !::testing::Test::HasFailure(); --batches) {
            ann.PlayBatch();
            bob.PlayBatch();
        }
    };
    for (int32_t sessions = 0; sessions < 3; ++sessions) {
        ann.StartSession("moody", fair);
        bob.StartSession("moody", fair);
        play(7);
    }
    ann.UsePatch("party"); // Bob keeps the old content
    play(5);
    const JsonArray party{scheduleEntry("scheduled_events.party", "party", 1, 20)};
    for (int32_t sessions = 0; sessions < 3; ++sessions) {
        ann.StartSession("party", party);
        bob.StartSession("moody", {});
        play(5);
    }

    EXPECT_EQ(ann.seen, "||fair ||party harbour |party |");
    EXPECT_EQ(bob.seen, "||fair |");
    for (Player* player : {&ann, &bob}) {
        player->ClaimAfterMidnight();
        EXPECT_GT(player->claims, 0);
        EXPECT_GT(player->relapses, 0);
    }
}

} // namespace
} // namespace Brackwen::Server
