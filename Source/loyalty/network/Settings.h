#pragma once
// The address of the loyalty service, and the services that the store needs from the program around it.
#include "engine/device/Device.h"
#include "engine/device/Http.h"
#include "engine/device/Preferences.h"
#include "loyalty/network/DeviceSystem.h"

namespace Orvenna {

class Purchases;

struct OrvennaNetworkSettings {
    std::string serverPath;                                 // with a slash at its end: "https://loyalty.example/api/"
    Dictionary<std::string, std::string> additionalHeaders; // on every request
    Dictionary<std::string, std::string> additionalParams;
    std::string apiKey; // sent as the header "x-api-key"
};

// The services that the program around the store provides.
struct StoreHost {
    Ref<IQzHttpClient> http;
    Ref<Preferences> credentials; // in a file that other users can't read
    Ref<Preferences> preferences;
    Ref<DeviceSystem> device;
    Ref<Purchases> purchases; // the same for all stores that the player opens
    std::string clientVersion;
    std::string deviceId; // the same for as long as the game is installed
};

} // namespace Orvenna
