#pragma once
// What only the player himself may read: whoever has it can play as him.
//
//     services->AddInstance(New<SecureStorage>(playerFolder, clock, mainThread));
//     services->Resolve<SecureStorage>()->SetText("account_login_credentials", credentials);
#include "engine/device/Files.h"
#include "engine/device/Preferences.h"

namespace Brackwen::Client {

class SecureStorage final : public Qz::Engine::Preferences {
public:
    SecureStorage(const std::string& playerFolder, Qz::IClock& clock, Qz::SynchronizationContext& mainThread)
        : Preferences(playerFolder + "/credentials.json", clock, mainThread, Qz::Engine::FileAccess::OwnerOnly) {}
};

} // namespace Brackwen::Client
