#include "client/login/LoginInstaller.h"

#include "client/boot/FrontEndState.h"
#include "client/login/Login.h"
#include "features/lobby/MetaGameState.h"

namespace Brackwen::Client {

namespace {

class LobbyFactory final : public Object, public IMetaGameStateFactory {
public:
    explicit LobbyFactory(const Ref<Container>& services) : _services(services) {}
    Ref<NavState> Create(const Ref<FrontEndState>& parent) override {
        return New<MetaGameState>(parent, _services.Lock());
    }

private:
    const WeakRef<Container> _services;
};

} // namespace

void InstallLogin(Container& services) {
    services.AddSingle<LoginFlow>(CreateLoginFlow);
    services.AddInstance<IMetaGameStateFactory>(New<LobbyFactory>(RefTo(&services)));
}

} // namespace Brackwen::Client
