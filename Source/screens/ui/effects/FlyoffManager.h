#pragma once
// Keeps messages that fly off, to use them again, and shows those from the same place one after another. It is above
// the screens, and is a service.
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

    // Returns an inactive one, to be filled and sent off; null if there is no such template.
    GenericFlyoff* GetFlyoff(const std::string& templateName = {});
    void PreloadPools(const std::vector<std::string>& names, int32_t count);
    void QueueFlyoff(GenericFlyoff& flyoff); // once, however often it is called

    void FlyFrom(const SceneObject& origin, const FlyoffData& data, bool isInstant) override;
    void FlyFrom(Vec3 worldPosition, const FlyoffData& data, bool isInstant) override;

    void Update() override;

private:
    struct Queue { // for one origin; all messages without one share a queue
        Handle<const SceneObject> origin;
        std::deque<Handle<GenericFlyoff>> waiting;
        double nextShow = 0;
    };
    GenericFlyoff* Make(const std::string& name);
    void AddFlyoffToPool(GenericFlyoff& flyoff) { _pools[flyoff.Owner().Name].emplace_back(&flyoff); }

    Ref<IAssetLoader> _assetLoader;
    std::unordered_map<std::string, std::vector<Handle<GenericFlyoff>>> _pools; // the last one returned is used first
    std::vector<Queue> _queues;
    double _now = 0; // seconds, also while the game's time stands still
};

// Shows the messages that are triggered with its id.
//
//     {"type": "FlyoffSource", "_sourceId": "powerup"}
//     registry->TriggerAction("trigger_flyoff", TriggerFlyoffParam{"powerup", {.Text = "Charged!"}});
class FlyoffSource final : public Component {
public:
    static void Describe(DescriptionOf<FlyoffSource>& type);
    std::string _sourceId;
    bool _instant = false;       // doesn't wait for the one before
    bool _trackPosition = false; // starts from where this object is now, and stays behind when it moves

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
