#pragma once
// The club bingo page of the clubs' screen, with the player's card and the ball that is being called. Actions start the
// page's animations (see the list in ClubZidorDialog.cpp), and its timelines trigger the actions for the next steps.
//
//     {"type": "ClubZidorDialog", "ZidorCardRoot": "Card/Body", "FirstCell": "Card/Body/FirstCell", …}
//
// CalledBall, ClubmateBall, FirstCell and BallPileTweenToLocation must have the same parent and the same anchors.
#include "engine/animation/TimelinePlayer.h"
#include "features/clubbingo/ClubZidorManager.h"
#include "features/room/hud/BallTray.h"
#include "screens/EngineNames.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {

class ClubZidorDialog final : public Component {
public:
    static void Describe(DescriptionOf<ClubZidorDialog>& type);

    Handle<SceneObject> ZidorCardRoot, FirstCell; // FirstCell's size includes the gap between cells
    Handle<SceneObject> CalledBall, ClubmateBall, BallPileTweenToLocation;
    Handle<TimelinePlayer> BallCallDirector, BallSplashDirector, BlackoutDirector;
    Handle<TimelinePlayer> ModeDirector; // plays one of the following timelines
    Ref<Timeline> HideElements;          // resets everything to its state before the intro
    Ref<Timeline> CallBallsModeIntro, ClubmateCallModeIntro;
    Ref<Timeline> TransitionToCallBallsMode; // from the clubmates' balls to the player's own

    void SetCurrentEndWeekPageTimeline(TimelinePlayer* pageTimeline) { _currentEndWeekPageTimeline = pageTimeline; }

    void Created() override;
    void Enabled() override;
    void Disabled() override;

private:
    void Listen();
    void Trigger(const char* action) { _actionRegistry->TryTriggerAction(action); }
    Vec2 GetCellByIndex(int32_t index) const; // position of a ball that covers the cell

    void OnInitialFetchComplete(const Value& mode);
    void OnBallLoadingScreenHidden();
    void BeginIfReady();
    void PlayIntro(ClubZidorMode mode);
    void PlayMode(const Ref<Timeline>& timeline);
    void OnLeaveClubZidor();
    void OnBlackout(const ClubZidorNotifyBlackOutEvent&);
    void OnTapTip();

    void OnBallFired(const Value& cell);
    void OnBallFiredReset();
    void OnClubMateBoardDaubed(const Value& cell);
    void OnBallMissed();
    void SplashBallPile();
    void ShakeBoard(const Value& isClubmatesBall);

    void ResetBalls();
    void StopFlight();
    void Fly(SceneObject& ball, Vec2 to, float seconds);

    Ref<UIActionRegistry> _actionRegistry;
    Ref<ISimulationProvider<MetaSimulation>> _simProvider;
    Ref<QzAudioManager> _audio;
    WeakRef<UIManager> _ui;

    Vec2 _calledBallResetPos, _clubmateBallResetPos;
    std::vector<TweenId> _flight;
    bool _waitingForLoadingScreen = true, _waitingForInitialFetch = true;
    ClubZidorMode _startupMode = ClubZidorMode::CallBalls;
    Handle<TimelinePlayer> _currentEndWeekPageTimeline;
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

// A page of the weekly summary. Its timeline must be on the same object.
class ClubZidorEndWeekFlowPage final : public Component {
public:
    static void Describe(DescriptionOf<ClubZidorEndWeekFlowPage>& type);
    void Enabled() override;
};

// A ball in the tray that a clubmate has called. It flies to the player's card, or bursts.
class ClubZidorBallTemplate final : public BallTemplate {
public:
    static void Describe(DescriptionOf<ClubZidorBallTemplate>& type);

    Ref<SceneObject> BallExplodeVFXTemplate_B, BallExplodeVFXTemplate_I, BallExplodeVFXTemplate_N,
        BallExplodeVFXTemplate_G, BallExplodeVFXTemplate_O; // explosion effects by column

    void SetData(const BallTemplateData& ball) override;
    void Created() override;
    void Destroyed() override { _actions.UnsubscribeAll(); }

private:
    void SetAnimationTrigger(const char* trigger);
    void EmitDoober(const ClubZidorEmitBallDooberParam& doober);
    void Explode();

    Ref<UIActionRegistry> _actionRegistry;
    WeakRef<UIManager> _ui;
    Ref<SceneObject> _ballExplodeVFX;
    int32_t _ballIndex = -1;
    std::string _ballSpriteId;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
