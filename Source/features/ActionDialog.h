#pragma once
// Components for dialogs and effects that are configured with action names instead of code of their own.
//
//     { "template": "UI/Dialog", "name": "StarUpDialog",
//       "set": {":ActionDialog": {"ClosesOn": ["star_up_finished"], "BackAction": "star_up_finished"}},
//       "children": [{"template": "UI/Title", "set": {"Text:Label": {"_text": "A new star!"}}}, …] }
//
//     {"type": "ActionTimeline", "Action": "HUD_chips_changed", "_player": ":TimelinePlayer"}
//     {"type": "ActionTimeline", "Action": "simple_rewards_skip_intro", "_player": ":TimelinePlayer", "Skips": true}
//     {"type": "ActionWhenShown", "Action": "star_up_show_stars", "Delay": 0.4}
//     {"type": "ActionTrigger"}                          // "calls": [[0.5, "Trigger", ["claim_held_rewards"]]]
#include "engine/animation/TimelinePlayer.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

// A dialog that closes when any action in ClosesOn is triggered. If the action's parameter is `true`, the dialog closes
// immediately, without an animation.
class ActionDialog : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<ActionDialog>& type);

    std::vector<std::string> ClosesOn;
    std::string BackAction; // the action that the back button triggers; empty for none

    void Show() override;
    void Enabled() override;
    void OnBackButtonPressed() override;

protected:
    bool ManuallyAddBackHandler() const override { return BackAction.empty(); }
    void ReleaseAll() override;

private:
    void OnClose(const Value& isImmediate);

    ActionSubscriber _actions;
};

// Plays a timeline when an action is triggered, for example to make a purse bounce when coins land in it. If the object
// is hidden during playback, it is left in the timeline's final state.
class ActionTimeline final : public Component {
public:
    static void Describe(DescriptionOf<ActionTimeline>& type);

    std::string Action;
    Handle<Engine::TimelinePlayer> _player;
    bool Skips = false; // if true, the action skips to the end of a timeline that is playing, and never starts one

    void Start() override;

private:
    void OnAction(const Value& change);
    void OnStopped(const Ref<Engine::TimelinePlayer>& player);

    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
};

// Triggers an action each time its object is shown.
class ActionWhenShown final : public Component {
public:
    static void Describe(DescriptionOf<ActionWhenShown>& type);

    std::string Action;
    float Delay = 0; // in seconds; hiding the object in the meantime cancels the action

    void Enabled() override;
    void Disabled() override;

private:
    Ref<UIActionRegistry> _actionRegistry;
    Engine::TweenId _waiting;
};

// Lets a timeline trigger actions.
class ActionTrigger final : public Component {
public:
    static void Describe(DescriptionOf<ActionTrigger>& type);
    void Trigger(const std::string& action) { _actionRegistry->TryTriggerAction(action); }

private:
    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
