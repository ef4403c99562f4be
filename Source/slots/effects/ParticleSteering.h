#pragma once
// Components that work on Particles, mostly those of their own object.
//
//     {"type": "ParticleFlow", "targetTag": "Purse", "drift": 60, "targetRadius": 30, "OnHit": [{"target": …}]}
//     {"type": "ParticleDirectionalRotationScript", "addRotation": 90}          each faces where it flies
//     {"type": "ParticleSystemEmitter", "Rate": 4, "OnBirth": [{"target": "Drum:PulseScale", "method": "Pulse"}]}
//     {"type": "ParticleSystemSeedControl", "particleSystemsToShareSeed": ["Left:Particles", "Right:Particles"]}
//     {"type": "ParticleContactPlayEffect", "effectToPlay": "Effects/Splash", "soundToPlay": "…/Drop", "speedThreshold": 50}
#include "engine/scene/MethodCall.h"
#include "engine/ui/Particles.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

// Pulls the particles to a place, where they disappear.
class ParticleFlow final : public Component {
public:
    static void Describe(DescriptionOf<ParticleFlow>& type);
    void Enabled() override { _isHit = false; }
    void Start() override;
    void LateUpdate() override;

    Handle<SceneObject> targetTranstorm; // takes precedence over the place
    Vec3 targetPosition;                 // in the world
    std::vector<MethodCall> OnHit;       // when the first arrives

private:
    Routine FindTarget();

    Handle<Particles> system;                  // null: the one on its object
    std::string targetTag, targetTagComponent; // tags of the target object; the second takes precedence
    float drift = 100;                         // speed gained in each sixtieth of a second
    float targetRadius = 10;
    RoutineId _finding; // until it ends, the particles fly freely
    bool _isHit = false;
};

class ParticleDirectionalRotationScript final : public Component {
public:
    static void Describe(DescriptionOf<ParticleDirectionalRotationScript>& type);
    void LateUpdate() override;

private:
    Handle<Particles> system; // null: the one on its object
    float addRotation = 0;    // degrees, from a picture that points down
    bool inverseRotation = true, negateZRotation = false;
    bool useFlipTexture = false; // the picture is mirrored for those that fly to the right
};

// Emits one particle at a time, and calls OnBirth and OnDeath for it.
class ParticleSystemEmitter final : public Component {
public:
    static void Describe(DescriptionOf<ParticleSystemEmitter>& type);
    void Update() override;

private:
    Routine TellOfEnd(float seconds);

    float Rate = 10; // a second
    std::vector<MethodCall> OnBirth, OnDeath;
    float _untilNext = 0;
};

// Restarts several Particles with the same seed each time that it appears, so that they look alike.
class ParticleSystemSeedControl final : public Component {
public:
    static void Describe(DescriptionOf<ParticleSystemSeedControl>& type);
    void Enabled() override;

private:
    std::vector<Handle<Particles>> particleSystemsToShareSeed;
    int32_t seed = 0; // 0: a random one each time
    bool _isRestarting = false;
};

// Shows an effect and plays a sound where particles hit a Collider.
class ParticleContactPlayEffect final : public Component {
public:
    static void Describe(DescriptionOf<ParticleContactPlayEffect>& type);
    void LateUpdate() override;

private:
    void Hit(Vec3 place);

    Ref<SceneObject> effectToPlay;
    Vec3 effectOffset;
    std::string soundToPlay; // below Data/sounds
    float soundVolume = 1, soundDelay = 0;
    bool soundLoop = false;
    float speedThreshold = 0; // slower particles are ignored
};

} // namespace ZodaDerira2
