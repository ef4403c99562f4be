#include "features/awards/AwardRows.h"

#include "game/HardCodedProtoIDs.h"
#include "game/player/Player.h"
#include "game/player/PortraitItems.h"
#include "game/resources/ResourceInventory.h"
#include "screens/ui/GuiHelper.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(AwardSummaryModel, NamedModelCollection, IsShowing, FriendlyName, Award)
QZ_SCREEN_DATA(ModifierModel, NamedModelCollection, FriendlyName, MultiplierValue, IsShowing)
QZ_SCREEN_DATA(LeaderBoardPlayerModel, NamedModelCollection, PlaceString, PlaceInt, Chips, IsPlayer, Name, Title,
               Portrait)

int32_t ChipsIn(const std::vector<GeneratedLoot>& loot) {
    int32_t chips = 0;
    for (const GeneratedLoot& each : loot)
        if (each.Proto.ProtoID() == HardCodedProtoIDs::Resources::Chips) chips += each.WholeAmount();
    return chips;
}

AwardSummaryModel::AwardSummaryModel(std::string friendlyName, const std::vector<GeneratedLoot>& loot,
                                     const Ref<MetaSimulation>& player)
    : Chips(ChipsIn(loot)), FriendlyName(std::move(friendlyName)) {
    std::vector<SpendableAndAmount> amounts;
    for (const GeneratedLoot& each : loot)
        if (const auto resource = each.ProtoAs<ProtoResource>()) // the text omits powerups and chests
            amounts.push_back({player->Resources()->Find(resource->ProtoID()), each.WholeAmount()});
    Award->Set(UI::GuiHelper::GetCostsString(amounts, ' '));
}

void LeaderBoardPlayerModel::SetPlace(int32_t place) {
    PlaceInt->Set(place);
    PlaceString->Set(place > 0 ? UI::GuiHelper::GetOrdinalNumberString(place) : std::string());
}

void LeaderBoardPlayerModel::SetPlayer(const MetaSimulation& player, IProtoResolver& content) {
    IsPlayer->Set(true);
    Name->Set(player.Player()->Name());
    Title->Set(player.Player()->Title());
    Portrait->Set(*player.Player(), content);
}

} // namespace Brackwen::Client
