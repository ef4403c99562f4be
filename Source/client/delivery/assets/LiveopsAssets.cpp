#include "client/delivery/assets/LiveopsAssets.h"

#include "game/offers/TacticalOfferManager.h"

namespace Brackwen::Client {

std::vector<Ref<BundleEntry>> FindLiveopsBundles(const Sim::MetaSimulation& sim, const AssetManifest& manifest) {
    std::vector<Ref<BundleEntry>> bundles;
    const auto add = [&](const std::string& asset) {
        const Ref<BundleEntry> bundle = manifest.GetBundleContainingAsset(asset);
        if (bundle && std::ranges::find(bundles, bundle) == bundles.end()) bundles.push_back(bundle);
    };
    for (const auto& [id, offer] : sim.TacticalOfferManager()->TrackedOffers()) {
        const Ref<Sim::Proto::ProtoTacticalOffer> proto = offer->Proto();
        if (!proto) continue;
        add("UI/" + proto->PopupPrefab);
        add(proto->RoundelPrefab);
        add(proto->CarouselPrefab);
    }
    return bundles;
}

} // namespace Brackwen::Client
