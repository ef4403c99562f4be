#pragma once
// Selects the tip that players read while the lobby loads. Each call returns the next tip from the content.
//
//     _tipText->Set(NextLoadingTip(*resolver, *preferences, sim));
#include "content/IProtoResolver.h"
#include "engine/device/Preferences.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Client {

// Returns an empty string if the content has no tip for this player.
std::string NextLoadingTip(IProtoResolver& resolver, Engine::Preferences& preferences,
                           const Ref<MetaSimulation>& player);

} // namespace Brackwen::Client
