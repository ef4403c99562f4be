#include "features/clubbingo/ClubZidorDataProvider.h"
#include "features/clubs/GuildDataProvider.h"
#include "features/clubs/GuildsPanel.h"
#include "features/clubs/chat/GuildChatDataProvider.h"
#include "features/clubs/stickers/GuildCollectableRequestsDataProvider.h"
#include "features/lobby/LobbyServices.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/Feature.h"
#include "session/chat/ChatManager.h"

namespace Brackwen::Client {

namespace {

class Clubs final : public Object, public IClubs {
public:
    explicit Clubs(Container& services) : _services(RefTo(&services)) {}

    // The provider for sticker requests comes first, because the other providers use it. The provider for club bingo is
    // needed from the start, because the page is shown before the game is fetched.
    std::vector<TypeAndIntent> DataProviders() override {
        return {{&TypeOf<GuildCollectableRequestsDataProvider>()},
                {&TypeOf<GuildDataProvider>()},
                {&TypeOf<GuildChatDataProvider>()},
                {&TypeOf<ClubZidorDataProvider>(), New<ClubZidorIntent>(New<ClubZidorManager>(*_services.Lock()))}};
    }
    Task<> Sync() override { return Pages()->Sync(); }
    // The first call updates everything, because the client only knows the club's state at the last visit. Since then,
    // the player may have been admitted to a club, or the club may have changed.
    Task<> SyncLeagueEvents() override {
        if (std::exchange(_isUpToDate, true)) return Pages()->SyncLeagueEvents();
        return Pages()->Sync();
    }
    void StartChat(const std::string& channel) override { Get<ChatManager>()->StartClient(channel); }
    void EndChat() override { Get<ChatManager>()->Shutdown(); }

private:
    template<class T> Ref<T> Get() const { return _services.Lock()->Resolve<T>(); }
    Ref<GuildDataProvider> Pages() const { return Get<IDataProvidingService>()->GetDataProvider<GuildDataProvider>(); }

    const WeakRef<Container> _services;
    bool _isUpToDate = false;
};

} // namespace

// Clubs exist only on the server, so they aren't available offline.
Feature ClubsFeature() {
    return {.Components = {&TypeOf<GuildsPanel>()}, .Install = [](Container& services) {
                const auto composition = services.TryResolve<EnginePrefsDrivenConfig>();
                if (composition && composition->ConnectionMode == SessionConnectionMode::Online)
                    services.AddInstance<IClubs>(New<Clubs>(services));
            }};
}

} // namespace Brackwen::Client
