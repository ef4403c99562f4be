#pragma once
// The bundles that hold what the player's offers and the live events of now show: their popups, what leads to them, and
// the rooms that are only open meanwhile.
//
//     for (const Ref<BundleEntry>& bundle : FindLiveopsBundles(*sim, *liveopsManifest)) …        // each once
#include "client/assets/manifest/AssetManifest.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Client {

std::vector<Ref<BundleEntry>> FindLiveopsBundles(const Sim::MetaSimulation& sim, const AssetManifest& manifest);

} // namespace Brackwen::Client
