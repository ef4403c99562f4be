#pragma once
// Finds the bundles with the assets of the player's offers and the active live events: their popups, the buttons that
// open them, and the rooms that are only open during these events.
//
//     for (const Ref<BundleEntry>& bundle : FindLiveopsBundles(*sim, *liveopsManifest)) …        // without duplicates
#include "game/MetaSimulation.h"
#include "screens/assets/manifest/AssetManifest.h"

namespace Brackwen::Client {

std::vector<Ref<BundleEntry>> FindLiveopsBundles(const MetaSimulation& sim, const AssetManifest& manifest);

} // namespace Brackwen::Client
