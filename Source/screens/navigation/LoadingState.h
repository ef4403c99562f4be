#pragma once
// A state that loads while the loading screen is shown. It declares its number of loading steps and reports each
// completed step.
//
//     class LobbyState final : public LoadingState {
//     protected:
//         int32_t NumberOfLoadSteps() const override { return 2; }
//         void Load() override {
//             FetchMap([this] { StepComplete(); });
//             FetchQuests([this] { StepComplete(); });      // the panels appear after the last step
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

    void StepComplete();  // must be called once for each step
    void FinishLoading(); // called directly by states that don't use StepComplete()

    ILoadingScreen* LoadingScreen() const; // null if the client has no loading screen

    void OnEnter(const Ref<Object>& intent) override;

private:
    int32_t _completedSteps = 0;
    bool _isLoaded = false;
    std::optional<TimeSpan> _started; // when loading began; empty if nothing is loading
};

} // namespace Brackwen::Client
