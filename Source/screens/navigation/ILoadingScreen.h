#pragma once
// Interfaces through which loading states and the loading screen communicate.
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
    virtual Ref<Object> OnEnterTransitionIntent() const = 0; // null once loading has finished
};

class ILoadingScreen {
public:
    virtual ~ILoadingScreen() = default;
    virtual void Show(const Ref<ILoadingState>& state) = 0; // may be called while the screen is already visible
    virtual void Hide() = 0;
    virtual void ShowUnsupportedClientPopup() = 0;
    // Shows or hides the spinning chip that indicates waiting, after `delay` seconds.
    virtual void SetRotateChipActive(bool isActive, float delay) = 0;
};

} // namespace Brackwen::Client
