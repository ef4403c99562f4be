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

    // The requests for stickers come first, because the other providers use them. Club bingo needs its provider from
    // the start, because its page is shown before its game is fetched.
    std::vector<TypeAndIntent> DataProviders() override {
        return {{&TypeOf<GuildCollectableRequestsDataProvider>()},
                {&TypeOf<GuildDataProvider>()},
                {&TypeOf<GuildChatDataProvider>()},
                {&TypeOf<ClubZidorDataProvider>(), New<ClubZidorIntent>(New<ClubZidorManager>(*_services.Lock()))}};
    }
    Task<> Sync() override { return Pages()->Sync(); }
    // At first, the client only knows the club as it was at the last visit: since then, others may have let the player
    // in, or changed the club.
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

// Clubs exist only on the server, so there are none offline.
Feature ClubsFeature() {
    return {.Components = {&TypeOf<GuildsPanel>()}, .Install = [](Container& services) {
                const auto composition = services.TryResolve<EnginePrefsDrivenConfig>();
                if (composition && composition->ConnectionMode == SessionConnectionMode::Online)
                    services.AddInstance<IClubs>(New<Clubs>(services));
            }};
}

} // namespace Brackwen::Client
