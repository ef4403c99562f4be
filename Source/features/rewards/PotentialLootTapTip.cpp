#include "features/rewards/PotentialLootTapTip.h"

#include "features/rewards/PotentialLootItemData.h"
#include "game/HardCodedStrings.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(PotentialLootTapTipDataProvider, MetaDataProvider, TapTipData)

void PotentialLootTapTipDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto opened = intent.As<PotentialLootTapTipIntent>();
    if (!opened) return;
    TapTipData->TitleModel->Set(opened->ModelData->friendlyName->Value());
    TapTipData->MessageModel->Set(GetMessageForDisplay(*opened->ModelData));
}

// Experience has generic texts, because the content has no description for it.
std::string PotentialLootTapTipDataProvider::GetMessageForDisplay(const PotentialLootItemData& reward) const {
    namespace Strings = HardCodedProtoIDs::Strings;
    const int32_t lower = reward.lowerRange->Value(), upper = reward.upperRange->Value();
    switch (reward.PotentialLoot ? reward.PotentialLoot->lootType : LootType::None) {
    case LootType::CharacterExperience:
        return Services().Text(lower == upper ? Strings::ExperienceLootTapTip : Strings::ExperienceMultiLootTapTip,
                               lower, upper);
    case LootType::PlayerExperience:
        return Services().Text(lower == upper ? Strings::PlayerExperienceLootTapTip
                                              : Strings::PlayerExperienceMultiLootTapTip,
                               lower, upper);
    default: return reward.friendlyDescription->Value();
    }
}

} // namespace Brackwen::Client
