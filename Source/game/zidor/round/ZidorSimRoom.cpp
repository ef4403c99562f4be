// ZidorSim: sends commands to the room, and handles the room's answers.
#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "game/loot/Reward.h"
#include "game/zidor/content/ZidorAwards.h"
#include "game/zidor/room/Connection.h"
#include "game/zidor/round/RoundCommands.h"
#include "game/zidor/round/ZidorSim.h"
#include "runtime/text/Utf.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Vintrel::Sim::ZidorSim {

// Stays subscribed to the old room, because that room may still have to handle commands from before a reconnect.
void ZidorSim::AttachToRoomSim(const Ref<ZidorRoomSim>& room) {
    _roomSim = room;
    SubscribeToBroadcasts();
}
void ZidorSim::DetachFromRoomSim() {
    if (_roomSim) _roomSim->RemoveListener(RefTo(this));
    _roomSim = nullptr;
}
void ZidorSim::SetConnection(Ref<class Connection> connection) { _connection = std::move(connection); }

// Does nothing if another machine hosts the room, because the host's copy of this simulation sends the command.
void ZidorSim::SendRoomCommand(RoomCommands::Command& command) {
    if (!_roomSim->InitiateCommands) return;
    command.CommandTime = CommandTime();
    command.QzID = QzID();
    _roomSim->HandleCommand(command);
}

// Truncates the name, because all players in the room receive it, and a manipulated client may send a very long one.
void ZidorSim::JoinRoom(const std::string& playerName) {
    static constexpr int32_t cLongestName = 64;
    const auto join = New<RoomCommands::Join>();
    join->CardCount = ZidorCardCount();
    join->PlayerName = CutToUtf16Units(playerName, cLongestName);
    SendRoomCommand(*join);
}
void ZidorSim::ExitGame() { SendRoomCommand(*New<RoomCommands::Leave>()); }
void ZidorSim::RequestRefresh() { SendRoomCommand(*New<RoomCommands::Refresh>()); }

// Answers.

const RoomCommands::Handlers<ZidorSim>& ZidorSim::BroadcastHandlers() {
    using RoomCommands::On;
    static const RoomCommands::Handlers<ZidorSim> sHandlers{On(&ZidorSim::OnJoin), On(&ZidorSim::OnLeave),
                                                            On(&ZidorSim::OnCallZidor), On(&ZidorSim::OnCallJackpot),
                                                            On(&ZidorSim::OnRefresh)};
    return sHandlers;
}

void ZidorSim::HandleBroadcast(RoomCommands::Command& command) {
    QzLogger::LogVerbose("Zidor", "Client {0} handling broadcast of command {1}", QzID(), command.GetType().Name());
    try {
        const auto* handler = BroadcastHandlers().Find(&command.GetType());
        if (!handler)
            throw InvalidOperationException(
                Format("could not find handler for type {0}", command.GetType().FullName()));
        try {
            // The room may answer the player's own command while the command is still being handled.
            if (IsProcessing())
                (*handler)(*this, command);
            else
                Process([&] { (*handler)(*this, command); });
        } catch (...) {
            QzLogger::LogError("Zidor", "ZidorSim HandleCommand QzID {0} exception {1}", command.QzID,
                               std::current_exception());
        }
        SendOrVerifyAnswer(command);
    } catch (...) {
        QzLogger::LogError("ZidorSim", "Client {0} unable to handle broadcast\n{1}", QzID(), std::current_exception());
    }
}

// At the host, sends the answer to the player. On the client, requests the room's whole state if the number of
// remaining bingos differs from the host's.
void ZidorSim::SendOrVerifyAnswer(RoomCommands::Command& command) {
    if (_roomSim->InitiateCommands) {
        if (_connection)
            _connection->Send(RefTo(&command));
        else
            QzLogger::LogNormal("Server", "Client {0} no connection available", QzID());
        return;
    }
    const bool isOfOldRoom = command.Room && command.Room != _roomSim;
    if (isOfOldRoom || !_roomSim->SetRemainingBingos(command)) return;
    if (!_connection)
        return QzLogger::LogError("ZidorSim", "unable to request bingo room state refresh without a connection");
    const auto request = New<RequestRefreshCmd>();
    request->CommandTime = Now();
    _connection->Send(request);
}

