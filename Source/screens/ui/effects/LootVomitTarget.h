#pragma once
// The destination of reward bursts. It takes all bursts with its TargetId. The target "BuyButton" also takes bursts
// that no other target has taken.
//
//     {"type": "LootVomitTarget", "TargetId": "Resource.stamina", "DestinationReachedPulseTransform": "Icon",
//      "OnLastVomitReachedDestination": [{"target": ":Counter", "method": "CountUp"}]}
#include "engine/scene/MethodCall.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/effects/LootVomitProvider.h"

namespace Brackwen::Client {

class QzAudioManager;

class LootVomitTarget final : public Component {
public:
    static void Describe(DescriptionOf<LootVomitTarget>& type);

    std::string TargetId, DestinationReachedSound;
    Handle<Camera> TargetCamera;                   // camera that shows the object if it isn't on a canvas
    Handle<Particles> DestinationReachedParticles; // emitted with each arrival
    int32_t EmitCountPerTargetHit = 1;
    Handle<SceneObject> DestinationReachedPulseTransform; // pulses with each arrival
    std::vector<MethodCall> OnFirstVomitReachedDestination, OnEachVomitReachedDestination,
        OnLastVomitReachedDestination;

    bool IsFallbackLootVomitTarget() const { return TargetId == LootVomitProvider::TARGET_BUY_BUTTON_ID; }
    bool IsIntendedTarget(const std::string& id) const;

    void Start() override;

private:
    void OnLootVomit(const Ref<LootVomitData>& data);
    void Queue(const Ref<LootVomitData>& data);
    void OnArrival();
    void OnFinished(LootVomitEffectBase&) { Invoke(OnLastVomitReachedDestination); }
    void Pulse();

    Ref<LootVomitProvider> _provider;
    Ref<UIActionRegistry> _actionRegistry;
    Ref<QzAudioManager> _audio;
    bool _firstVomitReached = false;
    TweenId _pulse;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
