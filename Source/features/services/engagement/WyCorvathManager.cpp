#include "features/services/engagement/WyCorvathManager.h"

#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/resources/ResourceInventory.h"
#include "game/shared/MetaSharedKeys.h"

namespace Brackwen::Client {

WyCorvathManager::WyCorvathManager(Container& services)
    : _commands(services.Resolve<DeferredClient::CommandDispatcher>()), _auth(services.Resolve<IAuthService>()),
      _sharedValues(services.Resolve<SharedValueFetcher>()),
      _player(services.Resolve<ISimulationProvider<MetaSimulation>>()),
      _uiActions(services.Resolve<UIActionRegistry>()) {}

void WyCorvathManager::Initialize() {
    const auto presentation = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(
        presentation, [this](const FetchedCorvathPlayerStateEvent& event) { CurrentStatusView = event.View; });
    _subscriber.SubscribeGlobal(presentation, [this](const UpdateCorvathVIPPointsEvent&) { FetchPlayerState(); });
    _actions.On(_uiActions, "territory_state_entry", this, &WyCorvathManager::FetchPlayerState);
}

void WyCorvathManager::Shutdown(bool) {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
}

void WyCorvathManager::FetchPlayerState() {
    if (_auth->IsGuest()) return;
    _commands->Dispatch(New<FetchCorvathPlayerStateCmd>());
}

Task<Ref<CorvathVIPConfigView>> WyCorvathManager::FetchVIPConfig() {
    if (!_config)
        _config = co_await _sharedValues->FetchViewAsync<CorvathVIPConfigView>(
            New<CorvathFetchRequest>(MetaSharedKeys::CorvathVIPConfig), FetchOption::RetrieveValuesOnly);
    co_return _config;
}

int32_t WyCorvathManager::BelwickPoints() const {
    const auto points = _player->Sim()->Resources()->Find(Sim::Proto::HardCodedProtoIDs::Resources::BelwickPoints);
    return points ? points->Current() : 0;
}

} // namespace Brackwen::Client
