#pragma once
// Shows flyoffs: short messages that fly off an object, such as "Bingo!". Messages with the same origin are shown one
// after another, and their objects are pooled. The manager is registered as a service. Its object is drawn in front of
// the screens.
//
//     if (GenericFlyoff* flyoff = manager->GetFlyoff("Flyoffs/ZidorFlyoff")) {     // "": the default template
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
    static constexpr const char* cDefaultFlyoff = "Flyoffs/GenericFlyoff";

    static void Describe(DescriptionOf<FlyoffManager>& type);

    // Returns an inactive message: set its text, then call Init(). Returns null if there is no such template.
    GenericFlyoff* GetFlyoff(const std::string& templateName = {});
    void PreloadPools(const std::vector<std::string>& names, int32_t count);
    void QueueFlyoff(GenericFlyoff& flyoff); // does nothing if the message is already queued

    void FlyFrom(const SceneObject& origin, const FlyoffData& data, bool isInstant) override;
    void FlyFrom(Vec3 worldPosition, const FlyoffData& data, bool isInstant) override;

    void Update() override;

private:
    struct Queue { // messages with the same origin; those without an origin share one queue
        Handle<const SceneObject> origin;
        std::deque<Handle<GenericFlyoff>> waiting;
        double nextShow = 0;
    };
    GenericFlyoff* CreateFlyoff(const std::string& name);
    void AddFlyoffToPool(GenericFlyoff& flyoff) { _pools[flyoff.Owner().Name].emplace_back(&flyoff); }

    Ref<IAssetLoader> _assetLoader;
    std::unordered_map<std::string, std::vector<Handle<GenericFlyoff>>> _pools; // unused messages, by template name
    std::vector<Queue> _queues;
    double _now = 0; // seconds of real time
};

// Shows a flyoff at its object when "trigger_flyoff" is triggered with its id.
//
//     {"type": "FlyoffSource", "_sourceId": "powerup"}
//     registry->TriggerAction("trigger_flyoff", TriggerFlyoffParam{"powerup", {.Text = "Charged!"}});
class FlyoffSource final : public Component {
public:
    static void Describe(DescriptionOf<FlyoffSource>& type);
    std::string _sourceId;
    bool _instant = false;       // true: messages don't wait for the previous one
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
