#pragma once
// A sign that shows players the state of their connection. It checks regularly, and keeps each state for as long as the
// content says, so that an unstable connection doesn't make the sign flicker.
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

// Whether the device has a network. Always true if the game doesn't need one, as in offline play.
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
    Own<BoolModel> IsInitState{true}; // one of these five is true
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