template<class TEvent> void ZidorSim::PublishAnswer(const TEvent& event) {
    if (LocalClient()) QzLogger::LogVerbose("Zidor", "ZidorSim publishing event {0}", TypeOf<TEvent>().Name());
    Publish(event);
}

void ZidorSim::CheckRoundStartEvent(bool forceResend) {
    if (!_roomSim->HasRoundStart() || (_publishedRoundStart && !forceResend)) return;
    _publishedRoundStart = true;
    Publish(RoundStartTimeEvent{_roomSim->RoundStartTime()});
}

void ZidorSim::OnJoin(RoomCommands::Join& join) {
    if (join.Event.PlayerCount != 0) {
        PublishAnswer(join.Event);
        CheckRoundStartEvent(false);
    }
    if (join.QzID == QzID()) PublishRoundPlayed();
}

void ZidorSim::PublishRoundPlayed() {
    if (std::exchange(_publishedRoundPlayed, true)) return;
    Publish(WithRoom(PlayedZidorGameEvent{
        .IsMaxBet = IsMaxBetGame(), .ZidorCardCount = ZidorCardCount(), .BetAmount = _betLevel->BetAmount}));
}

void ZidorSim::OnLeave(RoomCommands::Leave& leave) {
    if (leave.Event.PlayerCount != 0) PublishAnswer(leave.Event);
}

void ZidorSim::OnCallZidor(RoomCommands::CallZidor& call) {
    const bool isAccepted = call.Event.Rank > 0;
    const bool isMine = call.QzID == QzID();
    if (isMine && isAccepted) OnMyZidor(call);
    if (isMine && RoomType() == ProtoZidorRoom::ERoomType::Single) // the card is locked even if the call was refused
        Publish(WithRoom(
            CardStateUpdateEvent{.CardIndex = call.CardIndex, .CardState = GetZidorCard(call.CardIndex)->CardState()}));
    if (!isAccepted) return;
    if (isMine)
        PublishAnswer(
            WithRoom(LocalPlayerCalledZidorEvent{.Zidor = call.Zidor,
                                                 .TotalBingosOnCard = GetZidorCard(call.CardIndex)->CalledZidorCount(),
                                                 .CardIndex = call.CardIndex}));
    PublishAnswer(call.Event);
}

static std::string Refusal(std::string_view call, const ProtoRef<ProtoZidorPattern>& pattern,
                           const ZidorCardData& card) {
    return Format("HandleBroadcast :: {0} bingo pattern {1} not valid for card with daubs {2}", call,
                  pattern->DaubPattern, card.DaubPattern());
}

void ZidorSim::OnMyZidor(RoomCommands::CallZidor& call) {
    ZidorCardData& card = *GetZidorCard(call.CardIndex);
    const int32_t bingosBefore = card.CalledZidorCount();
    if (RoomType() == ProtoZidorRoom::ERoomType::Classic && !card.MarkZidorCalled(call.Zidor))
        throw InvalidOperationException(Refusal("CallZidor", call.Zidor, card));
    AwardZidorLoot(call.CardIndex, bingosBefore, call.Event.Rank);
}

void ZidorSim::OnCallJackpot(RoomCommands::CallJackpot& call) {
    if (!call.Event.Pattern.HasValue() || call.QzID != QzID()) return;
    ZidorCardData& card = *GetZidorCard(call.CardIndex);
    if (!card.MarkZidorCalled(call.Zidor)) {
        const std::string refusal = Refusal("CallJackpot", call.Zidor, card);
        if (RoomType() == ProtoZidorRoom::ERoomType::Classic) throw InvalidOperationException(refusal);
        return QzLogger::LogError("Zidor", "{0}", refusal);
    }
    AwardJackpotLoot(call.CardIndex, call.Zidor);
    PublishAnswer(WithRoom(
        LocalPlayerCalledJackpotEvent{.Pattern = call.Zidor, .BetLevel = _betLevel, .CardIndex = call.CardIndex}));
}

