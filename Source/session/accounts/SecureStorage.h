#pragma once
// Stores the player's secrets, such as login tokens, in a file that only its owner can read. Anyone who obtains the
// secrets can play as that player.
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
