#pragma once
// The player's game for as long as this client runs: its rules and commands (session/MetaGame.h), and the files
// that are installed with it. Screens get what they need of it from the container:
//
//     if (co_await services->Resolve<CommandDispatcher>()->CheckAndDispatchAsync(New<ClaimTimeBonusCmd>())) …
//     services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim()        // empty until the player is signed in
#include "core/injection/Container.h"
#include "engine/frame/World.h"
#include "session/MetaGame.h"
#include "session/offline/OfflineMetaServerSession.h"
#include "simulation/time/MonotonicUtcClock.h"

namespace Brackwen::Client {

class PlayersGame final : public Object {
public:
    struct Host {
        IClock& Clock;
        Engine::World& World;
        std::string InstalledFiles, PlayerFolder;
        bool IsPlayingOnline = false, IsForTesters = false;
    };
    PlayersGame(const Ref<Container>& services, const Host& host);

    // Ends when the server has what the player did last. What screens were still about to do is dropped.
    void Finish();

    MonotonicUtcClock Clock;
    const StreamingAssets Files;
    const std::string Folder; // where the player's own data are
    const bool IsForTesters;  // without a network; else the server says who is one
    const Ref<Sim::GlobalContexts::Env> Environment = New<Sim::GlobalContexts::Env>();
    MetaGame Game;
    Ref<OfflineMetaServerSession> OfflineSession; // of the latest login, if he plays offline

private:
    SynchronizationContext& _mainThread;
};

// The container has the content, the main thread and the configuration.
void InstallGame(Container& services, const PlayersGame::Host& host);

} // namespace Brackwen::Client
