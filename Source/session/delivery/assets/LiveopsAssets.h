#pragma once
// The bundles with everything that the player's offers and the present live events show: their popups, the buttons that
// lead to them, and the rooms that are only open during these events.
//
//     for (const Ref<BundleEntry>& bundle : FindLiveopsBundles(*sim, *liveopsManifest)) …        // each once
#include "game/MetaSimulation.h"
#include "screens/assets/manifest/AssetManifest.h"

namespace Brackwen::Client {

std::vector<Ref<BundleEntry>> FindLiveopsBundles(const MetaSimulation& sim, const AssetManifest& manifest);

} // namespace Brackwen::Client
