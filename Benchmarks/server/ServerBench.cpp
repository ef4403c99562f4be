// Measures how long the server takes to handle a batch of ten commands for a player with 100 KB of state. For
// comparison, ReadAndWriteState only reads and writes that state.
//
// The counter `state` is the size of the serialized state, `calls` is the number of calls per second, and
// `items_per_second` is the number of commands per second.
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/LootCommands.h"
#include "runtime/time/SystemClock.h"
#include "server/GameClient.h"
#include "server/GameContent.h"
#include "server/ServerHost.h"

#include <benchmark/benchmark.h>

namespace Brackwen::Server {
namespace {

constexpr int32_t cCommands = 10;
constexpr size_t cStateSize = 100 * 1024;

std::string DataOf(const std::string& answer) {
    const JsonValue json = JsonValue::Parse(answer);
    if (!json["error"].IsNull()) throw InvalidOperationException(json["error"].As<std::string>());
    return json["data"].As<std::string>();
}

// The state of a player with many adventures, and a batch of commands for that player.
struct Recorded {
    const SystemClock clock;
    ServerHost server{clock};
    std::string state, batch;

    Recorded() {
        TypeVersions();
        server.Start(JsonObject{{"enable_debug_session", true}}, CompiledContent(), std::string(GameClient::cContent));
        state = DataOf(server.CreateNewPlayerSaveData("FF", "42", ""));
        GameClient client(DataOf(server.StartSession("42", state, "", "")));
        const auto adventure =
            client.Sim().ProtoResolver()->GetByID<ProtoAdventure>(HardCodedProtoIDs::Adventures::FirstCampaign);
        // The adventures start tomorrow, because an adventure that starts immediately would replace the previous one.
        const SimTime tomorrow = client.Sim().Now() + TimeSpan::FromDays(1);
        while (client.State().size() < cStateSize)
            client.Sim().Process([&] {
                for (int32_t i = 0; i < 5; ++i)
                    client.Sim().AdventureManager()->AddScheduledAdventure(adventure, tomorrow,
                                                                           tomorrow + TimeSpan::FromDays(3));
            });
        state = DataOf(server.StartSession("42", client.State(), "", ""));
        client.Load(state);
        for (int32_t i = 0; i < cCommands; ++i) client.Do(New<IncreaseChipsCmd>(1000));
        batch = client.TakeBatch();
    }
    void Report(benchmark::State& run) const {
        run.counters["state"] = benchmark::Counter(static_cast<double>(state.size()), benchmark::Counter::kDefaults,
                                                   benchmark::Counter::kIs1024);
        run.counters["calls"] = benchmark::Counter(static_cast<double>(run.iterations()), benchmark::Counter::kIsRate);
    }
};

void RunSimCommands(benchmark::State& run) {
    Recorded recorded;
    // Throws if the server rejects the batch.
    DataOf(recorded.server.RunSimCommands(recorded.state, recorded.batch, ""));
    for (auto _ : run) benchmark::DoNotOptimize(recorded.server.RunSimCommands(recorded.state, recorded.batch, ""));
    run.SetItemsProcessed(run.iterations() * cCommands);
    recorded.Report(run);
}

void ReadAndWriteState(benchmark::State& run) {
    const Recorded recorded;
    PlayerServices& player = recorded.server.Player();
    for (auto _ : run) {
        player.Open(recorded.state);
        player.Shared.MetaSim->Sim();
        benchmark::DoNotOptimize(player.Shared.Store->RetrievePersistencyData());
        player.Shared.Store->EjectPersistencyRecord();
    }
    recorded.Report(run);
}

BENCHMARK(RunSimCommands)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadAndWriteState)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Brackwen::Server
