#pragma once
// Reward effects that are driven by a timeline. The timeline's calls report the progress:
//
//     "calls": [[0.1, "Signal_Started"], [0.25, "Signal_DooberReachedDestination"], [0.6, "Signal_EffectCompleted"]]
//
//     {"type": "LootVomitEffectTimeline", "Director": ":TimelinePlayer", "EffectRoot": "Chest", "ResourceImage": "Icon:Image",
//      "ParticleMovers": ["Sparks:ParticlesMoveToTarget"]}
//     {"type": "LootVomitEffectBeam", "director": ":TimelinePlayer", "targetVFX": "Flash",
//      "lightningBoltScripts": ["Bolt:LightningBoltScript"]}
#include "engine/animation/TimelinePlayer.h"
#include "screens/ui/effects/LightningBoltScript.h"
#include "screens/ui/effects/LootVomitEffects.h"
#include "screens/ui/effects/ParticlePull.h"

namespace Brackwen::Client {

// An effect that ends with its timeline.
class LootVomitEffectTimeline final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitEffectTimeline>& type);

    Handle<TimelinePlayer> Director;
    Handle<SceneObject> EffectRoot;                            // moved to the burst's start
    std::vector<Handle<ParticlesMoveToTarget>> ParticleMovers; // pull their particles to the burst's target
    Handle<Particles> ResourceParticleSystem;                  // shows the burst's icon
    Handle<Image> ResourceImage;                               // shows the burst's icon; disabled if the burst has none

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;
    void LateUpdate() override;

    void Signal_DooberReachedDestination();
    void OnParticleReachedDestination() { Signal_DooberReachedDestination(); }
    void Signal_StartDooberReachedDestination(); // starts reporting an arrival each frame
    void Signal_StopDooberReachedDestination() { _firingDooberReachedDestination = false; }

private:
    bool _firingDooberReachedDestination = false;
};

// Strikes the burst's target with lightning.
class LootVomitEffectBeam final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitEffectBeam>& type);

    Handle<TimelinePlayer> director;
    std::vector<Handle<LightningBoltScript>> lightningBoltScripts;
    Handle<SceneObject> targetVFX; // moved to the burst's target

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;
    void LateUpdate() override;

    void Signal_Started(); // triggers all bolts
    void Signal_DooberReachedDestination();
    void Signal_EffectCompleted();

private:
    bool _hasArrived = false;
};

} // namespace Brackwen::Client
