#pragma once
// A ProgressController is shared by the steps of an operation that the player waits for. It has the questions to ask
// when something fails, the loading screen, and the list of active steps.
//
//     Ref<ProgressController> progress = New<ProgressController>();
//     progress->SetShouldRetry([popups](auto title, auto message) { return popups->AskForRetry(title, message); });
//     progress->SetExit([] { Quit(); });
//     progress->SetLoadingScreen(ui);                                   // keeps only a weak reference
//
//     while (!co_await TryDownload())                                   // in a step
//         if (!co_await progress->ShouldRetry(title, message)) co_return;
//
// If ShouldRetry isn't set, ConfirmExit is called instead, and if that isn't set, Exit. If Exit isn't set either, it
// throws.
#include "core/dataflow/ILoadingScreenManager.h"
#include "core/localization/LocalizedString.h"
#include "core/utilities/IQzBindable.h"
#include "runtime/tasks/Task.h"

#include <mutex>

namespace Qz::Core::Dataflow {

class ProgressController : public Object, public IQzBindable, public ILoadingScreenManager {
public:
    using Text = Ref<LocalizedString>;

    // These set what happens when something goes wrong. An empty function restores the default.
    void SetShouldRetry(std::function<Task<bool>(Text title, Text message)> shouldRetry);
    void SetConfirmExit(std::function<Task<>(Text title, Text message)> confirmExit);
    void SetExit(std::function<void()> exit);

    Task<bool> ShouldRetry(Text title, Text message);
    Task<> ConfirmExit(Text title, Text message);
    void Exit();

    Ref<ILoadingScreenManager> LoadingScreen() const noexcept { return _loadingScreen.Lock(); }
    void SetLoadingScreen(const WeakRef<ILoadingScreenManager>& loadingScreen) { _loadingScreen = loadingScreen; }
    // Without a loading screen the first returns a function that does nothing, and the second an empty std::function.
    std::function<void(float)> ReleaseProgressBarToExternal() override;
    std::function<void()> ReleaseDisplayTextToExternal() override;
    void ResumeProgressBar() override;

    // A piece of work that is shown to the player while it is under way. Any thread may add, remove and increment
    // steps; callbacks run on that thread.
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

    // Returns the step's id: the lowest that is free.
    int32_t AddStep(Text userFacingStepText, int32_t totalProgressCount);
    // These two throw ArgumentOutOfRangeException for an id that no step ever had.
    void RemoveStep(int32_t stepID);                            // does nothing if it was removed already
    void IncrementStepProgress(int32_t stepID, int32_t amount); // also throws if the step was removed
    std::vector<Ref<Step>> ActiveSteps() const;                 // indexed by id; null if the step was removed
    // Called when a step comes or goes.
    void AddOnChangeCallback(const WeakAction<>& callback, const Ref<WeakToken>& removalToken = {}) override;

private:
    Ref<Step>& StepAt(int32_t stepID); // null if it was removed
    void ReportSteps();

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
