#include "features/prebingo/ZidorChoices.h"

#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/GameChoices.h"

namespace Brackwen::Client {

void ZidorChoices::Describe(DescriptionOf<ZidorChoices>& type) {
    type.Base<Object>().Implements<IZidorChoices>();
    type.Constructor<>();
    type.Injects(&ZidorChoices::_player, &ZidorChoices::_commandDispatcher);
}

Task<> ZidorChoices::ReportRoom(Ref<ProtoZidorRoom> room) {
    if (_player->Sim()->LastSelectedRoom == ProtoRef<ProtoZidorRoom>(room)) return CompletedTask();
    const auto selected = New<RoomSelectedCmd>();
    selected->Room = room;
    return _commandDispatcher->DispatchAsync(selected);
}

Task<> ZidorChoices::ReportCards(SelectedZidorCards cards) {
    const auto selected = New<PlayerSelectedZidorCardsCmd>();
    selected->CasinoName = std::move(cards.CasinoName);
    selected->NumCards = cards.NumCards;
    selected->BetLevel = cards.BetLevel;
    selected->IsMaxBet = cards.IsMaxBet;
    selected->Jackpot = cards.Jackpot;
    return _commandDispatcher->DispatchAsync(selected);
}

Task<> ZidorChoices::ReportUnaffordableBet() {
    return _commandDispatcher->DispatchAsync(New<NotEnoughResourceForPreviousBetCmd>());
}

} // namespace Brackwen::Client
