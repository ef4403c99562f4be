#pragma once
// The awards dialog, shown after a round. Its steps are the leaderboard, the wallet animation, the overview of the
// rewards, and the button that closes the dialog. A tap skips the current step.
//
//     {"type": "AwardsDialog", "_leaderboardDirector": "Leaderboard:TimelinePlayer",
//      "_awardSummaryDirector": "Rewards:TimelinePlayer", "_cameraShakeRoot": "Card"}
//
// Both TimelinePlayers need a PlayableDirectorReporter, because a step ends when its timeline stops. See
// AwardsDataProvider.h for how to open the dialog.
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
    void OnBackButtonPressed() override {} // the back button doesn't skip the awards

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
    void StartWalletAnimation();
    void SkipStep();
    TimelinePlayer* StepDirector() const; // null if the current step has no timeline
    Ref<AwardsDataProvider> Awards() const { return GetDataProvider<AwardsDataProvider>(); }

    AwardState _currentState = AwardState::Start;
    bool _hasDirectorStopped = false; // since the last Update(); the timeline may have been restarted
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
