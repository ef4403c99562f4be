#pragma once
// The bundles that hold what the player's offers show.
//
//     for (const Ref<BundleEntry>& bundle : FindLiveopsBundles(*sim, *liveopsManifest)) …        // each once
#include "client/assets/manifest/AssetManifest.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Client {

std::vector<Ref<BundleEntry>> FindLiveopsBundles(const Sim::MetaSimulation& sim, const AssetManifest& manifest);

} // namespace Brackwen::Client
