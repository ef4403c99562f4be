// Measures the server's work for a batch of ten commands: reading the player's state, replaying the commands and
// writing the state. The states range from 10 KB to 10 MB. For comparison, LoadAndStore only reads and writes them.
//
// The counter `state` is the size of the serialized state, and `items_per_second` is the number of replayed commands
// per second.
#include "content/compiler/ProtoIDGen.h"
#include "endtoend/town/TownClient.h"
#include "endtoend/town/TownServer.h"

#include <benchmark/benchmark.h>

using namespace EndToEnd;

namespace {

constexpr int32_t cCommands = 10;

// The state of a town with the given number of workers, and a batch of commands to replay on it.
struct Recorded {
    explicit Recorded(int64_t workers) {
        static const bool sIsRegistered = (RegisterTypes(), true);
        benchmark::DoNotOptimize(sIsRegistered);
        content = ContentCompiler().Compile()->SaveToBinary();
        TownClient client(clock, content);
        client.game.SettleNewTown(2021);
        const Ref<Town> town = client.game.store->Load<Town>();
        const auto helper = client.game.content->CreateProtoRef<ProtoTrade>(ProtoIDGen::Of("trades.helper"));
        town->Process([&] {
            while (town->Population() < workers) town->MoveIn(helper);
        });
        state = client.game.store->RetrievePersistencyData();
        for (int32_t i = 0; i < cCommands / 2; ++i) {
            client.Execute(New<HireCmd>(helper));
            client.Execute(New<SendOutCmd>(town->Workers.begin()->second, TimeSpan::FromMinutes(1)));
        }
        batch = client.TakeBatch();
    }

    ManualClock clock{DateTime({2021, 3, 4}, DateTimeKind::Utc)};
    std::vector<uint8_t> content;
    std::string state, batch;
};

void ReplayBatch(benchmark::State& state) {
    const Recorded recorded(state.range());
    TownServer server(recorded.content);
    for (auto _ : state) benchmark::DoNotOptimize(server.Replay(recorded.state, recorded.batch));
    state.SetItemsProcessed(state.iterations() * cCommands);
    state.counters["state"] = benchmark::Counter(static_cast<double>(recorded.state.size()),
                                                 benchmark::Counter::kDefaults, benchmark::Counter::kIs1024);
}

void LoadAndStore(benchmark::State& state) {
    Recorded recorded(state.range());
    TownGame game(recorded.clock, LoadContent(recorded.content, LoadType::Deferred));
    for (auto _ : state) {
        game.store->SetPersistencyData(recorded.state, false);
        game.store->Load<Town>();
        benchmark::DoNotOptimize(game.store->RetrievePersistencyData());
    }
}

} // namespace

#define QZ_WORKERS ->Arg(30)->Arg(300)->Arg(3'000)->Arg(30'000)->Unit(benchmark::kMillisecond)
BENCHMARK(ReplayBatch) QZ_WORKERS;
BENCHMARK(LoadAndStore) QZ_WORKERS;
