#include "features/hud/MetaHUDDataProvider.h"

#include "game/HardCodedProtoIDs.h"

namespace Brackwen::Client {

void MetaHUDDataProvider::Describe(DescriptionOf<MetaHUDDataProvider>& type) {
    using Self = MetaHUDDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    type.Field("MetaHudData", &Self::MetaHudData);
}

const std::vector<int32_t>& MetaHUDDataProvider::StandardResourceProtoIDs() {
    using namespace Sim::Proto::HardCodedProtoIDs;
    static const std::vector<int32_t> sIDs{Resources::Diamonds, Resources::Chips};
    return sIDs;
}

void MetaHUDDataProvider::Initialize(const Ref<IIntent>& intent) {
    MetaHudData = New<MetaHUDModelData>(_container.Lock(), *intent.Cast<MetaHudIntent>());
    MetaHudData->SubscribeToEvents();
}

void MetaHUDDataProvider::OnRemove() {
    MetaHudData->UnsubscribeToEvents();
    MetaDataProvider::OnRemove();
}

} // namespace Brackwen::Client
