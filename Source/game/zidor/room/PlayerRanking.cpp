#include "game/zidor/room/PlayerRanking.h"

#include "game/zidor/room/ZidorRoomSim.h"
#include "game/zidor/room/bots/BotContext.h"

#include <numeric>

namespace Vintrel::Sim::ZidorSim {

bool PlayerState::IsAllCardCalled(int32_t cardCount) const {
    return std::accumulate(BingosOnCard.begin(), BingosOnCard.end(), 0) >= cardCount;
}

void PlayerState::UpdateForZidor(const ZidorRoomSim& room, int32_t cardIndex, int32_t rank) {
    if (FirstZidorCalled == cNoZidor) FirstZidorCalled = rank;
    LastZidorCalled = rank;
    if (!Context) return;
    Value += room.Proto()->GetZidorPlaceRank(Context, rank);
    if (cardIndex >= 0 && static_cast<size_t>(cardIndex) < BingosOnCard.size())
        ++BingosOnCard[static_cast<size_t>(cardIndex)];
}

PlayerRankValue PlayerState::GetRankValue(int64_t qzid, const ZidorRoomSim& room) const {
    if (!Context) return {qzid, Value, FirstZidorCalled};
    int32_t winnings = Value;
    for (int32_t bingos : BingosOnCard) winnings += room.Proto()->GetZidorCardRank(Context, bingos);
    return {qzid, Context->GetRankValue(qzid, winnings), FirstZidorCalled};
}

} // namespace Vintrel::Sim::ZidorSim
