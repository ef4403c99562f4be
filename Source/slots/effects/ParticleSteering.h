#pragma once
// Components that control Particles, usually those on their own object.
//
//     {"type": "ParticleFlow", "targetTag": "Purse", "drift": 60, "targetRadius": 30, "OnHit": [{"target": …}]}
//     {"type": "ParticleDirectionalRotationScript", "addRotation": 90}          aligns particles with their movement
//     {"type": "ParticleSystemEmitter", "Rate": 4, "OnBirth": [{"target": "Drum:PulseScale", "method": "Pulse"}]}
//     {"type": "ParticleSystemSeedControl", "particleSystemsToShareSeed": ["Left:Particles", "Right:Particles"]}
//     {"type": "ParticleContactPlayEffect", "effectToPlay": "Effects/Splash", "soundToPlay": "…/Drop", "speedThreshold": 50}
#include "engine/scene/MethodCall.h"
#include "engine/ui/Particles.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

// Pulls particles towards a target, and removes them on arrival.
class ParticleFlow final : public Component {
public:
    static void Describe(DescriptionOf<ParticleFlow>& type);
    void Enabled() override { _hasInvokedOnHit = false; }
    void Start() override;
    void LateUpdate() override;

    Handle<SceneObject> targetTranstorm; // takes precedence over targetPosition
    Vec3 targetPosition;                 // in world coordinates
    std::vector<MethodCall> OnHit;       // called when the first particle arrives

private:
    Routine FindTarget();

    Handle<Particles> system;                  // if null, the one on the same object
    std::string targetTag, targetTagComponent; // tags of the target object; the second takes precedence
    float drift = 100;                         // speed gained per sixtieth of a second
    float targetRadius = 10;
    RoutineId _finding; // particles fly freely until this routine ends
    bool _hasInvokedOnHit = false;
};

class ParticleDirectionalRotationScript final : public Component {
public:
    static void Describe(DescriptionOf<ParticleDirectionalRotationScript>& type);
    void LateUpdate() override;

private:
    Handle<Particles> system; // if null, the one on the same object
    float addRotation = 0;    // degrees; 0 if the picture points down
    bool inverseRotation = true, negateZRotation = false;
    bool useFlipTexture = false; // mirrors the picture of particles that fly to the right
};

// Emits one particle at a time, and calls OnBirth and OnDeath for each of them.
class ParticleSystemEmitter final : public Component {
public:
    static void Describe(DescriptionOf<ParticleSystemEmitter>& type);
    void Update() override;

private:
    Routine InvokeOnDeathAfter(float seconds);

    float Rate = 10; // particles per second
    std::vector<MethodCall> OnBirth, OnDeath;
    float _untilNext = 0;
};

// Restarts several Particles with the same seed whenever it is enabled, so that they look the same.
class ParticleSystemSeedControl final : public Component {
public:
    static void Describe(DescriptionOf<ParticleSystemSeedControl>& type);
    void Enabled() override;

private:
    std::vector<Handle<Particles>> particleSystemsToShareSeed;
    int32_t seed = 0; // 0: a new random seed each time
    bool _isRestarting = false;
};

// Shows an effect and plays a sound where particles hit a Collider.
class ParticleContactPlayEffect final : public Component {
public:
    static void Describe(DescriptionOf<ParticleContactPlayEffect>& type);
    void LateUpdate() override;

private:
    void PlayEffectAt(Vec3 place);

    Ref<SceneObject> effectToPlay;
    Vec3 effectOffset;
    std::string soundToPlay; // path below Data/sounds
    float soundVolume = 1, soundDelay = 0;
    bool soundLoop = false;
    float speedThreshold = 0; // slower particles are ignored
};

} // namespace ZodaDerira2
