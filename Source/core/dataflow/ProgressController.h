#pragma once
// A ProgressController is shared by the steps of an operation that the player waits for. It holds the callbacks that
// ask the player what to do after a failure, the loading screen, and the list of active steps.
//
//     Ref<ProgressController> progress = New<ProgressController>();
//     progress->SetShouldRetry([popups](auto title, auto message) { return popups->AskForRetry(title, message); });
//     progress->SetExit([] { Quit(); });
//     progress->SetLoadingScreen(ui);                                   // keeps only a weak reference
//
//     while (!co_await TryDownload())                                   // in a step
//         if (!co_await progress->ShouldRetry(title, message)) co_return;
//
// If ShouldRetry isn't set, ConfirmExit is called instead. If ConfirmExit isn't set, Exit is called. If Exit isn't set
// either, an exception is thrown.
#include "core/dataflow/ILoadingScreenManager.h"
#include "core/localization/LocalizedString.h"
#include "core/utilities/IQzBindable.h"
#include "runtime/tasks/Task.h"

#include <mutex>

namespace Qz::Core::Dataflow {

class ProgressController : public Object, public IQzBindable, public ILoadingScreenManager {
public:
    using Text = Ref<LocalizedString>;

    // Set the callbacks for failures. An empty function restores the default.
    void SetShouldRetry(std::function<Task<bool>(Text title, Text message)> shouldRetry);
    void SetConfirmExit(std::function<Task<>(Text title, Text message)> confirmExit);
    void SetExit(std::function<void()> exit);

    Task<bool> ShouldRetry(Text title, Text message);
    Task<> ConfirmExit(Text title, Text message);
    void Exit();

    Ref<ILoadingScreenManager> LoadingScreen() const noexcept { return _loadingScreen.Lock(); }
    void SetLoadingScreen(const WeakRef<ILoadingScreenManager>& loadingScreen) { _loadingScreen = loadingScreen; }
    // Without a loading screen, ReleaseProgressBarToExternal returns a function that does nothing, and
    // ReleaseDisplayTextToExternal returns an empty one.
    std::function<void(float)> ReleaseProgressBarToExternal() override;
    std::function<void()> ReleaseDisplayTextToExternal() override;
    void ResumeProgressBar() override;

    // Work whose progress is shown to the player. Any thread may add, remove and increment steps. Callbacks run on the
    // thread that makes the change.
    class Step : public Object, public IQzBindableOf<int32_t> {
    public:
        Step(Text text, int32_t total) : UserFacingText(std::move(text)), Total(total) {}

        const Text UserFacingText;
        const int32_t Total;
        int32_t CurrentProgressAmount() const noexcept { return _progressAmount; }
        float Progress() const noexcept { return static_cast<float>(_progressAmount) / static_cast<float>(Total); }

        void AddOnChangeCallback(const WeakAction<int32_t>& callback, const Ref<WeakToken>& removalToken = {}) override;
        void IncrementProgressAmount(int32_t amount);

    private:
        std::atomic<int32_t> _progressAmount = 0;
        std::recursive_mutex _eventLock;
        WeakEvent<int32_t> _onProgressAmountChanged;
    };

    // Adds a step and returns its id, which is the lowest one available.
    int32_t AddStep(Text userFacingStepText, int32_t totalProgressCount);
    // RemoveStep and IncrementStepProgress throw ArgumentOutOfRangeException for an id that no step ever had.
    void RemoveStep(int32_t stepID);                            // may be called again for a removed step
    void IncrementStepProgress(int32_t stepID, int32_t amount); // also throws if the step was removed
    std::vector<Ref<Step>> ActiveSteps() const;                 // indexed by id; null if the step was removed
    // The callback is called whenever a step is added or removed.
    void AddOnChangeCallback(const WeakAction<>& callback, const Ref<WeakToken>& removalToken = {}) override;

private:
    Ref<Step>& StepAt(int32_t stepID); // null if the step was removed
    void NotifyStepsChanged();

    std::function<Task<bool>(Text, Text)> _shouldRetry;
    std::function<Task<>(Text, Text)> _confirmExit;
    std::function<void()> _exit;
    WeakRef<ILoadingScreenManager> _loadingScreen;

    mutable std::mutex _stepsLock;
    std::vector<Ref<Step>> _activeSteps;
    std::recursive_mutex _eventLock;
    WeakEvent<> _onStepsChanged;
};

} // namespace Qz::Core::Dataflow
