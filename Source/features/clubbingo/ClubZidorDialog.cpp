#include "features/clubbingo/ClubZidorDialog.h"

#include "core/injection/Container.h"
#include "screens/ui/messages/MessageBoxIntents.h"
#include "screens/ui/scene/Playables.h"

namespace Brackwen::Client {

static constexpr float cRestingScale = 1.46015f; // scale of the called ball before it flies
static constexpr float cFlyingScale = 0.8f;
static constexpr float cImpactSeconds = 0.4f;

void ClubZidorDialog::Describe(DescriptionOf<ClubZidorDialog>& type) {
    using Self = ClubZidorDialog;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ZidorCardRoot, FirstCell, CalledBall, ClubmateBall, BallPileTweenToLocation,
            BallCallDirector, BallSplashDirector, BlackoutDirector, ModeDirector, HideElements, CallBallsModeIntro,
            ClubmateCallModeIntro, TransitionToCallBallsMode)
    type.Injects(&Self::_actionRegistry, &Self::_simProvider, &Self::_audio, &Self::_ui);
}

static void SkipToEnd(const Handle<TimelinePlayer>& director) {
    if (!director) return;
    director->SetTime(director->Duration());
    director->Evaluate();
}

void ClubZidorDialog::Created() {
    if (CalledBall) _calledBallResetPos = CalledBall->Place.position;
    if (ClubmateBall) _clubmateBallResetPos = ClubmateBall->Place.position;
}

void ClubZidorDialog::Enabled() {
    Listen();
    PlayMode(HideElements);
    SkipToEnd(ModeDirector);
    _waitingForInitialFetch = true;
    _waitingForLoadingScreen =
        _ui.Lock()->StackPanelManager->IsPanelActive("GenericLoadingPanels/BallTransitionDialog");
    _actionRegistry->TryTriggerAction("club_zidor_shown");
}

void ClubZidorDialog::Listen() {
    using Self = ClubZidorDialog;
    const auto on = [&](const char* action, auto handler) { _actions.On(_actionRegistry, action, this, handler); };
    on("club_zidor_initial_fetch_complete", &Self::OnInitialFetchComplete);
    on("ball_loading_hide_complete", &Self::OnBallLoadingScreenHidden);
    on("club_zidor_call_ball_success", [](Self& self) { Restart(self.BallCallDirector); });
    on("club_zidor_fire_ball_at_cell", &Self::OnBallFired);
    on("club_zidor_fire_ball_at_cell_reset", &Self::OnBallFiredReset);
    on("club_zidor_daubed_guildmates_board", &Self::OnClubMateBoardDaubed);
    on("club_zidor_ball_missed", &Self::OnBallMissed);
    on("club_zidor_splash_ball_pile", &Self::SplashBallPile);
    on("club_zidor_board_shake", &Self::ShakeBoard);
    on("club_zidor_finished_resolving_clubmate_balls",
       [](Self& self) { self.PlayMode(self.TransitionToCallBallsMode); });
    on("club_zidor_week_end_skip_page_anim", [](Self& self) {
        if (self._currentEndWeekPageTimeline && self._currentEndWeekPageTimeline->IsPlaying())
            SkipToEnd(self._currentEndWeekPageTimeline);
    });
    on("club_zidor_week_end_finish", [](Self& self, const Value& mode) {
        self.PlayIntro(mode.Is<ClubZidorMode>() ? mode.As<ClubZidorMode>() : ClubZidorMode::CallBalls);
    });
    on("hide_club_zidor", &Self::OnLeaveClubZidor);
    on("club_zidor_tap_tip", &Self::OnTapTip);
    _subscriber.SubscribeGlobal(_simProvider->Sim()->EventDispatcher(), {this, &Self::OnBlackout});
}

void ClubZidorDialog::Disabled() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    ResetBalls();
    for (const auto& ball : {CalledBall, ClubmateBall}) // otherwise, a ball in flight would stay visible
        if (ball) ball->SetActive(false);
}

// The page starts once the club's game is loaded and the loading screen is hidden.

void ClubZidorDialog::OnInitialFetchComplete(const Value& mode) {
    if (mode.Is<ClubZidorMode>()) _startupMode = mode.As<ClubZidorMode>();
    _waitingForInitialFetch = false;
    BeginIfReady();
}

void ClubZidorDialog::OnBallLoadingScreenHidden() {
    if (std::exchange(_waitingForLoadingScreen, false)) BeginIfReady();
}

void ClubZidorDialog::BeginIfReady() {
    if (_waitingForInitialFetch || _waitingForLoadingScreen) return;
    if (_startupMode == ClubZidorMode::EndWeekFlow) return Trigger("club_zidor_week_end_start");
    _audio->PostEvent("Play_ui_club_zidor_start");
    PlayIntro(_startupMode);
}

void ClubZidorDialog::PlayIntro(ClubZidorMode mode) {
    PlayMode(mode == ClubZidorMode::ResolveClubmateBalls ? ClubmateCallModeIntro : CallBallsModeIntro);
}

void ClubZidorDialog::PlayMode(const Ref<Timeline>& timeline) {
    if (ModeDirector && timeline) ModeDirector->Play(timeline);
}

// Ends the running animations. The animation of a call skips to its end, and a splash returns to its start.
void ClubZidorDialog::OnLeaveClubZidor() {
    if (BallCallDirector && BallCallDirector->IsPlaying()) SkipToEnd(BallCallDirector);
    if (ModeDirector) ModeDirector->Stop();
    if (BallSplashDirector && BallSplashDirector->IsPlaying()) {
        BallSplashDirector->Stop();
        BallSplashDirector->Evaluate();
    }
    StopFlight();
}

