#pragma once
// Tips from the content, which players read while the lobby loads. Each call returns the next one.
//
//     _tipText->Set(NextLoadingTip(*resolver, *preferences, sim));
#include "content/IProtoResolver.h"
#include "engine/device/Preferences.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Client {

// Empty if the content has none for this player.
std::string NextLoadingTip(IProtoResolver& resolver, Engine::Preferences& preferences,
                           const Ref<MetaSimulation>& player);

} // namespace Brackwen::Client
