#include "features/hud/ResourceDialogs.h"

#include "features/rewards/PotentialLootItemData.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ResourceTapTipModelData, NamedModelCollection, TitleModel, MessageModel)

void MultiResourceDataProvider::Describe(DescriptionOf<MultiResourceDataProvider>& type) {
    using Self = MultiResourceDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _title, _buttonLabel, _lootItems)
    type.Injects(&Self::_actionRegistry);
}

void MultiResourceDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto rewards = intent.As<MultiResourceDialogIntent>();
    if (!rewards) return;
    for (const Sim::PotentialLoot& loot : rewards->PotentialLoot)
        _lootItems->Add(New<PotentialLootItemData>(_actionRegistry, _lootItems->Count(), loot,
                                                   LootDisplay{.IsShowing = false, .NamesTitle = true}));
}

QZ_SCREEN_DATA(ResourceTapTipDataProvider, BrackwenDataProviderBase, TapTipData)

void ResourceTapTipDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto tip = intent.As<ResourceTapTipIntent>();
    if (!tip) return;
    TapTipData->TitleModel->Set(tip->ModelData->FriendlyName->Value());
    TapTipData->MessageModel->Set(tip->ModelData->FriendlyDescription->Value());
}

} // namespace Brackwen::Client
