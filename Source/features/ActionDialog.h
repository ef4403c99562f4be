#pragma once
// Dialogs and effects that only need to know the names of actions, and no code of their own.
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

// Closes when its provider or one of its buttons triggers a certain action; at once, without an animation, if `true`
// comes with that.
class ActionDialog : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<ActionDialog>& type);

    std::vector<std::string> ClosesOn;
    std::string BackAction; // what the back button triggers; empty: nothing

    void Show() override;
    void Enabled() override;
    void OnBackButtonPressed() override;

protected:
    bool ManuallyAddBackHandler() const override { return BackAction.empty(); }
    void ReleaseAll() override;

private:
    void OnClose(const Value& atOnce);

    ActionSubscriber _actions;
};

// Plays its timeline when an action tells of a change: a purse that jumps when coins fall into it. Or skips what it
// plays. If it is hidden meanwhile, it comes back as the timeline would have left it.
class ActionTimeline final : public Component {
public:
    static void Describe(DescriptionOf<ActionTimeline>& type);

    std::string Action;
    Handle<Engine::TimelinePlayer> _player;
    bool Skips = false; // shows its end instead, if it plays

    void Start() override;

private:
    void OnAction(const Value& change);
    void OnStopped(const Ref<Engine::TimelinePlayer>& player);

    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
};

// Triggers an action each time that its object appears.
class ActionWhenShown final : public Component {
public:
    static void Describe(DescriptionOf<ActionWhenShown>& type);

    std::string Action;
    float Delay = 0; // in seconds; nothing if the object has gone by then

    void Enabled() override;
    void Disabled() override;

private:
    Ref<UIActionRegistry> _actionRegistry;
    Engine::TweenId _waiting;
};

// Lets a timeline of its object trigger actions.
class ActionTrigger final : public Component {
public:
    static void Describe(DescriptionOf<ActionTrigger>& type);
    void Trigger(const std::string& action) { _actionRegistry->TryTriggerAction(action); }

private:
    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
