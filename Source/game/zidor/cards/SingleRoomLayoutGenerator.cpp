#include "game/zidor/cards/SingleRoomLayoutGenerator.h"

#include "runtime/text/Format.h"
#include "simulation/random/RandomPicks.h"

#include <numeric>

namespace Vintrel::Sim::ZidorSim::SingleRoomLayoutGenerator {

// Returns the definition for rounds with this number of cards.
static const ProtoSingleRoomCard& FindRoomCard(const ProtoSingleZidorRoomData& room, int32_t numberCard) {
    for (const ProtoRef<ProtoSingleRoomCard>& card : room.RoomCards)
        if (card->NumberCard == numberCard && !card->CardLayout->ItemLayouts.empty()) return *card.Get();
    throw InvalidOperationException(
        Format("'{0}' has no layout of items for {1} cards.", room.ProtoPath(), numberCard));
}

std::vector<Ref<SingleCardData>> GenerateSingleCardData(int32_t numberCard,
                                                        const ProtoRef<ProtoSingleZidorRoomData>& singleZidorRoomData,
                                                        IRandomNumberGenerator& random,
                                                        const ProtoRef<ProtoZidorCard>& cardProto) {
    if (numberCard < 1 || numberCard > 4) throw ArgumentException("cardCount has invalid");
    if (!singleZidorRoomData) throw ArgumentNullException("singleZidorRoomData", "is null");
    const ProtoSingleRoomCard& roomCard = FindRoomCard(*singleZidorRoomData.Get(), numberCard);
    const Array<ProtoRef<ProtoSingleItemLayout>>& layouts = roomCard.CardLayout->ItemLayouts;
    std::vector<int32_t> remaining(layouts.size());
    std::iota(remaining.begin(), remaining.end(), 0);

    std::vector<Ref<SingleCardData>> cards;
    for (int32_t card = 0; card < numberCard; ++card) {
        int32_t layout = remaining.front();
        if (remaining.size() > 1) {
            const int32_t drawn = QzUtils::RandomIndexByWeight(
                remaining, random, [&](int32_t each) { return layouts[static_cast<size_t>(each)]->Weight; });
            if (drawn > 0) layout = remaining[static_cast<size_t>(drawn)];
            std::erase(remaining, layout);
        }
        cards.push_back(New<SingleCardData>(card, *singleZidorRoomData.Get(), cardProto, roomCard.ZidorConditions,
                                            New<SingleItemDistributionData>(roomCard.CardLayout, layout)));
    }
    return cards;
}

} // namespace Vintrel::Sim::ZidorSim::SingleRoomLayoutGenerator
