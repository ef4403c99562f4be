#pragma once
// The interfaces through which a loading state and the loading screen use each other.
//
//     if (ILoadingScreen* screen = LoadingScreen()) screen->Show(RefTo<ILoadingState>(this));
#include "content/Names.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Client {

class ILoadingState {
public:
    virtual ~ILoadingState() = default;
    virtual int32_t NumberOfLoadSteps() const = 0;
    virtual int32_t NumberOfCompletedLoadSteps() const = 0;
    virtual bool Loaded() const = 0;
    virtual Ref<Object> OnEnterTransitionIntent() const = 0; // null once it has loaded
};

class ILoadingScreen {
public:
    virtual ~ILoadingScreen() = default;
    virtual void Show(const Ref<ILoadingState>& state) = 0; // also called while it is shown for another state
    virtual void Hide() = 0;
    virtual void ShowUnsupportedClientPopup() = 0;
    virtual void SetRotateChipActive(bool isActive, float delay) = 0; // the chip turns during waits; delay in seconds
};

} // namespace Brackwen::Client
