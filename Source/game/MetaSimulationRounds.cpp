// The part of MetaSimulation that records what the player paid for bingo rounds until their results arrive.
#include "core/hashing/FNVHasher.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/liveevents/EventScheduler.h"
#include "game/powerups/PowerupBundles.h"
#include "game/quests/StickerBook.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/ZidorGameSession.h"

namespace Brackwen::Sim::Meta {

void ZidorGameSession::Describe(DescriptionOf<ZidorGameSession>& type) {
    using Self = ZidorGameSession;
    type.Inside<MetaSimulation>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Ticket, SessionID, RoomProto, BetLevel, NumCards, IsHosted, CreationDate, Costs,
            Powerups)
}

int64_t TicketOfOldRound(std::string_view sessionID) {
    return -1 - int64_t{static_cast<uint32_t>(Core::Hashing::HashingExt::FNVHash(sessionID))};
}

void MetaSimulation::DescribeRounds(DescriptionOf<MetaSimulation>& type) {
    using Serialization::SerializedField;
    type.Field("_gameSessions", &MetaSimulation::_gameSessions).Mark(SerializedField());
    type.Field("_settledTickets", &MetaSimulation::_settledTickets).Mark(SerializedField());
    type.Field("_lastTicket", &MetaSimulation::_lastTicket).Mark(SerializedField());
    type.Field("_lastAdventurePointPlayed", &MetaSimulation::_lastAdventurePointPlayed).Mark(SerializedField());
    type.Field("_lastSelectedRoom", &MetaSimulation::LastSelectedRoom).Mark(SerializedField());
    type.Field("LastSelectedRoom", &MetaSimulation::LastSelectedRoom);
    type.Property("LastAdventurePointPlayed", &MetaSimulation::LastAdventurePointPlayed);
    type.Property("GameSessionsCount", &MetaSimulation::GameSessionsCount);
}

// Drops the oldest element beyond the maximum, so that manipulated clients can't bloat the player's state. Regular
// clients never reach it.
template<class T> static void KeepLatest(std::vector<T>& all, size_t max) {
    if (all.size() > max) all.erase(all.begin());
}

void MetaSimulation::StartGameSession(ZidorGameSession session, const std::vector<SpendableAndAmount>& costs) {
    session.CreationDate = Now();
    session.Costs = Serialize(costs);
    _gameSessions.push_back(std::move(session));
    KeepLatest(_gameSessions, 20);
}

MetaSimulation::RoundRecords MetaSimulation::Rounds() const { return {_gameSessions, _settledTickets}; }
void MetaSimulation::SetRounds(RoundRecords rounds) {
    _gameSessions = std::move(rounds.Paid);
    _settledTickets = std::move(rounds.Settled);
}

bool MetaSimulation::HasPaidFor(int64_t ticket) const {
    return std::ranges::count(_gameSessions, ticket, &ZidorGameSession::Ticket) > 0;
}
int64_t MetaSimulation::TicketOf(std::string_view sessionID) const {
    const auto session = std::ranges::find(_gameSessions, sessionID, &ZidorGameSession::SessionID);
    return session == _gameSessions.end() ? 0 : session->Ticket;
}
bool MetaSimulation::IsSettled(int64_t ticket) const { return std::ranges::count(_settledTickets, ticket) > 0; }

// Saves the bet in the bonus round's piggy bank. This must not happen before the round has ended: otherwise, the player
// could empty the piggy bank and still get the bet refunded.
static void SaveBetForBonusRound(MetaSimulation& sim, const ZidorGameSession& session) {
    const ProtoRef<ProtoZidorRoom>& room = session.RoomProto; // a patch may have removed the room or the bet level
    const auto collection = sim.EventScheduler()->GetActiveBonusRoundCollection();
    if (collection && session.BetLevel && room && room->RoomType == ProtoZidorRoom::ERoomType::Single)
        sim.Publish(StickerCollectionPiggyBetSave{collection, RefTo(&sim), session.BetLevel.Proto(), session.NumCards});
}

bool MetaSimulation::EndGameSession(int64_t ticket, bool refundCosts) {
    _settledTickets.push_back(ticket);
    KeepLatest(_settledTickets, 100);
    const auto found = std::ranges::find(_gameSessions, ticket, &ZidorGameSession::Ticket);
    if (found == _gameSessions.end()) return false;
    const ZidorGameSession session = std::move(*found);
    _gameSessions.erase(found);
    if (!refundCosts) {
        SaveBetForBonusRound(*this, session);
        return true;
    }
    std::vector<SerializedCost> costs = session.Costs;
    const auto point = FindAdventurePointOf(*this, session.RoomProto);
    for (const Ref<PowerupsBundle>& bundle : session.Powerups)
        if (point)
            point->ActiveZidorRooms.At(session.RoomProto)
                ->RoomPowerups->AvailablePowerupBundles.push_back({session.NumCards, bundle});
        else // the room has closed, so the price of the powerups is refunded
            std::ranges::copy(bundle->Costs, std::back_inserter(costs));
    RefundRound(*this, session.RoomProto, costs);
    return true;
}

void MetaSimulation::RemoveOldGameSessions(SimTime threshold) {
    std::erase_if(_gameSessions, [&](const ZidorGameSession& each) { return each.CreationDate <= threshold; });
}

int32_t MetaSimulation::GameSessionsCount() const {
    HashSet<std::string> ids;
    for (const ZidorGameSession& session : _gameSessions)
        if (!session.SessionID.empty()) ids.Add(session.SessionID);
    return ids.Count();
}

bool MetaSimulation::HasPowerupsInUnsettledRound(const ProtoRef<ProtoZidorRoom>& room, int32_t numCards,
                                                 bool isSplitByCard) const {
    return std::ranges::any_of(_gameSessions, [&](const ZidorGameSession& each) {
        return each.RoomProto == room && (!isSplitByCard || each.NumCards == numCards) && !each.Powerups.empty();
    });
}

Ref<Adventures::AdventurePoint> MetaSimulation::LastAdventurePointPlayed() const {
    if (_lastAdventurePointPlayed.IsNull()) return {};
    return GetSimInstance<Adventures::AdventurePoint>(_lastAdventurePointPlayed);
}
void MetaSimulation::SetLastAdventurePointPlayed(const Ref<Adventures::AdventurePoint>& point) {
    _lastAdventurePointPlayed = point->InstanceID();
}

} // namespace Brackwen::Sim::Meta
