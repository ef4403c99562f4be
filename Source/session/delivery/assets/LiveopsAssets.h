#pragma once
// The bundles that hold what the player's offers and the live events of now show: their popups, what leads to them, and
// the rooms that are only open meanwhile.
//
//     for (const Ref<BundleEntry>& bundle : FindLiveopsBundles(*sim, *liveopsManifest)) …        // each once
#include "game/MetaSimulation.h"
#include "screens/assets/manifest/AssetManifest.h"

namespace Brackwen::Client {

std::vector<Ref<BundleEntry>> FindLiveopsBundles(const MetaSimulation& sim, const AssetManifest& manifest);

} // namespace Brackwen::Client
