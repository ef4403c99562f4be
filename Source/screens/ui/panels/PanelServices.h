#pragma once
// Optional services that panels get from other parts of the client through the container.
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <string>
#include <vector>

namespace Brackwen::Client {

// Receives reports of what the player opens, closes and taps.
class IUITelemetry {
public:
    virtual ~IUITelemetry() = default;
    virtual void ActivePanelScreenTransition(const std::string& previousPanelId, const std::string& nextPanelId) {}
    virtual void ScreenTransition(const std::string& previousPanelId, const std::string& nextPanelId) {}
    virtual void ScreenTransitionWithSubstate(const std::string& nextPanelId, const std::string& substateId) {}
    // `dataKeyRoots` has the first name of each data key in the button's ActionParams.
    virtual void ButtonTap(const std::string& buttonId, const std::string& actionName,
                           const std::vector<std::string>& dataKeyRoots = {}) {}
    // Reports the interaction immediately. The calls above are collected and reported together after a touch.
    virtual void EmitUIInteractionEvent(const std::string& buttonId, const std::string& actionName) {}
    virtual void TouchCoord(float x, float y) {} // called each frame while a finger is down; 0 to 1 across the screen
};

// Creates sets of resources that replace the usual ones on the lobby's HUD while a panel is open.
class IHUDResourceSets {
public:
    virtual ~IHUDResourceSets() = default;
    virtual Ref<Object>
    CreateResourceSet(const std::vector<int32_t>& resourceProtoIds) = 0; // null while there is no player
};

// Lets a running tutorial disable the device's back button.
class IBackButtonGuard {
public:
    virtual ~IBackButtonGuard() = default;
    virtual bool AllowHardwareBackButton() = 0;
};

// Tells whether a tutorial is showing its overlay or moving something. During that time, the player mustn't be sent to
// another screen.
class ITutorialState {
public:
    virtual ~ITutorialState() = default;
    virtual bool IsBusy() const = 0;
};

} // namespace Brackwen::Client
