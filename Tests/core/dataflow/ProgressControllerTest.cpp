#include "core/dataflow/ProgressController.h"

#include <cmath>
#include <thread>

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Dataflow;
using testing::ElementsAre;

namespace {

struct Screen : Object, ILoadingScreenManager {
    std::function<void(float)> ReleaseProgressBarToExternal() override {
        if (!isShown) return {};
        return [this](float part) { progress = part; };
    }
    std::function<void()> ReleaseDisplayTextToExternal() override {
        return [this] { ++refreshed; };
    }
    void ResumeProgressBar() override { progress = -1; }
    bool isShown = false;
    float progress = 0;
    int32_t refreshed = 0;
};

struct Listener : Object {
    void OnSteps() { ++changes; }
    void OnAmount(int32_t amount) { sum += amount; }
    int32_t changes = 0;
    int64_t sum = 0;
};

TEST(ProgressController, ShouldRetryFallsBackToConfirmExitThenExit) {
    const Ref<ProgressController> progress = New<ProgressController>();
    EXPECT_EQ(MessageOf(progress->ShouldRetry({}, {}).Failure()), "no exit action provided");
    int32_t exits = 0;
    progress->SetExit([&exits] { ++exits; });
    EXPECT_FALSE(progress->ShouldRetry({}, {}).Result());
    EXPECT_EQ(exits, 1);

    std::string asked;
    progress->SetConfirmExit([&](const Ref<LocalizedString>& title, const Ref<LocalizedString>&) -> Task<> {
        asked = TextOf(title);
        co_return;
    });
    EXPECT_FALSE(progress->ShouldRetry(LocalizedString::CreateInvalid("Oh no"), {}).Result());
    EXPECT_EQ(asked, "Oh no");
    EXPECT_EQ(exits, 1);
    progress->SetShouldRetry([self = WeakRef<ProgressController>(progress)](auto, auto) -> Task<bool> {
        self.Lock()->SetShouldRetry({}); // a function may be replaced while it is running
        co_return self.IsAlive();
    });
    EXPECT_TRUE(progress->ShouldRetry({}, {}).Result());
    EXPECT_FALSE(progress->ShouldRetry({}, {}).Result());
}

TEST(ProgressController, ControlsTheLoadingScreenWhileItExists) {
    const Ref<ProgressController> progress = New<ProgressController>();
    progress->ReleaseProgressBarToExternal()(0.5f);
    EXPECT_FALSE(progress->ReleaseDisplayTextToExternal());
    progress->ResumeProgressBar();

    Ref<Screen> screen = New<Screen>();
    progress->SetLoadingScreen(screen);
    progress->ReleaseProgressBarToExternal()(0.5f); // ignored, because the loading screen isn't shown yet
    screen->isShown = true;
    progress->ReleaseProgressBarToExternal()(0.25f);
    progress->ReleaseDisplayTextToExternal()();
    EXPECT_EQ(screen->progress, 0.25f);
    EXPECT_EQ(screen->refreshed, 1);
    progress->ResumeProgressBar();
    EXPECT_EQ(screen->progress, -1);
    screen = nullptr;
    EXPECT_FALSE(progress->LoadingScreen());
}

TEST(ProgressController, TracksActiveStepsAndTheirProgress) {
    const Ref<ProgressController> progress = New<ProgressController>();
    const Ref<Listener> listener = New<Listener>();
    progress->AddOnChangeCallback({listener, &Listener::OnSteps});
    EXPECT_EQ(progress->AddStep({}, 4), 0);
    EXPECT_EQ(progress->AddStep({}, 0), 1);
    progress->RemoveStep(0);
    EXPECT_THROW(progress->IncrementStepProgress(0, 1), ArgumentOutOfRangeException);
    EXPECT_EQ(progress->AddStep({}, 4), 0);
    EXPECT_EQ(listener->changes, 4);
    for (int32_t id : {-1, 2}) EXPECT_THROW(progress->RemoveStep(id), ArgumentOutOfRangeException);
    EXPECT_EQ(listener->changes, 4);

    const std::vector<Ref<ProgressController::Step>> steps = progress->ActiveSteps();
    EXPECT_TRUE(std::isnan(steps[1]->Progress()));
    steps[0]->AddOnChangeCallback({listener, &Listener::OnAmount});
    auto increment = [&] {
        for (int32_t i = 0; i < 1000; ++i) progress->IncrementStepProgress(0, 1);
    };
    std::thread other(increment);
    increment();
    other.join();
    EXPECT_EQ(steps[0]->Progress(), 500);
    EXPECT_EQ(listener->sum, 2001 * 1000); // 1 + 2 + … + 2000: each call received a different amount
}

} // namespace
