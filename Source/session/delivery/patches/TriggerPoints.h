#pragma once
// Determines when the client checks for a newer content patch. The trigger points are defined in the content:
//
//     "dcc_trigger_points": {
//         "lobby": {"point_type": "TriggerPoint_Lobby", "scene": "DrevaskStrip", "interval": 900},
//         "back": {"point_type": "TriggerPoint_Force", "ui_action_names": ["dcc_check_application_unpaused"]}}
//
//     manager->OnTriggerPointActivated = [flow] { flow->Execute(); };
//     manager->SetupTriggerPointsFromProto(*content);
//
// A lobby trigger point fires when the player is in the lobby and its interval has passed since the last check. The
// others fire on UI actions. If a trigger point names a scene, it only fires in that scene.
#include "content/IProtoResolver.h"
#include "core/events/Subscriber.h"
#include "game/downloads/ProtoDCCTriggerPoints.h"
#include "runtime/tasks/Cancellation.h"
#include "runtime/tasks/Task.h"
#include "runtime/time/Clock.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct AppStateChangedEvent;
class TriggerPoint;

class TriggerPointManager final : public Object {
public:
    struct Services {
        IClock& Clock;
        Ref<UIActionRegistry> Actions;
        std::function<std::string()> ActiveScene; // returns the name of the active scene
    };
    explicit TriggerPointManager(Services services);
    ~TriggerPointManager() override { ShutDown(); }

    std::function<void()> OnTriggerPointActivated;

    void SetupTriggerPointsFromProto(IProtoResolver& content); // replaces the previous trigger points
    void ShutDown();

private:
    friend class TriggerPoint;
    void OnActivate(const TriggerPoint& point);
    void OnAppStateChanged(const AppStateChangedEvent& event);

    const Services _services;
    std::vector<Ref<TriggerPoint>> _triggerPoints;
    std::optional<TimeSpan> _lastActivation;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
