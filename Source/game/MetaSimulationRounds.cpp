// What the player's rounds of bingo leave behind: the sessions that he has asked and paid for.
#include "game/MetaSimulation.h"
#include "game/adventures/AdventurePoint.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Meta {

void ZidorGameSession::Describe(DescriptionOf<ZidorGameSession>& type) {
    using Self = ZidorGameSession;
    type.Inside<MetaSimulation>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, SessionID, RoomProto, BetLevel, NumCards, CreationDate, Costs)
}

void MetaSimulation::DescribeRounds(DescriptionOf<MetaSimulation>& type) {
    using Serialization::SerializedField;
    type.Field("_gameSessions", &MetaSimulation::_gameSessions).Mark(SerializedField());
    type.Field("_lastAdventurePointPlayed", &MetaSimulation::_lastAdventurePointPlayed).Mark(SerializedField());
    type.Field("_lastSelectedRoom", &MetaSimulation::LastSelectedRoom).Mark(SerializedField());
    type.Field("LastSelectedRoom", &MetaSimulation::LastSelectedRoom);
    type.Property("LastAdventurePointPlayed", &MetaSimulation::LastAdventurePointPlayed);
    type.Property("GameSessionsCount", &MetaSimulation::GameSessionsCount);
}

// No game has so many rounds open, but a client made by hand could fill the player's state with them. The oldest go.
static constexpr int64_t cMostOpen = 20;
template<class F> static void RemoveOldestOf(std::vector<ZidorGameSession>& sessions, const F& isOne) {
    if (std::ranges::count_if(sessions, isOne) > cMostOpen) sessions.erase(std::ranges::find_if(sessions, isOne));
}

void MetaSimulation::AskForGameSession(ZidorGameSession session) {
    session.CreationDate = Now();
    _gameSessions.push_back(session);
    RemoveOldestOf(_gameSessions, [&](const auto& each) { return each.IsUnpaidGameOf(session); });
}

bool MetaSimulation::HasAskedFor(const ZidorGameSession& session) const {
    return std::ranges::any_of(_gameSessions, [&](const auto& each) { return each.IsUnpaidGameOf(session); });
}

void MetaSimulation::StartGameSession(ZidorGameSession session, const std::vector<SpendableAndAmount>& costs) {
    const auto asked =
        std::ranges::find_if(_gameSessions, [&](const auto& each) { return each.IsUnpaidGameOf(session); });
    if (asked != _gameSessions.end()) _gameSessions.erase(asked);
    session.CreationDate = Now();
    for (const auto& [spendable, amount] : costs)
        if (const auto resource = spendable.As<Resource>()) session.Costs.push_back({resource->GetProtoId(), amount});
    _gameSessions.push_back(std::move(session));
    RemoveOldestOf(_gameSessions, [](const auto& each) { return !each.SessionID.empty(); });
}

bool MetaSimulation::HasPaidFor(const std::string& sessionID, const ProtoRef<ProtoZidorBetLevel>& betLevel,
                                int32_t numCards) const {
    return std::ranges::any_of(_gameSessions, [&](const ZidorGameSession& each) {
        if (each.SessionID != sessionID) return false;
        const bool isKnown = each.NumCards > 0 && betLevel; // content may have lost the bet meanwhile
        return !isKnown || (each.NumCards == numCards && each.BetLevel == betLevel);
    });
}

// Those that aren't paid have no id, by which a client could end them.
bool MetaSimulation::EndGameSession(const std::string& sessionID, const ProtoRef<ProtoZidorRoom>& room,
                                    bool refundCosts) {
    if (sessionID.empty()) return false;
    const auto session = std::ranges::find_if(_gameSessions, [&](const ZidorGameSession& each) {
        return each.SessionID == sessionID && each.RoomProto == room;
    });
    if (session == _gameSessions.end()) return false;
    if (refundCosts) {
        for (const auto& [id, amount] : session->Costs)
            if (const Ref<Resource> resource = _resourceInventory->Find(id)) resource->Credit(amount);
        if (const Ref<ZidorRoom> played = LastRoomPlayed(*this, room);
            played && played->LatestRound && played->LatestRound->SessionID == sessionID)
            for (const Ref<PowerupsBundle>& bundle : std::exchange(played->LatestRound->Powerups, {}))
                played->RoomPowerups->AvailablePowerupBundles.push_back({session->NumCards, bundle});
    }
    _gameSessions.erase(session);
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

Ref<Adventures::AdventurePoint> MetaSimulation::LastAdventurePointPlayed() const {
    if (_lastAdventurePointPlayed.IsNull()) return {};
    return GetSimInstance<Adventures::AdventurePoint>(_lastAdventurePointPlayed);
}
void MetaSimulation::SetLastAdventurePointPlayed(const Ref<Adventures::AdventurePoint>& point) {
    _lastAdventurePointPlayed = point->InstanceID();
}

} // namespace Brackwen::Sim::Meta
