#pragma once
// Installs the services that keep the game's content up to date. The login uses them through IContentPatches.
//
//     InstallContentPatches(services, {.Game = game, .InstalledFiles = files, .PlayerFolder = folder,
//                                      .IsPlayingOnline = true, .ActiveScene = [&] { return scenes.Active().Name(); }});
//     systems->Register(New<DCCEventsListener>(services));
#include "core/injection/Container.h"
#include "screens/frame/ClientSystemManager.h"
#include "session/MetaGame.h"
#include "session/SessionEvents.h"

namespace Brackwen::Client {

struct ContentPatchHost {
    const MetaGame& Game; // must outlive the container
    StreamingAssets InstalledFiles;
    std::string PlayerFolder;
    bool IsPlayingOnline = false;
    std::function<std::string()> ActiveScene; // returns the name of the active scene
};
void InstallContentPatches(Container& services, const ContentPatchHost& host);

// Asks the player to restart the game if the server no longer has the player's patch. The restart fetches a new patch.
class DCCEventsListener final : public Object, public DeferredClient::IClientSystem {
public:
    explicit DCCEventsListener(const Ref<Container>& services) : _services(services) {}

    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override { _subscriber.UnsubscribeAll(); }

private:
    void OnDCCServerRequestUpdateEvent(const DCCServerRequestUpdateEvent&);

    const WeakRef<Container> _services;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
