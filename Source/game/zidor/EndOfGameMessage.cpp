#include "game/zidor/EndOfGameMessage.h"

#include "game/HardCodedProtoIDs.h"
#include "game/loot/EventLootTables.h"
#include "game/quests/StickerCollections.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ZidorAwards.h"

namespace Vintrel::Sim::ZidorSim {

QZ_SERIALIZED_RECORD(MultiZidorData, NumBingos, LootProtoRef)

void EndOfGameMessage::Describe(DescriptionOf<EndOfGameMessage>& type) {
    using Self = EndOfGameMessage;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, Ticket, Powerups, BetLevel, ZidorLeaderboardAwards, ZidorBonusAwards, BoardLoot,
            LootContainers, JackpotLoot, LootModifiers, RoomData, RoomItemLoot, ReceivedQuadPowerballBonus,
            QuadPowerballBonusAmount, HighestZidorPlace, Connected, NumberOfDaubs, EventBoostActive,
            PassPointBoostActive, NumberOfCards, CurrentEventCollection, BonusRoundEventCollection)
    type.Field("_eventLootTables", &Self::EventLootTables).Mark(Serialization::SerializedField());
    type.Field("_zidorRoundels", &Self::ZidorRoundels).Mark(Serialization::SerializedField());
    // For expressions in the content.
    type.Field("EventLootTables", &Self::EventLootTables);
    type.Field("ZidorRoundels", &Self::ZidorRoundels);
}

static int32_t CountChips(const EndOfGameMessage::Loot& loot) {
    int32_t chips = 0;
    for (const GeneratedLoot& each : loot)
        if (each.Proto.ProtoID() == HardCodedProtoIDs::Resources::Chips) chips += each.WholeAmount();
    return chips;
}

int32_t EndOfGameMessage::GetPlayerRankValue(const Ref<ProtoZidorBetLevel>& betLevel) const {
    int32_t chips = CountChips(BoardLoot) + CountChips(JackpotLoot);
    for (const auto& [place, loot] : ZidorLeaderboardAwards) chips += CountChips(loot);
    const auto bet = New<BetContext>(nullptr, betLevel);
    for (const auto& [card, award] : ZidorBonusAwards)
        if (award.LootProtoRef) chips += ProtoZidorRoom::GetChipCount(bet, award.LootProtoRef->Award);
    return chips;
}

bool EndOfGameMessage::HasWon() const {
    return HighestZidorPlace >= 0 || !JackpotLoot.empty() || CountChips(RoomItemLoot) > 0;
}

} // namespace Vintrel::Sim::ZidorSim
