#pragma once
// TestHost creates the StoreHost of the device D1, with its files in a temporary folder.
#include "engine/TestWorld.h"
#include "engine/device/Files.h"
#include "loyalty/LoyaltyService.h"
#include "loyalty/network/Settings.h"
#include "loyalty/store/Purchases.h"

#include <thread>

namespace Orvenna::Testing {

using Qz::Engine::Testing::TestFolder;

struct TestHost {
    TestFolder folder;

    StoreHost CreateStoreHost(IClock& clock, SynchronizationContext& main) const {
        const auto preferences = New<Preferences>(folder.path + "preferences.json", clock, main);
        return {.http = New<HttpClient>(),
                .credentials = New<Preferences>(folder.path + "credentials.json", clock, main, FileAccess::OwnerOnly),
                .preferences = preferences,
                .device = New<DeviceSystem>(Device{.System = "Linux 6"}, clock),
                .purchases = New<Purchases>(preferences),
                .clientVersion = "1.2",
                .deviceId = "D1"};
    }
};

} // namespace Orvenna::Testing
