#pragma once
// A state that loads behind the loading screen before it shows. It says how many steps that takes, and reports each.
//
//     class LobbyState final : public LoadingState {
//     protected:
//         int32_t NumberOfLoadSteps() const override { return 2; }
//         void Load() override {
//             FetchMap([this] { StepComplete(); });
//             FetchQuests([this] { StepComplete(); });      // the last step: its panels show
//         }
//         void InitAfterLoad() override { LoadingScreen()->Hide(); }
//     };
#include "runtime/time/Clock.h"
#include "screens/navigation/ILoadingScreen.h"
#include "screens/navigation/UIState.h"

#include <optional>

namespace Brackwen::Client {

class LoadingState : public UIState, public ILoadingState {
public:
    using UIState::UIState;

    int32_t NumberOfLoadSteps() const override { return 0; }
    int32_t NumberOfCompletedLoadSteps() const override { return _completedSteps; }
    bool Loaded() const override { return _isLoaded; }
    Ref<Object> OnEnterTransitionIntent() const override { return _isLoaded ? nullptr : TransitionIntent(); }

protected:
    virtual void Load() {}
    virtual void InitAfterLoad() {}

    void StepComplete();  // to be called once for each step
    void FinishLoading(); // for states that count their steps elsewhere

    ILoadingScreen* LoadingScreen() const; // null if the game has none

    void OnEnter(const Ref<Object>& intent) override;

private:
    int32_t _completedSteps = 0;
    bool _isLoaded = false;
    std::optional<TimeSpan> _started; // when loading began; empty if nothing is loading
};

} // namespace Brackwen::Client
