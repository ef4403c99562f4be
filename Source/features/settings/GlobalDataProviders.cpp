#include "features/settings/GlobalDataProviders.h"

#include "engine/ui/Screen.h"
#include "features/hud/PlayerLevels.h"
#include "game/EventDomains.h"
#include "game/player/PlayerEvents.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

using Sim::ClientEventDomains::Presentation;

QZ_SCREEN_DATA(PlayerDataProvider::PlayerData, NamedModelCollection, PlayerName, PlayerLevel, PlayerLevelProgression)
QZ_SCREEN_DATA(DeviceDataProvider::ScreenData, NamedModelCollection, aspectRatio)
QZ_SCREEN_DATA(DeviceDataProvider::DeviceData, NamedModelCollection, isIOS, isAndroid)

template<class T> static void AddProvider(Container& services) {
    const auto provider = services.Create<T>();
    provider->Initialize(nullptr);
    services.Resolve<IDataProvidingService>()->AddDataProvider(provider);
}

void AddGlobalDataProviders(Container& services) {
    AddProvider<DeviceDataProvider>(services);
    AddProvider<PlayerDataProvider>(services);
}

void ShowLevelProgress(BoundedNumberModel& bar, const Sim::Meta::Player& player) {
    const auto levels = player.Proto();
    const LevelSpan level = levels ? LevelSpan::Of(*levels, player.Level()) : LevelSpan();
    bar.Min->SetUntyped(0);
    bar.Max->SetUntyped(level.length > 0 ? level.length : player.XP());
    bar.Current->SetUntyped(level.length > 0 ? player.XP() - level.start : player.XP());
}

QZ_SCREEN_DATA(PlayerDataProvider, BrackwenDataProviderBase, _playerData)

void PlayerDataProvider::Initialize(const Ref<IIntent>&) {
    _subscriber.SubscribeGlobal(Presentation(), {this, &PlayerDataProvider::OnSimulationHosted});
    _subscriber.SubscribeGlobal(Presentation(), [this](const PlayerNamedEvent&) { ShowPlayer(); });
    _subscriber.SubscribeGlobal(Presentation(), [this](const PlayerLevelUpEvent&) { ShowPlayer(); });
}

void PlayerDataProvider::OnRemove() {
    _subscriber.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

void PlayerDataProvider::OnSimulationHosted(const DeferredClient::SimulationHostedEvent& event) {
    const auto sim = event.HostedSim.As<MetaSimulation>();
    if (!sim) return;
    _player = sim;
    ShowPlayer();
}

void PlayerDataProvider::ShowPlayer() {
    const Ref<MetaSimulation> sim = _player.Lock();
    if (!sim) return;
    _playerData->PlayerName->Set(sim->Player()->Name());
    _playerData->PlayerLevel->Set(sim->Player()->Level());
    ShowLevelProgress(*_playerData->PlayerLevelProgression, *sim->Player());
}

void DeviceDataProvider::Describe(DescriptionOf<DeviceDataProvider>& type) {
    using Self = DeviceDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, screen, device, targetedDebugVisible, powerUpDebugVisible)
    type.Injects(&Self::_container);
}

void DeviceDataProvider::Initialize(const Ref<IIntent>&) {
    const Engine::Vec2 size = Engine::Screen::Of(*_container.Lock()->Resolve<UIManager>()).Size;
    screen->aspectRatio->Set(size.x / size.y);
}

void DeviceDataProvider::OnAdd() {
    BrackwenDataProviderBase::OnAdd();
    const auto actions = _container.Lock()->Resolve<UIActionRegistry>();
    _actions.On(actions, "DEBUG_toggle_targeted_debug_options", this, [](DeviceDataProvider& self) {
        self.targetedDebugVisible->Set(!self.targetedDebugVisible->Value());
        self.powerUpDebugVisible->Set(false);
    });
    _actions.On(actions, "DEBUG_cheat_power_up_card_options", this,
                [](DeviceDataProvider& self) { self.powerUpDebugVisible->Set(!self.powerUpDebugVisible->Value()); });
}

void DeviceDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    BrackwenDataProviderBase::OnRemove();
}

} // namespace Brackwen::Client
