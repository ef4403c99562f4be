#include "core/dataflow/ProgressController.h"

namespace Qz::Core::Dataflow {

void ProgressController::SetShouldRetry(std::function<Task<bool>(Text, Text)> shouldRetry) {
    _shouldRetry = std::move(shouldRetry);
}
void ProgressController::SetConfirmExit(std::function<Task<>(Text, Text)> confirmExit) {
    _confirmExit = std::move(confirmExit);
}
void ProgressController::SetExit(std::function<void()> exit) { _exit = std::move(exit); }

// ShouldRetry and ConfirmExit copy their function before they await it, because it may be replaced in the meantime.
Task<bool> ProgressController::ShouldRetry(Text title, Text message) {
    if (const auto ask = _shouldRetry) co_return co_await ask(title, message);
    co_await ConfirmExit(title, message);
    co_return false;
}

Task<> ProgressController::ConfirmExit(Text title, Text message) {
    if (const auto ask = _confirmExit)
        co_await ask(title, message);
    else
        Exit();
}

void ProgressController::Exit() {
    if (!_exit) throw Exception("no exit action provided");
    _exit();
}

std::function<void(float)> ProgressController::ReleaseProgressBarToExternal() {
    const Ref<ILoadingScreenManager> screen = LoadingScreen();
    std::function<void(float)> setProgress;
    if (screen) setProgress = screen->ReleaseProgressBarToExternal();
    return setProgress ? setProgress : [](float) {};
}

std::function<void()> ProgressController::ReleaseDisplayTextToExternal() {
    const Ref<ILoadingScreenManager> screen = LoadingScreen();
    return screen ? screen->ReleaseDisplayTextToExternal() : nullptr;
}

void ProgressController::ResumeProgressBar() {
    if (const Ref<ILoadingScreenManager> screen = LoadingScreen()) screen->ResumeProgressBar();
}

int32_t ProgressController::AddStep(Text userFacingStepText, int32_t totalProgressCount) {
    const Ref<Step> step = New<Step>(std::move(userFacingStepText), totalProgressCount);
    int32_t id = 0;
    {
        std::lock_guard guard(_stepsLock);
        while (id < static_cast<int32_t>(_activeSteps.size()) && _activeSteps[id]) ++id;
        if (id == static_cast<int32_t>(_activeSteps.size())) _activeSteps.emplace_back();
        _activeSteps[id] = step;
    }
    NotifyStepsChanged();
    return id;
}

void ProgressController::RemoveStep(int32_t stepID) {
    Ref<Step> removed;
    {
        std::lock_guard guard(_stepsLock);
        removed = std::exchange(StepAt(stepID), nullptr);
    }
    NotifyStepsChanged();
}

void ProgressController::IncrementStepProgress(int32_t stepID, int32_t amount) {
    std::unique_lock guard(_stepsLock);
    const Ref<Step> step = StepAt(stepID);
    guard.unlock();
    if (!step) throw ArgumentOutOfRangeException("stepID");
    step->IncrementProgressAmount(amount);
}

Ref<ProgressController::Step>& ProgressController::StepAt(int32_t stepID) {
    if (stepID < 0 || stepID >= static_cast<int32_t>(_activeSteps.size())) throw ArgumentOutOfRangeException("stepID");
    return _activeSteps[stepID];
}

std::vector<Ref<ProgressController::Step>> ProgressController::ActiveSteps() const {
    std::lock_guard guard(_stepsLock);
    return _activeSteps;
}

void ProgressController::AddOnChangeCallback(const WeakAction<>& callback, const Ref<WeakToken>& removalToken) {
    std::lock_guard guard(_eventLock);
    _onStepsChanged.Add(callback, removalToken);
}

void ProgressController::NotifyStepsChanged() {
    std::lock_guard guard(_eventLock);
    _onStepsChanged.Invoke();
}

void ProgressController::Step::AddOnChangeCallback(const WeakAction<int32_t>& callback,
                                                   const Ref<WeakToken>& removalToken) {
    std::lock_guard guard(_eventLock);
    _onProgressAmountChanged.Add(callback, removalToken);
}

void ProgressController::Step::IncrementProgressAmount(int32_t amount) {
    const int32_t newAmount = _progressAmount += amount;
    std::lock_guard guard(_eventLock);
    _onProgressAmountChanged.Invoke(newAmount);
}

} // namespace Qz::Core::Dataflow
