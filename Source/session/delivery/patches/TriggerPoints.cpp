#include "session/delivery/patches/TriggerPoints.h"

#include "content/ProtoCollection.h"
#include "content/patches/Logger.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "runtime/collections/HashSet.h"
#include "runtime/tasks/Delay.h"
#include "runtime/text/Format.h"
#include "screens/frame/TaskExtensions.h"
#include "session/AppStateChangedEvent.h"

namespace Brackwen::Client {

namespace Logger = DCC::Shared::Logger;

static constexpr const char* cLoadingScreenHidden = "loading_screen_hidden";
static constexpr TimeSpan cRecheckDelay = TimeSpan::FromMinutes(1); // before a trigger point checks the scene again

class TriggerPoint final : public Object {
public:
    TriggerPoint(Ref<ProtoDCCTriggerPoints> proto, TriggerPointManager& manager)
        : _proto(std::move(proto)), _manager(manager), _isInLobby(_proto->pointType == "TriggerPoint_Lobby") {
        for (const std::string& action : _proto->actionNames) Listen(action);
        if (_isInLobby) Listen(cLoadingScreenHidden);
    }

    const std::string& Kind() const noexcept { return _proto->pointType; }
    void Stop() { _timer.Cancel(); }

    // Waits for the rest of the interval, or for `atLeast` if that is longer.
    void Restart(TimeSpan atLeast = {}) {
        Stop();
        if (!_isInLobby || _proto->interval <= 0) return;
        _timer = {};
        const TimeSpan left = std::max(Remaining(), atLeast);
        Core::QzLogger::LogNormal("TRIGGER_POINT", "Resume the timer of {0} with remaining value: {1}", Kind(),
                                  left.TotalSeconds());
        DeferredClient::ForgetTask(CheckAfter(RefTo(this), left, _timer.GetToken()));
    }

private:
    void Listen(const std::string& action) {
        _actions.On(_manager._services.Actions, action, this, &TriggerPoint::OnAction);
    }
    void OnAction(const std::string& action, const Value&) {
        _hasLoaded |= action == cLoadingScreenHidden;
        Check();
    }
    static Task<> CheckAfter(WeakRef<TriggerPoint> point, TimeSpan delay, CancellationToken token) {
        IClock& clock = point.Lock()->_manager._services.Clock;
        co_await Delay(clock, delay, token);
        if (const Ref<TriggerPoint> self = point.Lock(); self && !token.IsCancellationRequested()) self->Check();
    }
    void Check() {
        if (_isInLobby && !_hasLoaded) return;
        const bool isElsewhere = !_proto->scene.empty() && _proto->scene != _manager._services.ActiveScene();
        if (isElsewhere)
            Restart(cRecheckDelay);
        else if (Remaining() > TimeSpan::Zero)
            Restart();
        else
            _manager.OnActivate(*this);
    }
    TimeSpan Remaining() const {
        if (!_isInLobby || !_manager._lastActivation) return {};
        return *_manager._lastActivation + TimeSpan::FromSeconds(_proto->interval) - _manager._services.Clock.Elapsed();
    }

    const Ref<ProtoDCCTriggerPoints> _proto;
    TriggerPointManager& _manager; // owns this object
    const bool _isInLobby;
    ActionSubscriber _actions;
    bool _hasLoaded = false;
    CancellationTokenSource _timer;
};

TriggerPointManager::TriggerPointManager(Services services) : _services(std::move(services)) {
    Logger::Log("TriggerPointManager initializes");
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, &TriggerPointManager::OnAppStateChanged});
}

void TriggerPointManager::OnAppStateChanged(const AppStateChangedEvent& event) {
    if (event.StateChange == AppStateChange::Unpaused)
        _services.Actions->TryTriggerAction("dcc_check_application_unpaused");
}

void TriggerPointManager::SetupTriggerPointsFromProto(IProtoResolver& content) {
    static const HashSet<std::string> sKinds{"TriggerPoint_Lobby", "TriggerPoint_Force", "TriggerPoint_IAP"};
    ShutDown();
    const auto protos =
        content.GetOrDefaultByID<ProtoCollection<ProtoDCCTriggerPoints>>(HardCodedProtoIDs::DynamicClientContent::ID);
    if (!protos) return;
    for (const Ref<ProtoDCCTriggerPoints>& proto : protos->Values()) {
        if (!sKinds.Contains(proto->pointType)) continue;
        _triggerPoints.push_back(New<TriggerPoint>(proto, *this));
        Logger::Log(Format("TRIGGER POINT {0} initialized", proto->pointType));
    }
}

void TriggerPointManager::ShutDown() {
    for (const Ref<TriggerPoint>& point : _triggerPoints) point->Stop();
    _triggerPoints.clear();
}

void TriggerPointManager::OnActivate(const TriggerPoint& activated) {
    Logger::Log("Check data from server with trigger point: " + activated.Kind());
    _lastActivation = _services.Clock.Elapsed();
    if (OnTriggerPointActivated) OnTriggerPointActivated();
    for (const Ref<TriggerPoint>& point : _triggerPoints) point->Restart();
}

} // namespace Brackwen::Client
