// Measures complete rounds of bingo on one core. A player daubs every ball and activates every powerup, and bots fill
// the room up to the given number of players. For comparison, MakeRound only creates the room and the player's cards.
//
// The counter `items_per_second` is the number of rounds per second.
#include "content/compiler/ContentTypes.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoIDGen.h"
#include "content/compiler/ProtoSources.h"
#include "expressions/ExpressionTypes.h"
#include "game/MetaTypes.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/PowerupManager.h"
#include "game/zidor/round/ZidorSimBuilder.h"
#include "runtime/types/Types.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace Vintrel::Sim::ZidorSim {
namespace {

Ref<ProtoDataRoot> CompileGame() {
    Express::RegisterExpressionTypes();
    RegisterContentTypes();
    RegisterMetaTypes();
    const ProtoTypeRegistry types(Types::In("BrackwenSim"));
    ProtoDataCompilerConfig config;
    for (const char* type : {"Qz.Express.GlobalContext.Json", "Qz.Express.GlobalContext.Math",
                             "Brackwen.Sim.GlobalContexts.Env", "Qz.Core.Math.VectorExtensions"})
        config.TypesForExpressionGlobalContext.push_back(New<Core::Config::QzConfig>(JsonObject{{"type", type}}));
    const std::filesystem::path data = std::filesystem::path(__FILE__).parent_path() / "../../Data";
    config.AssetRootDir = data / "screens";
    ProtoRawData raw;
    ReadSources(data / "content", types, raw);
    return ProtoDataCompiler(config, types).Compile(raw);
}

struct RoundSetup {
    static const Ref<ProtoDataRoot>& Content() {
        static const Ref<ProtoDataRoot> sContent = CompileGame();
        return sContent;
    }

    RoundSetup() {
        dto.ExternalIDs.QzID = 42;
        dto.NumCardsToPlay = 4;
        dto.Proto = Content()->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.paris"));
        dto.BetLevel = dto.Proto->BetLevels[0];
        dto.Powerups = {Content()->GetByID<ProtoPowerup>(ProtoIDGen::FromPath("power_ups.free_daub"))};
    }

    Ref<ZidorSim> CreateRound() {
        ++dto.SimSeed;
        Ref<ZidorSim> player = builder->CreateNew(dto);
        player->RoomSim()->InitiateCommands = true;
        player->RoomSim()->SeedBots(dto.SimSeed);
        return player;
    }
    void Play(ZidorSim& player, int64_t playerCount) {
        ZidorRoomSim& room = *player.RoomSim();
        player.Process([&] { player.JoinRoom("Ann"); });
        while (--playerCount > 0) room.CreateBot(room.CommandTime());
        for (int32_t called = 0; !room.IsRoundOver();) {
            stopwatch->AddSimTime(TimeSpan::FromSeconds(1));
            room.RunBots(room.CommandTime());
            player.UpdateTo(player.CommandTime());
            player.Process([&] {
                for (const int32_t balls = room.GetBallsCalled(player.Now()); called < balls; ++called)
                    Daub(player, room.Balls()[static_cast<size_t>(called)]);
                if (player.CanActivatePowerup()) player.PowerupManager()->ActivatePowerup();
            });
        }
    }
    static void Daub(ZidorSim& player, int32_t ball) {
        for (const Ref<ZidorCardData>& card : player.GetZidorCards()) {
            const Ref<SpaceData> space = card->GetSpaceByNumber(ball);
            if (!space || !player.IsDaubValid(card->CardIndex(), space->Index(), player.Now())) continue;
            player.DaubSpace(card->CardIndex(), space->Index(), true);
            player.CheckToZidorOnCard(card->CardIndex(), true);
        }
    }

    ZidorSimDTO dto;
    const Ref<AccumulatedElapsedTimeProvider> stopwatch = New<AccumulatedElapsedTimeProvider>();
    const Ref<ZidorSimBuilder> builder = New<ZidorSimBuilder>(Content(), stopwatch);
};

void MakeRound(benchmark::State& state) {
    RoundSetup setup;
    for (auto _ : state) benchmark::DoNotOptimize(setup.CreateRound());
    state.SetItemsProcessed(state.iterations());
}
void PlayRound(benchmark::State& state) {
    RoundSetup setup;
    for (auto _ : state) setup.Play(*setup.CreateRound(), state.range());
    state.SetItemsProcessed(state.iterations());
}

} // namespace
} // namespace Vintrel::Sim::ZidorSim

using namespace Vintrel::Sim::ZidorSim;

BENCHMARK(MakeRound)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlayRound)->Arg(3)->Arg(50)->Unit(benchmark::kMicrosecond);
