#pragma once
// What binders and controls ask of other parts of the client. Each is a service of the container; where there is none,
// they do without.
#include "screens/EngineNames.h"
#include "screens/frame/UXFactoryRegistry.h"
#include "screens/ui/effects/FlyoffData.h"

namespace Brackwen::Client {

// Where tutorials find what they point at.
class ITutorialTargets {
public:
    virtual ~ITutorialTargets() = default;
    virtual void AddTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) = 0; // once
    virtual void RemoveTarget(const std::string& key, const Ref<DeferredClient::IUXObject>& target) = 0;
};

// Shows messages that fly off. Without `isInstant` those from one place follow each other.
class IFlyoffs {
public:
    virtual ~IFlyoffs() = default;
    virtual void FlyFrom(const SceneObject& origin, const FlyoffData& data, bool isInstant) = 0; // goes on with it
    virtual void FlyFrom(Vec3 worldPosition, const FlyoffData& data, bool isInstant) = 0;
};

// Goes to the place in the game, or the web page, to which a link leads.
class IDeepLinks {
public:
    virtual ~IDeepLinks() = default;
    virtual void OpenLink(const std::string& uri, const std::vector<std::pair<std::string, std::string>>& params) = 0;
};

} // namespace Brackwen::Client
