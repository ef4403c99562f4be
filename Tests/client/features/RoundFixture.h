#pragma once
// A round of bingo that is played through its data provider alone: nothing is drawn, and a scene that answers as the
// real one does takes three tenths of a second for a daub.
//
//     StartRound();
//     Play(12);                                               // seconds
//     Tap(0, 54);                                             // a number on a card
//     EXPECT_THAT(Heard("play_misdaub_animation"), …);
#include "client/features/room/ZidorRoomDataProvider.h"
#include "client/frame/ManuallyPumpedSerialWorkSequence.h"
#include "client/ui/UIFixture.h"
#include "content/compiler/ProtoIDGen.h"
#include "game/EnvConfig.h"
#include "game/zidor/round/ZidorSimDTO.h"
#include "simulation/commands/CommandHandlerRegistry.h"

namespace Brackwen::Client {

// The game's own, from Data/content, and the hall where tests play. Compiled once.
const Ref<Sim::Proto::ProtoDataRoot>& GameContent();
const Ref<Sim::GlobalContexts::Env>& Environment(); // which its expressions see
template<class T> Ref<T> GameContent(const std::string& path) {
    return GameContent()->GetByID<T>(Sim::Proto::ProtoIDGen::FromPath(path));
}

struct FeatureFixture : UIFixture {
    FeatureFixture();

    Ref<IUIActionRegistry> Actions() { return container->Resolve<IUIActionRegistry>(); }
    Ref<IDataProvidingService> Data() { return container->Resolve<IDataProvidingService>(); }
    Ref<MetaSimulation> AddPlayer() const; // the player 42, who is new
    // What the actions of these names told, as "name param" or "name", in their order.
    void Hear(std::initializer_list<const char*> actions);
    DeferredClient::Testing::Log Take() { return std::exchange(heard, {}); }

    SynchronizationContext::Scope mainThread{stage.Game.MainThread};
    DeferredClient::Testing::Log heard;
    Ref<SimpleSimulationProvider<MetaSimulation>> player = New<SimpleSimulationProvider<MetaSimulation>>();
    Ref<SimpleSimulationProvider<ZidorSim>> round = New<SimpleSimulationProvider<ZidorSim>>();
    Ref<CommandHandlerRegistry> handlers = New<CommandHandlerRegistry>();
    const Ref<DeferredClient::ManuallyPumpedSerialWorkSequence> presentation =
        New<DeferredClient::ManuallyPumpedSerialWorkSequence>(); // to be pumped by those who need it
};

// The connection to a room that is somewhere else, or to none.
struct TestGameService final : Object, IZidorGameService {
    Task<bool> StartGameAsync(Ref<StartZidorGameCmd>, Ref<Sim::Proto::ProtoScriptedZidorGame>) override {
        return CompletedTask(false);
    }
    Task<> EndGameAsync() override { return CompletedTask(); }
    Task<bool> CheckEndOfGameAsync(int64_t, std::string, TimeSpan) override { return CompletedTask(false); }
    bool IsConnected() const override { return isConnected; }
    bool RequiresReconnect() const override { return !isConnected; }
    Task<bool> ReconnectAsync(int32_t, bool) override {
        ++attempts;
        return CompletedTask(isConnected);
    }
    Task<bool> ResyncTimeAsync(int32_t) override { return CompletedTask(true); }
    void TryProcessOfflineCommands() override {}
    void Update(const std::function<void(const LocalPlayerCalledZidorEvent&)>&) override {}

    bool isConnected = false;
    int attempts = 0;
};

struct RoundFixture : FeatureFixture {
    RoundFixture();

    void StartRound(int32_t cards = 2, const std::string& room = "hall", bool isLocal = true);
    void Play(double seconds); // in steps of a tenth
    void Tap(int32_t card, int32_t number);
    void TapBall(int32_t number); // on each card that has it
    void PlayWell();              // from now on: taps each ball a tenth after its call, and uses his powerups

    const Ref<AccumulatedElapsedTimeProvider> stopwatch = New<AccumulatedElapsedTimeProvider>();
    const Ref<TestGameService> service = New<TestGameService>();
    std::function<void()> eachStep;
    bool isTrayStuck = false; // no ball arrives
    Sim::ZidorSimDTO dto;
    Ref<ZidorSim> sim;
    Ref<ZidorRoomDataProvider> room;
    Subscriber events;
};

} // namespace Brackwen::Client
