#pragma once
// Makes the player's phone vibrate. Programs for devices that can vibrate add an implementation to the container.
// Without one, the settings have no switch for vibrations.
//
//     if (vibrator && WantsVibrations(preferences, config)) vibrator->Vibrate();
#include "core/config/QzConfig.h"
#include "engine/device/Preferences.h"
#include "screens/EnginePrefsDrivenConfig.h"

namespace Brackwen::Client {

class IVibrator {
public:
    virtual ~IVibrator() = default;
    virtual void Vibrate() = 0;
};

inline bool WantsVibrations(const Engine::Preferences& preferences, const QzConfig& config) {
    const auto game = config.GetValue<std::string>("bundleIdentifier");
    return preferences.GetInt(game + EnginePrefsDrivenConfig::cVibration_PrefKeyEnd) == 1;
}

} // namespace Brackwen::Client
