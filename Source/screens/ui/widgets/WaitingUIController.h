#pragma once
// Plays a one-second animation each time the countdown to a round shows a new number.
//
//     {"type": "WaitingUIController", "countdownASecondDirector": "Countdown:TimelinePlayer"}
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class UIActionRegistry;

class WaitingUIController final : public Component {
public:
    static void Describe(DescriptionOf<WaitingUIController>& type);
    Handle<TimelinePlayer> countdownASecondDirector; // its object is only active while it plays

    void Start() override;

private:
    void PlayTimelineCountdownASecond();
    void OnStopped(const Ref<TimelinePlayer>& player) { player->Owner().SetActive(false); }

    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
