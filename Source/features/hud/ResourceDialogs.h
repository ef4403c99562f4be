#pragma once
// Two dialogs that explain resources: a list of possible rewards, and a tap tip for a single resource.
//
//     const auto rewards = New<MultiResourceDialogIntent>();
//     rewards->PotentialLoot = PreviewLoot(*milestone->Rewards, context);
//     panels->Open<MultiResourceDataProvider>(rewards);
#include "features/hud/ResourceModel.h"
#include "game/loot/LootPreview.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

struct MultiResourceDialogIntent final : IntentRecord {
    std::vector<Sim::PotentialLoot> PotentialLoot;
};
struct ResourceTapTipIntent final : IntentRecord {
    Ref<const ResourceModel> ModelData;
};

class MultiResourceDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr DialogPlace cDialog{"MultiResourceDialog", UILayerId::LocalPopupLayer6};
    static void Describe(DescriptionOf<MultiResourceDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;

    Own<StringModel> _title{Translated("Rewards")}, _buttonLabel{Translated("Okay")};
    Own<ArrayModel> _lootItems; // PotentialLootItemDatas

private:
    Ref<UIActionRegistry> _actionRegistry;
};

class ResourceTapTipModelData final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<ResourceTapTipModelData>& type);
    Own<StringModel> TitleModel, MessageModel;
};

class ResourceTapTipDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<ResourceTapTipDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;

    Own<ResourceTapTipModelData> TapTipData;
};

} // namespace Brackwen::Client
