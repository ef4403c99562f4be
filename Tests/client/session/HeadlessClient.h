#pragma once
// The game without a window: its own content, its frame, and a player who signs in.
//
//     HeadlessClient client(clock);
//     client.SignInOffline(folder);                        // or client.Play(session);
//     EXPECT_TRUE(client.Do(New<ClaimDailyRewardCmd>()));
#include "client/session/MetaGame.h"
#include "client/session/offline/OfflineMetaServerSession.h"

namespace Brackwen::Client {

Ref<Sim::ProtoDataStore> LoadGameContent(const StreamingAssets& files,
                                         const Ref<Sim::GlobalContexts::Env>& environment);

} // namespace Brackwen::Client

namespace Brackwen::Client::Testing {

const StreamingAssets& GameFiles(); // with the content, as the build has compiled it

class HeadlessClient {
public:
    // Who plays rounds offline has his messages in the same folder as all else.
    explicit HeadlessClient(IClock& clock, bool isPlayingOnline = false, MultiplayerOptions multiplayer = {},
                            std::string dataFolder = {});

    void SignInOffline(const std::string& dataFolder, JsonObject env = {{"enable_debug_session", true}});
    void Play(const Ref<IMetaServerSession>& session);
    bool Do(Ref<ISimCommand> command); // whether it was possible
    void Frame();
    TimeSpan frameTime = TimeSpan::FromMilliseconds(16);
    std::function<void()> eachFrame; // what else happens meanwhile

    template<class T> T Await(Task<T> task) { // frame by frame
        while (!task.HasEnded()) Frame();
        task.ThrowUnlessSucceeded();
        if constexpr (!std::is_void_v<T>) return task.Result();
    }

    IClock& clock;
    SynchronizationContext main;
    const Ref<Sim::GlobalContexts::Env> environment = New<Sim::GlobalContexts::Env>();
    MetaGame game;
    Ref<Sim::MetaSimulation> sim;
    const Ref<ISimulationProvider<Sim::MetaSimulation>> player =
        New<SimulationProvider<Sim::MetaSimulation>>([this] { return sim; });
};

} // namespace Brackwen::Client::Testing