void ClubZidorDialog::OnBlackout(const ClubZidorNotifyBlackOutEvent&) {
    if (_simProvider->Sim()->CanAccessAppReview()) Trigger("club_zidor_end_autocall");
    Restart(BlackoutDirector);
}

void ClubZidorDialog::OnTapTip() {
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = Translated("How to Play");
    tip->Message = Translated("1. Collect club bingo balls by playing bingo anywhere!\n"
                              " 2. Call the balls here to daub your club bingo board.\n"
                              " 3. Balls you call will help your clubmates - and they'll be helping you too!\n"
                              "4. Fill every square to earn massive rewards!");
    _ui.Lock()->StackPanelManager->ActivateTapTip("club_zidor_taptip", tip);
}

// Flying balls.

Vec2 ClubZidorDialog::GetCellByIndex(int32_t index) const {
    if (!FirstCell) return {};
    const Placement& first = FirstCell->Place;
    return {first.position.x + first.size.x * static_cast<float>(index / ClubZidorCard::CLUBCARD_HEIGHT),
            first.position.y - first.size.y * static_cast<float>(index % ClubZidorCard::CLUBCARD_HEIGHT)};
}

void ClubZidorDialog::StopFlight() {
    for (const TweenId tween : std::exchange(_flight, {})) GetWorld().Animations.Stop(tween);
}

void ClubZidorDialog::ResetBalls() {
    StopFlight();
    if (CalledBall) CalledBall->Place.position = _calledBallResetPos;
    if (ClubmateBall) ClubmateBall->Place.position = _clubmateBallResetPos;
}

// Moves the ball in an arc.
void ClubZidorDialog::Fly(SceneObject& ball, Vec2 to, float seconds) {
    ball.SetActive(true);
    Tween across = Toward(
        ball, [](SceneObject& o) -> float& { return o.Place.position.x; }, to.x, seconds);
    Tween down = Toward(
        ball, [](SceneObject& o) -> float& { return o.Place.position.y; }, to.y, seconds);
    down.ease = Ease::QuadraticIn;
    for (Tween* tween : {&across, &down}) _flight.push_back(GetWorld().Animations.Start(std::move(*tween)));
    _flight.push_back(
        GetWorld().Animations.Start(Toward(ball, &Placement::scale, {cFlyingScale, cFlyingScale}, seconds)));
}

void ClubZidorDialog::OnBallFired(const Value& cell) {
    ResetBalls();
    if (!cell.Is<int32_t>() || !CalledBall) return;
    CalledBall->Place.scale = {cRestingScale, cRestingScale};
    Fly(*CalledBall, GetCellByIndex(cell.As<int32_t>()), 0.25f);
}

void ClubZidorDialog::OnBallFiredReset() {
    ResetBalls();
    if (CalledBall) {
        CalledBall->Place.scale = {cRestingScale, cRestingScale};
        CalledBall->SetActive(false);
    }
    if (ClubmateBall) ClubmateBall->SetActive(false);
    ShakeBoard(false);
}

// Sends the ball on to the clubmates, from the cell that it has hit or from the place where it was called.
void ClubZidorDialog::OnClubMateBoardDaubed(const Value& cell) {
    const bool hasHit = cell.Is<int32_t>();
    const Handle<SceneObject>& ball = hasHit ? ClubmateBall : CalledBall;
    if (!ball || !BallPileTweenToLocation) return;
    const float scale = hasHit ? cFlyingScale : cRestingScale;
    ball->Place.position = hasHit ? GetCellByIndex(cell.As<int32_t>()) : _clubmateBallResetPos;
    ball->Place.scale = {scale, scale};
    Fly(*ball, BallPileTweenToLocation->Place.position, 0.5f);
}

void ClubZidorDialog::OnBallMissed() {
    if (!CalledBall) return;
    CalledBall->SetActive(true);
    CalledBall->Place.position = _calledBallResetPos;
    CalledBall->Place.scale = {cRestingScale, cRestingScale};
}

void ClubZidorDialog::SplashBallPile() {
    if (!BallSplashDirector) return;
    Restart(BallSplashDirector);
    for (const auto& ball : {CalledBall, ClubmateBall})
        if (ball) ball->SetActive(false);
    _audio->PostEvent("Play_ui_doober_zidor_ball");
    _audio->PostEvent("Play_ui_club_zidor_ball_pile");
}

// A clubmate's ball shakes the card slightly. A meteor or the player's own ball shakes it more, and also rotates it.
void ClubZidorDialog::ShakeBoard(const Value& isClubmatesBall) {
    if (!ZidorCardRoot) return;
    SceneObject& card = *ZidorCardRoot;
    GetWorld().Animations.Stop(card);
    card.Place.position = {};
    card.Place.turn = {};
    const bool isStrong = isClubmatesBall.Is<bool>() && !isClubmatesBall.As<bool>();
    const ShakeForm push{.vibrato = 10, .randomness = isStrong ? 50.0f : 10.0f};
    GetWorld().Animations.Start(
        Shake(card, &Placement::position, Vec2{0, isStrong ? 10.0f : 5.0f}, cImpactSeconds, push));
    if (isStrong)
        GetWorld().Animations.Start(
            Shake(card, &Placement::turn, Vec3{0, 0, 5}, cImpactSeconds, {.vibrato = 10, .randomness = 10}));
}

void ClubZidorEndWeekFlowPage::Describe(DescriptionOf<ClubZidorEndWeekFlowPage>& type) {
    type.Base<Component>();
    type.Constructor<>();
}

void ClubZidorEndWeekFlowPage::Enabled() {
    if (auto* dialog = Owner().GetAbove<ClubZidorDialog>())
        dialog->SetCurrentEndWeekPageTimeline(Owner().Get<TimelinePlayer>());
}

} // namespace Brackwen::Client
