#pragma once
// The data of an indicator for the network connection. It checks the connection regularly. The content sets a minimum
// time for each state, so that the indicator doesn't flicker when the connection is unstable.
//
//     Own<ConnectivityPresentationModel> ConnectivityModel;             // in a provider; the screen binds its states
//     ConnectivityModel->Initialize(clock, config->ZidorGameCheckConnectionConfig, controller);
//     ConnectivityModel->Start(), ConnectivityModel->Stop();
#include "game/settings/ConnectivityConfiguration.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/binding/IDataProvidingService.h"
#include "screens/binding/Models.h"

namespace Brackwen::Client {

class IConnectivityController {
public:
    virtual ~IConnectivityController() = default;
    virtual bool HasConnection() const = 0;
};

// Checks whether the device has a network connection. Always reports a connection if the game doesn't need one, such as
// in offline play.
class InternetConnectivityController final : public Object, public IConnectivityController {
public:
    static void Describe(DescriptionOf<InternetConnectivityController>& type);
    bool HasConnection() const override;

private:
    Ref<EnginePrefsDrivenConfig> _config;
};

class ConnectivityPresentationModel final : public NamedModelCollection, public IPerFrameDataModelUpdate {
public:
    using State = ConnectionPresentationState;
    using Configuration = Ref<ConnectionPresentationConfiguration>;

    static void Describe(DescriptionOf<ConnectivityPresentationModel>& type);

    // If `configuration` is null, the connection is never checked.
    void Initialize(const Ref<IClock>& clock, const Configuration& configuration,
                    const Ref<IConnectivityController>& controller);
    void Start();
    void Stop() { _isChecking = false; }
    void Update() override;

    Own<EnumModel<State>> ConnectionState;
    Own<BoolModel> IsInitState{true}; // exactly one of these five models is true
    Own<BoolModel> IsConnectedState, IsLostConnectionState, IsNoConnectionState, IsFoundConnectionState;

private:
    TimeSpan MinimumTimeOf(State state) const;
    void Show(State state);

    Ref<IClock> _clock;
    Configuration _configuration;
    WeakRef<IConnectivityController> _controller;
    bool _isChecking = false;
    TimeSpan _shownSince, _lastCheck;
};

} // namespace Brackwen::Client
