#include "game/zidor/cards/CardDealing.h"

#include "game/zidor/cards/SingleRoomLayoutGenerator.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "runtime/text/Format.h"
#include "simulation/random/RandomPicks.h"

#include <numeric>

namespace Vintrel::Sim::ZidorSim {

static Array<int32_t> ShuffledNumbers(IRandomNumberGenerator& random, int32_t first, int32_t count) {
    Array<int32_t> numbers(static_cast<size_t>(count));
    std::iota(numbers.begin(), numbers.end(), first);
    Shuffle(random, numbers);
    return numbers;
}

// Each column has its own range of numbers.
static Array<int32_t> DrawNumbers(IRandomNumberGenerator& random, const ProtoZidorCard& card) {
    Array<int32_t> numbers;
    for (int32_t column = 0; column < card.Columns; ++column) {
        const Array<int32_t> drawn = ShuffledNumbers(random, column * card.ValuesPerColumn + 1, card.ValuesPerColumn);
        numbers.insert(numbers.end(), drawn.begin(), drawn.begin() + card.Rows);
    }
    return numbers;
}

static ZidorCardData::RandomOrders DrawOrders(IRandomNumberGenerator& random, const ProtoZidorCard& card) {
    ZidorCardData::RandomOrders orders;
    for (int32_t type = 0; type < static_cast<int32_t>(ZidorCardData::RandomVisit::Count); ++type)
        orders.push_back(ShuffledNumbers(random, 0, card.Count()));
    return orders;
}

static void CheckScript(const ProtoScriptedZidorGame& game, const ProtoZidorCard& card, size_t cardCount) {
    const auto& cards = game.ZidorCardNumbers;
    if (cards.size() < cardCount)
        throw InvalidOperationException(
            Format("Scripted game '{0}' has {1} cards, not {2}.", game.ProtoPath(), cards.size(), cardCount));
    for (const Array<int32_t>& numbers : cards)
        if (numbers.size() != static_cast<size_t>(card.Count()))
            throw InvalidOperationException(Format("Scripted game '{0}' has a card of {1} numbers for {2} spaces.",
                                                   game.ProtoPath(), numbers.size(), card.Count()));
}

ZidorCards GenerateZidorCards(IRandomNumberGenerator& random, const ProtoRef<ProtoZidorCard>& card,
                              const ZidorCardData::Patterns& patterns, int32_t cardCount,
                              const Ref<ProtoScriptedZidorGame>& scriptedGame,
                              const ProtoRef<ProtoSingleZidorRoomData>& singleRoomData) {
    std::vector<Ref<SingleCardData>> items(static_cast<size_t>(cardCount));
    if (singleRoomData.HasValue())
        items = SingleRoomLayoutGenerator::GenerateSingleCardData(cardCount, singleRoomData, random, card);
    const Ref<ProtoZidorCard> proto = card.Proto();
    if (scriptedGame) CheckScript(*scriptedGame, *proto, items.size());
    const bool hasPlacements = scriptedGame && scriptedGame->PowerupsPlacements.size() == items.size();

    ZidorCards cards;
    for (size_t i = 0; i < items.size(); ++i) {
        Array<int32_t> numbers = scriptedGame ? scriptedGame->ZidorCardNumbers[i] : DrawNumbers(random, *proto);
        auto orders = hasPlacements ? scriptedGame->PowerupsPlacements[i] : DrawOrders(random, *proto);
        cards.push_back(New<ZidorCardData>(proto, static_cast<int32_t>(i), numbers, std::move(orders), patterns,
                                           std::move(items[i])));
    }
    return cards;
}

ZidorCards GenerateZidorCards(IRandomNumberGenerator& random, const ProtoZidorRoom& room, int32_t cardCount,
                              const ProtoRef<ProtoZidorBetLevel>& betLevel,
                              const Ref<ProtoScriptedZidorGame>& scriptedGame) {
    const bool hasItems = room.RoomType == ProtoZidorRoom::ERoomType::Single;
    ZidorCardData::Patterns patterns;
    if (!hasItems) patterns.assign(room.ZidorPatterns.begin(), room.ZidorPatterns.end());
    for (const Ref<ZidorJackpot>& jackpot : betLevel->Jackpots) patterns.push_back(jackpot->JackpotPattern);
    if (room.RoomJackpot->JackpotPattern.HasValue()) patterns.push_back(room.RoomJackpot->JackpotPattern);
    return GenerateZidorCards(random, room.ZidorCard, patterns, cardCount, scriptedGame,
                              hasItems ? room.SingleRoomData : nullptr);
}

ZidorCards GenerateZidorCards(IRandomNumberGenerator& random, const ProtoZidorRoom& room, int32_t cardCount) {
    return GenerateZidorCards(random, room.ZidorCard, {room.ZidorPatterns.begin(), room.ZidorPatterns.end()},
                              cardCount);
}

} // namespace Vintrel::Sim::ZidorSim
