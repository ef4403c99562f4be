#pragma once
// What panels ask of other parts of the client. Each is a service of the container; where there is none, panels do
// without.
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <string>
#include <vector>

namespace Brackwen::Client {

// Hears what the player opens and closes.
class IUITelemetry {
public:
    virtual ~IUITelemetry() = default;
    virtual void ActivePanelScreenTransition(const std::string& previousPanelId, const std::string& nextPanelId) {}
    virtual void ScreenTransition(const std::string& previousPanelId, const std::string& nextPanelId) {}
    virtual void ScreenTransitionWithSubstate(const std::string& nextPanelId, const std::string& substateId) {}
    // What goes with the action: where its models begin.
    virtual void ButtonTap(const std::string& buttonId, const std::string& actionName,
                           const std::vector<std::string>& dataKeyRoots = {}) {}
    virtual void EmitUIInteractionEvent(const std::string& buttonId, const std::string& actionName) {} // at once
    virtual void TouchCoord(float x, float y) {} // of the first finger, each frame: parts of the screen
};

// Makes what the lobby's HUD shows in place of the usual resources while a panel is up.
class IHUDResourceSets {
public:
    virtual ~IHUDResourceSets() = default;
    virtual Ref<Object> Make(const std::vector<int32_t>& resourceProtoIds) = 0; // empty while there is no player
};

// A running tutorial may want the back button for itself.
class IBackButtonGuard {
public:
    virtual ~IBackButtonGuard() = default;
    virtual bool AllowHardwareBackButton() = 0;
};

// While it shows its overlay or moves something, the player shall not be led elsewhere.
class ITutorialState {
public:
    virtual ~ITutorialState() = default;
    virtual bool IsBusy() const = 0;
};

} // namespace Brackwen::Client
