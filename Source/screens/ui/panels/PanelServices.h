#pragma once
// The services that panels need from other parts of the client. They come from the container; panels do without those
// that are missing there.
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <string>
#include <vector>

namespace Brackwen::Client {

// Is told what the player opens, closes and taps.
class IUITelemetry {
public:
    virtual ~IUITelemetry() = default;
    virtual void ActivePanelScreenTransition(const std::string& previousPanelId, const std::string& nextPanelId) {}
    virtual void ScreenTransition(const std::string& previousPanelId, const std::string& nextPanelId) {}
    virtual void ScreenTransitionWithSubstate(const std::string& nextPanelId, const std::string& substateId) {}
    // `dataKeyRoots` has the first name of each data key in the button's ActionParams.
    virtual void ButtonTap(const std::string& buttonId, const std::string& actionName,
                           const std::vector<std::string>& dataKeyRoots = {}) {}
    // Reported immediately. The calls above are collected, and reported together after a touch.
    virtual void EmitUIInteractionEvent(const std::string& buttonId, const std::string& actionName) {}
    virtual void TouchCoord(float x, float y) {} // each frame while a finger is down: its position, from 0 to 1
};

// Creates the resources that the lobby's HUD shows instead of the usual ones while a panel is open.
class IHUDResourceSets {
public:
    virtual ~IHUDResourceSets() = default;
    virtual Ref<Object> Make(const std::vector<int32_t>& resourceProtoIds) = 0; // null while there is no player
};

// A running tutorial may want the back button for itself.
class IBackButtonGuard {
public:
    virtual ~IBackButtonGuard() = default;
    virtual bool AllowHardwareBackButton() = 0;
};

// While a tutorial shows its overlay or moves something, the player mustn't be led elsewhere.
class ITutorialState {
public:
    virtual ~ITutorialState() = default;
    virtual bool IsBusy() const = 0;
};

} // namespace Brackwen::Client
