#pragma once
// The services that binders and controls need from other parts of the client. They are injected from the container.
// Binders and controls also work without them.
#include "screens/EngineNames.h"
#include "screens/frame/UXFactoryRegistry.h"
#include "screens/ui/effects/FlyoffData.h"

namespace Brackwen::Client {

// The objects that tutorials can point at.
class ITutorialTargets {
public:
    virtual ~ITutorialTargets() = default;
    // Does nothing if the key already has this target.
    virtual void AddTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) = 0;
    virtual void RemoveTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) = 0;
};

// Shows messages that fly off. Unless `isInstant` is set, messages from the same place follow each other.
class IFlyoffs {
public:
    virtual ~IFlyoffs() = default;
    virtual void FlyFrom(const SceneObject& origin, const FlyoffData& data, bool isInstant) = 0; // follows the object
    virtual void FlyFrom(Vec3 worldPosition, const FlyoffData& data, bool isInstant) = 0;
};

// Goes to the place in the game, or the web page, to which a link leads.
class IDeepLinks {
public:
    virtual ~IDeepLinks() = default;
    virtual void OpenLink(const std::string& uri, const std::vector<std::pair<std::string, std::string>>& params) = 0;
};

} // namespace Brackwen::Client
