#pragma once
// Shows short messages that fly off an object, such as "Bingo!". Messages from the same place are shown one after
// another, and their objects are reused. The manager is a service, and its object is in front of the screens.
//
//     if (GenericFlyoff* flyoff = manager->GetFlyoff("Flyoffs/ZidorFlyoff")) {     // "": the usual one
//         flyoff->SetMessage("Bingo!");
//         flyoff->Init(card.Owner());
//     }
//     manager->PreloadPools({"Flyoffs/GenericFlyoff"}, 6);
#include "screens/binding/BinderServices.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/effects/GenericFlyoff.h"

#include <deque>

namespace Brackwen::Client {

struct TriggerFlyoffParam;

class FlyoffManager final : public Component, public IFlyoffs {
public:
    static constexpr const char* cUsualFlyoff = "Flyoffs/GenericFlyoff";

    static void Describe(DescriptionOf<FlyoffManager>& type);

    // Returns an inactive message: set its text, then call Init(). Returns null if there is no such template.
    GenericFlyoff* GetFlyoff(const std::string& templateName = {});
    void PreloadPools(const std::vector<std::string>& names, int32_t count);
    void QueueFlyoff(GenericFlyoff& flyoff); // does nothing if the message is already queued

    void FlyFrom(const SceneObject& origin, const FlyoffData& data, bool isInstant) override;
    void FlyFrom(Vec3 worldPosition, const FlyoffData& data, bool isInstant) override;

    void Update() override;

private:
    struct Queue { // for one origin; all messages without an origin share a queue
        Handle<const SceneObject> origin;
        std::deque<Handle<GenericFlyoff>> waiting;
        double nextShow = 0;
    };
    GenericFlyoff* Make(const std::string& name);
    void AddFlyoffToPool(GenericFlyoff& flyoff) { _pools[flyoff.Owner().Name].emplace_back(&flyoff); }

    Ref<IAssetLoader> _assetLoader;
    std::unordered_map<std::string, std::vector<Handle<GenericFlyoff>>> _pools; // the last one added is reused first
    std::vector<Queue> _queues;
    double _now = 0; // seconds of real time
};

// Shows the messages that are triggered with its id.
//
//     {"type": "FlyoffSource", "_sourceId": "powerup"}
//     registry->TriggerAction("trigger_flyoff", TriggerFlyoffParam{"powerup", {.Text = "Charged!"}});
class FlyoffSource final : public Component {
public:
    static void Describe(DescriptionOf<FlyoffSource>& type);
    std::string _sourceId;
    bool _instant = false;       // doesn't wait for the previous message
    bool _trackPosition = false; // true: the message stays where it started; false: it follows this object

    const std::string& SourceId() const noexcept { return _sourceId; }
    void SetSourceId(const std::string& id) { _sourceId = id; }

    void Created() override;

private:
    void OnTriggerFlyoff(const TriggerFlyoffParam& param);

    Ref<FlyoffManager> _flyoffs;
    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
