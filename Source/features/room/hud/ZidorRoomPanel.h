#pragma once
// The panel in front of a room's cards, with the powerup button and the box that collects rewards. During a round, the
// panel also handles the back button.
//
//     {"type": "ZidorRoomPanel", "_powerupButton": "Powerup", "_treasureBox": "Box",
//      "_treasureBoxAnimator": "Box:Animator",
//      "_treasureBoxHidePosition": [0, -200], "_treasureBoxShowPosition": [0, 90],
//      "_lpPlayableDirector": "Glow:TimelinePlayer"}
//
// A LootVomitTarget "zidor_doobers_target" in the box calls "DoobersFinished" when the last reward arrives.
#include "core/events/Subscriber.h"
#include "engine/animation/Animator.h"
#include "engine/animation/TimelinePlayer.h"
#include "game/MetaSimulation.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenPanel.h"
#include "screens/ui/root/ZidorRoundEvents.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

class ZidorRoomPanel final : public BrackwenPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<ZidorRoomPanel>& type);

    Handle<SceneObject> _powerupButton, _treasureBox;
    Handle<Animator> _treasureBoxAnimator; // has the flag "GettingDoobers"
    Vec2 _treasureBoxHidePosition, _treasureBoxShowPosition;
    float _treasureBoxShowTime = 0.5f, _treasureBoxHideTime = 0.5f;
    Handle<TimelinePlayer> _lpPlayableDirector; // plays for each daub

    // Returns the object from which powerups fly to the cards, or null if there is no panel.
    static SceneObject* PowerupButton(const World& world);

    void Show() override;
    void Hide() override;
    void OnBackButtonPressed() override;

    // Called at the start and at the end of each burst of rewards. The box is visible from the start of the first burst
    // until shortly after the end of the last.
    void DoobersStarted();
    void DoobersFinished();
    void OnShowCountdownDuringIntro() { _uiActionReg->TriggerAction("show_countdown_timer"); }

protected:
    bool ManuallyAddBackHandler() const override { return true; } // the back button works only during a round

private:
    void OnDoobers() { DoobersStarted(); }
    void OnDaubPlaced();
    void OnHideRoom();
    void OnRoundStart(const ZidorRoundStartEvent&);
    void HideTreasureBox(float seconds);
    void SlideTreasureBox(Vec2 to, float seconds, Ease ease);
    void SetGettingDoobers(bool isGetting);

    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Subscriber _subscriber;
    int32_t _activeDoobersCount = 0;
    ActionSubscriber _actions;
};

// Announces an opponent's bingo, for example "Ann has a bingo!". The announcement is hidden until its timeline shows
// it.
class OpponentZidorCallSubPanel final : public Component {
public:
    static void Describe(DescriptionOf<OpponentZidorCallSubPanel>& type);

    Handle<TimelinePlayer> _callDirector;
    Ref<Timeline> _callAnimateTimeline;
    Handle<CanvasGroup> _group;
    std::string _callAudioEvent = "Play_ui_opponent_zidor";

    void Created() override;
    void Enabled() override;
    void Disabled() override;

private:
    void OnOpponentCalled(const Value& param);
    void OnStopped(const Ref<TimelinePlayer>&) { Finish(); }
    void Finish() { _actionRegistry->TryTriggerAction("opponent_call_animation_finished"); }

    Ref<UIActionRegistry> _actionRegistry;
    Ref<QzAudioManager> _audio;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
