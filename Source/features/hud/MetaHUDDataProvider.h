#pragma once
// The data of the lobby's HUD. It exists while the player is in the lobby.
//
//     const auto hud = container->Create<MetaHUDDataProvider>();
//     hud->Initialize(metaHudIntent);
//     dataProvidingService->AddDataProvider(hud);                 // removing it also removes its event handlers
//
//     {"type": "LabelBinder", "DataKey": "MetaHudData.chips"}
#include "features/MetaDataProvider.h"
#include "features/hud/MetaHUDModelData.h"

namespace Brackwen::Client {

class MetaHUDDataProvider final : public MetaDataProvider {
public:
    static const std::vector<int32_t>& StandardResourceProtoIDs(); // diamonds and chips

    static void Describe(DescriptionOf<MetaHUDDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a MetaHudIntent, or throws InvalidCastException
    void OnRemove() override;

    Ref<MetaHUDModelData> MetaHudData;
};

} // namespace Brackwen::Client
