#include "features/connectivity/ConnectivityPresentationModel.h"

#include "core/injection/Container.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ConnectivityPresentationModel, NamedModelCollection, ConnectionState, IsInitState, IsConnectedState,
               IsLostConnectionState, IsNoConnectionState, IsFoundConnectionState)

void InternetConnectivityController::Describe(DescriptionOf<InternetConnectivityController>& type) {
    type.Base<Object>().Implements<IConnectivityController>();
    type.Constructor<>();
    type.Injects(&InternetConnectivityController::_config);
}

bool InternetConnectivityController::HasConnection() const { return _config->HasRequiredNetwork(); }

using State = ConnectivityPresentationModel::State;

static State StateAfter(State state, bool hasConnection) {
    switch (state) {
    case State::Init: return hasConnection ? State::Connected : State::LostConnection;
    case State::Connected: return hasConnection ? State::Connected : State::LostConnection;
    case State::LostConnection: return hasConnection ? State::FoundConnection : State::NoConnection;
    case State::NoConnection: return hasConnection ? State::FoundConnection : State::NoConnection;
    case State::FoundConnection: return hasConnection ? State::Connected : State::LostConnection;
    }
    return state;
}

void ConnectivityPresentationModel::Initialize(const Ref<IClock>& clock, const Configuration& configuration,
                                               const Ref<IConnectivityController>& controller) {
    _clock = clock;
    _configuration = configuration;
    _controller = controller;
    Show(State::Init); // replaces the last state of the previous round
}

void ConnectivityPresentationModel::Start() {
    _isChecking = _configuration && _configuration->CheckConnectionFrequency > 0;
    _lastCheck = _clock->Elapsed();
}

void ConnectivityPresentationModel::Update() {
    if (!_isChecking) return;
    const TimeSpan now = _clock->Elapsed();
    if (now - _lastCheck < TimeSpan::FromMilliseconds(_configuration->CheckConnectionFrequency)) return;
    _lastCheck = now;
    const auto controller = _controller.Lock();
    const State shown = ConnectionState->Value();
    const State next = StateAfter(shown, controller && controller->HasConnection());
    if (next != shown && now - _shownSince >= MinimumTimeOf(shown)) Show(next);
}

TimeSpan ConnectivityPresentationModel::MinimumTimeOf(State state) const {
    const auto* configured = _configuration->StateConfigurations.Find(state);
    return TimeSpan::FromMilliseconds(configured ? configured->MinimumTime : 0);
}

void ConnectivityPresentationModel::Show(State state) {
    _shownSince = _clock->Elapsed();
    ConnectionState->Set(state);
    IsInitState->Set(state == State::Init);
    IsConnectedState->Set(state == State::Connected);
    IsLostConnectionState->Set(state == State::LostConnection);
    IsNoConnectionState->Set(state == State::NoConnection);
    IsFoundConnectionState->Set(state == State::FoundConnection);
}

} // namespace Brackwen::Client
