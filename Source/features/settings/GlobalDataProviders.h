#pragma once
// Data about the player and the device that any screen can show without a provider of its own. These providers exist
// until the client shuts down.
//
//     AddGlobalDataProviders(*container);                       // call once, after the UI services exist
//
//     {"type": "LabelBinder", "DataKey": "_playerData.PlayerName"}
//     {"type": "VisibilityBinder", "DataKey": "device.isAndroid", "Target": "Rate"}
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "game/MetaSimulation.h"
#include "game/player/Player.h"
#include "screens/binding/Models.h"
#include "screens/frame/SimulationHost.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

void AddGlobalDataProviders(Container& services);

// Shows the player's progress within the current level. On the last level, the bar is full.
void ShowLevelProgress(BoundedNumberModel& bar, const Sim::Meta::Player& player);

class PlayerDataProvider final : public BrackwenDataProviderBase {
public:
    class PlayerData final : public NamedModelCollection {
    public:
        static void Describe(DescriptionOf<PlayerData>& type);

        Own<StringModel> PlayerName;
        Own<IntModel> PlayerLevel;
        Own<BoundedNumberModel> PlayerLevelProgression{0, 1, 0};
    };

    static void Describe(DescriptionOf<PlayerDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override;
    void OnRemove() override;

    Own<PlayerData> _playerData;

private:
    void OnSimulationHosted(const DeferredClient::SimulationHostedEvent& event);
    void ShowPlayer();

    WeakRef<MetaSimulation> _player;
    Subscriber _subscriber;
};

class DeviceDataProvider final : public BrackwenDataProviderBase {
public:
    class ScreenData final : public NamedModelCollection {
    public:
        static void Describe(DescriptionOf<ScreenData>& type);
        Own<FloatModel> aspectRatio; // the screen's width divided by its height
    };
    class DeviceData final : public NamedModelCollection {
    public:
        static void Describe(DescriptionOf<DeviceData>& type);
        Own<BoolModel> isIOS, isAndroid{true};
    };

    static void Describe(DescriptionOf<DeviceDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override;
    void OnAdd() override;
    void OnRemove() override;

    Own<ScreenData> screen;
    Own<DeviceData> device;
    Own<BoolModel> targetedDebugVisible, powerUpDebugVisible; // visibility of the testers' panels

private:
    WeakRef<Container> _container;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
