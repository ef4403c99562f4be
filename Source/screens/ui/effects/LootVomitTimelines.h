#pragma once
// Bursts of rewards that a timeline plays. Its calls say what has happened:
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

// Ends with its timeline.
class LootVomitEffectTimeline final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitEffectTimeline>& type);

    Handle<TimelinePlayer> Director;
    Handle<SceneObject> EffectRoot;                            // put where the burst starts
    std::vector<Handle<ParticlesMoveToTarget>> ParticleMovers; // pull their particles to the burst's target
    Handle<Particles> ResourceParticleSystem;                  // shows the reward
    Handle<Image> ResourceImage;                               // shows the reward, too

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;
    void LateUpdate() override;

    void Signal_DooberReachedDestination();
    void OnParticleReachedDestination() { Signal_DooberReachedDestination(); }
    void Signal_StartDooberReachedDestination(); // from now on, reports an arrival each frame
    void Signal_StopDooberReachedDestination() { _firingDooberReachedDestination = false; }

private:
    bool _firingDooberReachedDestination = false;
};

// Lightning strikes the element that counts the reward.
class LootVomitEffectBeam final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitEffectBeam>& type);

    Handle<TimelinePlayer> director;
    std::vector<Handle<LightningBoltScript>> lightningBoltScripts;
    Handle<SceneObject> targetVFX; // put where it strikes

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;
    void LateUpdate() override;

    void Signal_Started(); // all bolts strike
    void Signal_DooberReachedDestination();
    void Signal_EffectCompleted();

private:
    bool _hasArrived = false;
};

} // namespace Brackwen::Client