std::vector<LocalPlayerCalledZidorEvent> ZidorSim::CatchUp(const ZidorSim& copy) {
    std::vector<LocalPlayerCalledZidorEvent> missed;
    Process([&] {
        if (_roomSim->KnowsPlayer(QzID())) PublishRoundPlayed();
        for (const Ref<ZidorCardData>& card : _cards) {
            const int32_t index = card->CardIndex();
            const ZidorCardData& hostCard = *copy.GetZidorCard(index);
            ZidorCardData::Patterns known = card->CalledBingos(); // may contain the instant bingo several times
            for (const auto& pattern : hostCard.CalledBingos()) {
                if (const auto same = std::ranges::find(known, pattern); same != known.end())
                    known.erase(same);
                else if (card->MarkZidorCalled(pattern))
                    PublishAnswer(missed.emplace_back(WithRoom(LocalPlayerCalledZidorEvent{
                        .Zidor = pattern, .TotalBingosOnCard = card->CalledZidorCount(), .CardIndex = index})));
            }
            for (const auto& pattern : hostCard.CalledJackpots())
                if (card->MarkZidorCalled(pattern))
                    PublishAnswer(WithRoom(
                        LocalPlayerCalledJackpotEvent{.Pattern = pattern, .BetLevel = _betLevel, .CardIndex = index}));
            // Revealing the required items locks the card, and counts as a bingo without a pattern. An instant bingo
            // from a powerup leaves the card open.
            const MultiZidorData* award = copy._endOfGameMessage->ZidorBonusAwards.Find(index);
            if (hostCard.CardState() == ZidorCardData::ECardState::Locked && award &&
                _endOfGameMessage->ZidorBonusAwards.TryAdd(index, *award))
                PublishAnswer(missed.emplace_back(WithRoom(LocalPlayerCalledZidorEvent{.CardIndex = index})));
        }
        PublishAnswer(_roomSim->GetPlayerCounts());
        CheckRoundStartEvent(false);
    });
    return missed;
}

// Awards.

// Returns a context with its own random source. Clients handle the room's answers later than the host does, so awards
// must not use the round's random numbers.
Ref<BetContext> ZidorSim::GetAwardContext(int32_t cardIndex, int32_t award) {
    const int32_t seed = Core::Hashing::FNVHasher()
                             .Combine(_roomSim->Balls())
                             .Combine(HashOf(QzID()))
                             .Combine(cardIndex)
                             .Combine(award)
                             .Hash();
    return New<BetContext>(New<LCGRandomAdapter>(New<LCGRandom>(seed)), _betLevel.Proto(), RefTo(this));
}

void ZidorSim::AwardZidorLoot(int32_t cardIndex, int32_t zidorIndex, int32_t rank) {
    const Ref<ProtoZidorRoom> room = _roomSim->Proto();
    const Loot loot = RollLoot(*room->GetZidorPlaceReward(rank), GetAwardContext(cardIndex, rank));
    AddZidorLoot(rank, loot);
    if (static_cast<size_t>(zidorIndex) < room->ZidorRewards.size())
        SetZidorAward(cardIndex, zidorIndex, room->ZidorRewards[static_cast<size_t>(zidorIndex)]);
    for (const char* stat : {"lifetime_bingos", "daily_bingos", "weekly_bingos"}) ReportStat(stat);
    ReportStat(std::string(room->ProtoName()) + "_total_win_amount", GetChipWinningFromLoot(loot));
}

void ZidorSim::AwardJackpotLoot(int32_t cardIndex, const ProtoRef<ProtoZidorPattern>& pattern) {
    const Ref<ProtoZidorRoom> room = _roomSim->Proto();
    std::vector<Ref<ZidorJackpot>> jackpots{room->RoomJackpot};
    jackpots.insert(jackpots.end(), _betLevel->Jackpots.begin(), _betLevel->Jackpots.end());
    const auto jackpot = std::ranges::find(jackpots, pattern, [](const auto& each) { return each->JackpotPattern; });
    if (jackpot == jackpots.end() || !(*jackpot)->JackpotRewards)
        return QzLogger::LogError("ZidorSim", "Jackpot did not define any loot.");
    const Loot loot = RollLoot(*(*jackpot)->JackpotRewards, GetAwardContext(cardIndex, pattern.ProtoID()));
    Loot& all = _endOfGameMessage->JackpotLoot;
    all.insert(all.end(), loot.begin(), loot.end());
    for (const char* stat : {"lifetime_jackpots", "daily_jackpots", "weekly_jackpots"}) ReportStat(stat);
    ReportStat(std::string(room->ProtoName()) + "_total_win_amount", GetChipWinningFromLoot(loot));
}

} // namespace Vintrel::Sim::ZidorSim
