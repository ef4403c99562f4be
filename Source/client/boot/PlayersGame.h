#pragma once
// The player's game for as long as this client runs: its rules and commands (session/MetaGame.h), and the files
// that are installed with it. Screens get what they need of it from the container:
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

    // Returns once the server has received the player's last commands, or after a timeout. Work that screens have
    // queued is dropped.
    void Finish();

    MonotonicUtcClock Clock;
    const StreamingAssets Files;
    const std::string Folder; // the folder with the player's own data
    const bool IsForTesters;  // whether offline players may cheat; online, the server decides
    const Ref<Sim::GlobalContexts::Env> Environment = New<Sim::GlobalContexts::Env>();
    MetaGame Game;
    Ref<OfflineMetaServerSession> OfflineSession; // that of the latest login; null if the player is online

private:
    SynchronizationContext& _mainThread;
};

// The container must already have the content, the main thread and the configuration.
void InstallGame(Container& services, const PlayersGame::Host& host);

} // namespace Brackwen::Client
