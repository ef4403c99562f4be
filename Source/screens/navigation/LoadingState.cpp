#include "screens/navigation/LoadingState.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

static constexpr const char* cChannel = "Loading";

ILoadingScreen* LoadingState::LoadingScreen() const { return dynamic_cast<ILoadingScreen*>(UI().LoadingScreen.Get()); }

void LoadingState::OnEnter(const Ref<Object>&) {
    _completedSteps = 0;
    _isLoaded = false;
    QzLogger::LogNormal(cChannel, "{0}: Begin Loading, number of load steps is {1}.", GetType().Name(),
                        NumberOfLoadSteps());
    if (NumberOfLoadSteps() < 1) return FinishLoading();
    _started = Services()->Resolve<IClock>()->Elapsed();
    if (ILoadingScreen* screen = LoadingScreen()) screen->Show(RefTo<ILoadingState>(this));
    Load();
}

void LoadingState::StepComplete() {
    ++_completedSteps;
    QzLogger::LogNormal(cChannel, "{0}: StepComplete, {1} / {2} steps completed.", GetType().Name(), _completedSteps,
                        NumberOfLoadSteps());
    if (NumberOfCompletedLoadSteps() >= NumberOfLoadSteps()) FinishLoading();
}

void LoadingState::FinishLoading() {
    QzLogger::LogNormal(cChannel, "{0}.FinishLoading", GetType().Name());
    if (const auto started = std::exchange(_started, std::nullopt))
        QzLogger::LogNormal(
            cChannel, "Loading {0} took {1} ms.", GetType().Name(),
            static_cast<int64_t>((Services()->Resolve<IClock>()->Elapsed() - *started).TotalMilliseconds()));
    InitAfterLoad();
    UIState::OnEnter(TransitionIntent());
    _isLoaded = true;
}

} // namespace Brackwen::Client
