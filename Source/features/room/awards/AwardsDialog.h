#pragma once
// The dialog after a round. Its steps show the best players, the wallet that collects the chips, all rewards, and the
// button that closes the dialog. A tap ends the current step.
//
//     {"type": "AwardsDialog", "_leaderboardDirector": "Leaderboard:TimelinePlayer",
//      "_awardSummaryDirector": "Rewards:TimelinePlayer", "_cameraShakeRoot": "Card"}
//
// Both TimelinePlayers need a PlayableDirectorReporter: a step ends when its timeline stops. AwardsDataProvider.h shows
// how the dialog is opened.
#include "engine/animation/TimelinePlayer.h"
#include "features/awards/AwardsDataProvider.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"

namespace Brackwen::Client {

class AwardsDialog final : public BrackwenStackedPanel, public IBackHandler {
public:
    enum class AwardState : int32_t { Start, Leaderboard, WalletAnimation, RewardOverview, End };

    static void Describe(DescriptionOf<AwardsDialog>& type);

    Handle<TimelinePlayer> _leaderboardDirector, _awardSummaryDirector;
    Handle<SceneObject> _cameraShakeRoot;
    float _cameraShakeDuration = 0.9f, _cameraShakeAmount = 12;

    AwardState CurrentState() const noexcept { return _currentState; }

    void Created() override;
    bool Initialize() override;
    void Show() override;
    void Hide() override;
    void Update() override;
    void OnBackButtonPressed() override {} // players have to see the awards

    // Called by the template's timelines and buttons.
    void OnAwardsContinue() { SkipStep(); }
    void OnSignalShowLeaderboard();
    void OnSignalWalletFinish() { Advance(); }
    void OnAwardsCameraShake();
    void OnCloseAwardsDialog() { CloseWithoutAction(); }
    void OnTopChipWinnersClose() { _uiActionReg->TryTriggerAction("top_chip_winners_close"); }

private:
    void OnSkip() { SkipStep(); }
    void OnDirectorStopped(const Ref<TimelinePlayer>& director);
    void OnCameraShake() { OnAwardsCameraShake(); }
    void OnWalletFinish();
    void OnClose() { CloseWithoutAction(); }

    void Advance();
    void BeginWallet();
    void SkipStep();
    TimelinePlayer* StepDirector() const; // null if the step has none
    Ref<AwardsDataProvider> Awards() const { return GetDataProvider<AwardsDataProvider>(); }

    AwardState _currentState = AwardState::Start;
    bool _hasDirectorStopped = false; // since the last Update(); the timeline may be playing again
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
