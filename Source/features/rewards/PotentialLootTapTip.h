#pragma once
// A tap tip that explains a reward that the player may receive.
//
//     return {.Data = {&TypeOf<PotentialLootTapTipDataProvider>(), New<PotentialLootTapTipIntent>(RefTo(this))}};
#include "features/MetaDataProvider.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"

namespace Brackwen::Client {

class PotentialLootItemData;

struct PotentialLootTapTipIntent final : Object, IIntent {
    explicit PotentialLootTapTipIntent(Ref<const PotentialLootItemData> model) : ModelData(std::move(model)) {}
    const Ref<const PotentialLootItemData> ModelData;
};

class PotentialLootTapTipDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<PotentialLootTapTipDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    Own<GenericTapTipModelData> TapTipData;

private:
    std::string GetMessageForDisplay(const PotentialLootItemData& reward) const;
};

} // namespace Brackwen::Client
