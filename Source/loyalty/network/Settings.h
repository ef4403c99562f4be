#pragma once
// The loyalty service's address, and the services that the host application provides to the store.
#include "engine/device/Device.h"
#include "engine/device/Http.h"
#include "engine/device/Preferences.h"
#include "loyalty/network/DeviceSystem.h"

namespace Orvenna {

class Purchases;

struct OrvennaNetworkSettings {
    std::string serverPath;                                 // ends with a slash: "https://loyalty.example/api/"
    Dictionary<std::string, std::string> additionalHeaders; // sent with every request
    Dictionary<std::string, std::string> additionalParams;
    std::string apiKey; // sent as the header "x-api-key"
};

// The services that the host application provides to the store.
struct StoreHost {
    Ref<IQzHttpClient> http;
    Ref<Preferences> credentials; // stored in a file that other users can't read
    Ref<Preferences> preferences;
    Ref<DeviceSystem> device;
    Ref<Purchases> purchases; // shared by all stores that the player opens
    std::string clientVersion;
    std::string deviceId; // doesn't change while the game is installed
};

} // namespace Orvenna
