#pragma once
// A loading screen that can temporarily hand over control of its progress bar and text.
//
//     std::function<void(float)> setProgress = screen->ReleaseProgressBarToExternal();
//     std::function<void()> refreshText = screen->ReleaseDisplayTextToExternal();
//     setProgress(0.5f);
//     if (refreshText) refreshText();
//     screen->ResumeProgressBar();
#include <functional>

namespace Qz::Core::Dataflow {

class ILoadingScreenManager {
public:
    virtual ~ILoadingScreenManager() = default;
    virtual std::function<void(float)> ReleaseProgressBarToExternal() = 0; // the function takes the progress, 0 to 1
    virtual std::function<void()> ReleaseDisplayTextToExternal() = 0;
    virtual void ResumeProgressBar() = 0;
};

} // namespace Qz::Core::Dataflow
