#include "features/room/RoomModels.h"

#include "game/HardCodedProtoIDs.h"
#include "game/loot/LootContexts.h"
#include "game/loot/LootPreview.h"
#include "game/quests/Stickers.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(PowerupCardModel, NamedModelCollection, Icon, FriendlyName, FriendlyDescription, QualityFriendlyName,
               QualityValue, CardBackground, HaveCardBackground)
QZ_SCREEN_DATA(JackpotPatternSpaceModel, NamedModelCollection, RequiredForJackpot)
QZ_SCREEN_DATA(JackpotPatternModel, NamedModelCollection, Spaces)
QZ_SCREEN_DATA(JackpotDisplayModel, NamedModelCollection, JackpotPattern, IsAnimating, PatternProtoID,
               JackpotAwardAmount)
QZ_SCREEN_DATA(OpponentZidorCallModel, NamedModelCollection, PlayerName, Portrait, ShowAvatar)

void PowerupCardModel::Set(const Ref<ProtoPowerup>& proto) {
    if (!proto) return;
    Proto = proto;
    Icon->Set(proto->Icon);
    FriendlyName->Set(TextOf(proto->FriendlyName));
    FriendlyDescription->Set(TextOf(proto->FriendlyDescription));
    if (const auto quality = proto->Rarity.Proto()) {
        QualityFriendlyName->Set(TextOf(quality->FriendlyName));
        QualityValue->Set(quality->Value);
    }
    HaveCardBackground->Set(!proto->CardBackground.empty());
    CardBackground->Set(proto->CardBackground);
}

void JackpotPatternModel::SetPattern(const Ref<ProtoZidorPattern>& pattern) {
    ArrayModel::Elements spaces;
    const auto& columns = pattern->Pattern;
    for (size_t row = 0; !columns.empty() && row < columns.front().size(); ++row)
        for (const auto& column : columns) // other columns may be shorter than the first
            spaces.push_back(New<JackpotPatternSpaceModel>(row < column.size() && column[row]));
    Spaces->Clear();
    Spaces->AddRange(spaces);
}

JackpotDisplayModel::JackpotDisplayModel(const Ref<Sim::Proto::ZidorJackpot>& jackpot,
                                         const Ref<MetaSimulation>& metaSim)
    : ZidorJackpot(jackpot), PatternProtoID(std::to_string(jackpot->JackpotPattern.ProtoID())),
      JackpotAwardAmount(JackpotAmountOf(*jackpot, metaSim, HardCodedProtoIDs::Resources::Chips).value_or(0)) {
    if (const auto pattern = jackpot->JackpotPattern.Proto()) JackpotPattern->SetPattern(pattern);
}

std::optional<int32_t> JackpotAmountOf(const Sim::Proto::ZidorJackpot& jackpot, const Ref<MetaSimulation>& metaSim,
                                       std::optional<int32_t> resourceProtoID) {
    if (!jackpot.JackpotRewards) return {};
    for (const Sim::PotentialLoot& loot : Sim::PreviewLoot(*jackpot.JackpotRewards, New<LootMetaSimContext>(metaSim)))
        if (loot.lootType == LootType::Resource && loot.ProtoID == resourceProtoID.value_or(loot.ProtoID))
            return loot.LowerRange;
    return {};
}

void OpponentZidorCallModel::Clear() {
    PlayerName->Set("");
    Portrait->Set({}, {}, {}, false);
    ShowAvatar->Set(true);
}

} // namespace Brackwen::Client
