#pragma once
// Asks players who hold their phone sideways to turn it: once, and only until they have.
//
//     "Turn": {"Type": "DeviceRotationHelpStrategy", "MetaData": {"BundleName": "_common/zodaderira2",
//              "AssetPath": "Prefabs/TurnPhone", "AnimationName": "Turn", "AnimationDuration": 1.5, "RepeatCount": 3}}
//     "wait Turn Init", "call Turn Play"
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class DeviceRotationHelpStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<DeviceRotationHelpStrategy>& type);

private:
    Routine Init();
    void Play();
    void Stop();
    Routine ShowHint();
    bool IsSideways() const;

    std::string BundleName, AssetPath, AnimationName;
    Vec3 Position;
    int32_t RepeatCount = 0;
    float AnimationDuration = 0, AnimationRepeatDelay = 0;

    Handle<SceneObject> _hint;
    RoutineId _showing;
    bool _hasPlayed = false;
};

} // namespace ZodaDerira2::Strategies
