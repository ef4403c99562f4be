#pragma once
// The data behind the lobby's HUD. The lobby has one for as long as the player is there.
//
//     const auto hud = container->Create<MetaHUDDataProvider>();
//     hud->Initialize(metaHudIntent);
//     dataProvidingService->AddDataProvider(hud);                 // removing it ends its subscriptions
//
//     {"type": "LabelBinder", "DataKey": "MetaHudData.chips"}
#include "features/MetaDataProvider.h"
#include "features/hud/MetaHUDModelData.h"

namespace Brackwen::Client {

class MetaHUDDataProvider final : public MetaDataProvider {
public:
    static const std::vector<int32_t>& StandardResourceProtoIDs(); // diamonds and chips

    static void Describe(DescriptionOf<MetaHUDDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // throws InvalidCastException unless it's a MetaHudIntent
    void OnRemove() override;

    Ref<MetaHUDModelData> MetaHudData;
};

} // namespace Brackwen::Client
