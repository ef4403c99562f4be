#pragma once
// Services from other parts of the client that binders and controls use. They are injected from the container, and may
// be absent.
#include "screens/EngineNames.h"
#include "screens/frame/UXFactoryRegistry.h"
#include "screens/ui/effects/FlyoffData.h"

namespace Brackwen::Client {

// Keeps track of the objects that tutorials can point at.
class ITutorialTargets {
public:
    virtual ~ITutorialTargets() = default;
    // Does nothing if the key already has this target.
    virtual void AddTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) = 0;
    virtual void RemoveTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) = 0;
};

// Shows messages that fly off an object or a position. Messages from the same place appear one after another, unless
// `isInstant` is set.
class IFlyoffs {
public:
    virtual ~IFlyoffs() = default;
    virtual void FlyFrom(const SceneObject& origin, const FlyoffData& data, bool isInstant) = 0; // follows `origin`
    virtual void FlyFrom(Vec3 worldPosition, const FlyoffData& data, bool isInstant) = 0;
};

// Opens links to places in the game or to web pages.
class IDeepLinks {
public:
    virtual ~IDeepLinks() = default;
    virtual void OpenLink(const std::string& uri, const std::vector<std::pair<std::string, std::string>>& params) = 0;
};

} // namespace Brackwen::Client
