#pragma once
// Asks the player to turn the phone if it is held sideways. The hint is shown at most once, and disappears as soon as
// the phone is turned.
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
