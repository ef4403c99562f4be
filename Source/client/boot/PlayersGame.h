#pragma once
// The player's game during the lifetime of a client: its rules and commands (session/MetaGame.h), and the files that
// are installed with it. Screens access its parts through the container:
//
//     if (co_await services->Resolve<CommandDispatcher>()->CheckAndDispatchAsync(New<ClaimTimeBonusCmd>())) …
//     services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim()        // null until the player is signed in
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
    ~PlayersGame() override;

    // Sends the player's pending commands, and blocks until the server has received them or a timeout expires. Drops
    // the work that screens have queued.
    void Finish();

    MonotonicUtcClock Clock;
    const StreamingAssets Files;
    const std::string Folder; // folder with the player's data
    const bool IsForTesters;  // whether offline players may cheat; online, the server decides
    const Ref<Sim::GlobalContexts::Env> Environment = New<Sim::GlobalContexts::Env>();
    MetaGame Game;
    Ref<OfflineMetaServerSession> OfflineSession; // session of the latest login; null during online play

private:
    SynchronizationContext& _mainThread;
};

// Adds the player's game to the container. The container must already provide the content, the main thread and the
// configuration.
void InstallGame(Container& services, const PlayersGame::Host& host);

} // namespace Brackwen::Client
