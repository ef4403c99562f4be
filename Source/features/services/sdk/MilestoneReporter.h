#pragma once
// Reports the player's progress to the device's analytics and attribution services: sessions, rounds, store visits and
// purchases. Both services receive the same events, under different names. Most events are also sent to the
// account-linking service.
//
// The content decides when sessions, rounds, store visits and spins are reported: once, when the player's stat reaches
// its `trigger_value` (ProtoStat.h). Data/content sets no such values, and lacks the stats "ltv_sessions",
// "ltv_store_visits" and "completed_zidor_games". Add them when you connect a service.
//
// These settings enable the attribution service and assign tokens to its events. Without them, it receives no events.
//
//     {"adjust": {"enabled": true, "app_token": "…", "adjust_environment": "Production", "log_level": "Warn",
//                 "send_in_background": false, "event_buffering": false, "launch_deferred_deep_link": false,
//                 "tokens": {"sessions_started": "…"}}}
#include "core/config/QzConfig.h"
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "game/MetaSimulation.h"
#include "game/stats/StatTracker.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/frame/SimulationHost.h"
#include "session/accounts/PhoneSdks.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class MilestoneReporter final : public Object, public DeferredClient::IClientSystem {
public:
    explicit MilestoneReporter(Container& services);
    void RunOnceInitialization() override {}
    void Initialize() override;
    void Shutdown(bool) override { _subscriber.UnsubscribeAll(); }

private:
    Task<> StartAnalytics();
    void StartAttribution();
    void Report(const std::string& analyticsEvent, const char* attributionEvent = "");
    void OnPurchase(double dollars);
    void OnCasinoUnlocked(const Sim::Adventures::AdventurePoint& casino);
    void OnStat(const Sim::Meta::StatReportedEvent& event);
    void SetAnalyticsUser() const; // does nothing until the player is loaded and the analytics have started
    std::string TokenOf(const char* event) const;

    const Ref<Config::QzConfig> _config;
    const Ref<FirebaseSDKManager> _analytics;
    const Ref<AdjustSDKManager> _attribution;
    const Ref<QzHexabondManager> _accountLinks;
    const Ref<ISimulationProvider<MetaSimulation>> _player;
    bool _isAnalyticsEnabled = false; // true once the analytics have started; earlier events aren't sent
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
