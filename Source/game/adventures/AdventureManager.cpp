#include "game/adventures/AdventureManager.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureEvents.h"
#include "game/player/PlayerEvents.h"
#include "game/tutorial/TutorialEvents.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "simulation/Hierarchy.h"

#include <algorithm>
#include <ranges>

namespace Brackwen::Sim::Adventures {

void AdventureManager::Describe(DescriptionOf<AdventureManager>& type) {
    using Self = AdventureManager;
    using Serialization::SerializedField;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("adventures", &Self::_adventures).Mark(SerializedField());
    type.Field("adventureCompletions", &Self::_adventureCompletions).Mark(SerializedField());
    type.Field("adventurePointCompletions", &Self::_adventurePointCompletions).Mark(SerializedField());
    type.Field("latestCampaignAdventurePoint", &Self::_latestCampaignPoint).Mark(SerializedField());

    QZ_EACH(QZ_PROPERTY, LatestCampaignAdventurePoint)
    QZ_EACH(QZ_METHOD, GetAdventure, IsAdventurePointUnlocked, GetStarsForAdventurePoint, GetCasinoUnlockCount,
            GetStars, IsAdventureCompleted, IsAdventurePointCompleted, AdventurePointCompletionCount, GetAdventures)
    type.Method("GetAdventurePoints",
                static_cast<Points (Self::*)(const Ref<ProtoAdventurePoint>&) const>(&Self::GetAdventurePoints),
                {"proto"});
    type.Method("GetAdventurePoints", &Self::PointsOfRoom, {"room"});
    type.Method("GetAdventurePointIndex", &Self::IndexOfRoom, {"room"});
}

Ref<Adventure> AdventureManager::AddPersistentAdventure(const Ref<ProtoAdventure>& proto) {
    return AddScheduledAdventure(proto, Sim()->Now(), DateTime::MaxValue);
}

// Marks adventure points that are open from the beginning as seen, so that the game doesn't announce them.
void AdventureManager::AddFirstAdventures() {
    for (const Ref<ProtoAdventure>& proto : HardCodedProtoIDs::AutoStartAdventures(*Sim()->ProtoResolver())) {
        if (GetCurrentAdventure(proto)) continue;
        for (const Ref<AdventurePoint>& point : AddPersistentAdventure(proto)->GetPoints()) {
            point->HasPlayerSeenActivate = point->State() != PointState::Inactive;
            point->HasPlayerSeenUnlock = point->IsOpen();
        }
    }
}

// Copies the player's progress from the former adventure point: the stars, the last bet level, and each room's powerups
// and "seen" flags.
static void CopyProgress(const AdventurePoint& former, AdventurePoint& point) {
    point.PreviousBetLevel = former.PreviousBetLevel;
    point.ActiveZidorRooms = former.ActiveZidorRooms;
    point.InitializeZidorRoomsList();
    point.SetStars(std::max(point.Stars, former.Stars));
}

Ref<Adventure> AdventureManager::AddScheduledAdventure(const Ref<ProtoAdventure>& proto, TimeSpan duration) {
    return AddScheduledAdventure(proto, Sim()->Now(), Sim()->Now() + duration);
}

Ref<Adventure> AdventureManager::AddScheduledAdventure(const Ref<ProtoAdventure>& proto, SimTime startTime,
                                                       SimTime expirationTime) {
    // A recurring live event adds its adventure again. The previous instance is removed, because links and rooms would
    // still lead to it. If it hasn't expired yet, it's only removed if the new instance starts immediately. The later
    // expiration time then applies, so that players don't lose time.
    Points former;
    for (const Ref<Adventure>& each : std::vector(_adventures)) {
        const bool isOver = each->State() == AdventureState::Expired;
        if (!each->IsOf(proto) || each->IsPersistent() || (!isOver && startTime > Sim()->Now())) continue;
        if (!isOver) expirationTime = std::max(expirationTime, each->ExpirationTime());
        former.insert(former.end(), each->AllPoints().begin(), each->AllPoints().end());
        RemoveAdventure(each);
    }
    const auto adventure = New<Adventure>(proto, startTime.ToDateTime(), expirationTime.ToDateTime());
    AddChild(adventure);
    _adventures.push_back(adventure);
    adventure->Initialize();
    for (const Ref<AdventurePoint>& point : adventure->AllPoints())
        // Iterates in reverse, so that the values of the first instance are copied last and prevail: players could only
        // play in that instance.
        for (const Ref<AdventurePoint>& each : std::views::reverse(former))
            if (each->IsOf(point->Proto())) CopyProgress(*each, *point);
    return adventure;
}

void AdventureManager::RemoveAdventure(const Ref<Adventure>& adventure) {
    const Ref<Adventure> leaving = adventure; // a copy, because the argument may be an element of _adventures
    DetachAdventure(leaving);
    std::erase(_adventures, leaving);
}

void AdventureManager::DetachAdventure(const Ref<Adventure>& adventure) {
    if (const auto latest = LatestCampaignAdventurePoint(); latest && latest->Adventure() == adventure)
        _latestCampaignPoint = {};
    RemoveFromSimAndHierarchy(adventure);
}

void AdventureManager::StartSession() {
    std::erase(_adventures, nullptr);
    for (const Ref<Adventure>& adventure : std::vector(_adventures)) {
        if (adventure->Proto()) continue;
        for (const Ref<AdventurePoint>& point : adventure->AllPoints()) point->CloseRoomsExcept({});
        RemoveAdventure(adventure);
    }
    AddFirstAdventures(); // the content may have added new ones
    for (const Ref<Adventure>& adventure : _adventures) adventure->StartSession();
    EvaluateUnlocks();
    // The adventure point may have been removed because its content no longer exists.
    if (const auto latest = LatestCampaignAdventurePoint(); latest && !latest->Sim()) _latestCampaignPoint = {};
}

Ref<Adventure> AdventureManager::GetAdventure(const Ref<ProtoAdventure>& proto) const {
    const auto found = std::ranges::find_if(_adventures, [&](const auto& adventure) { return adventure->IsOf(proto); });
    return found == _adventures.end() ? nullptr : *found;
}

Ref<Adventure> AdventureManager::GetCurrentAdventure(const Ref<ProtoAdventure>& proto) const {
    const auto found = std::ranges::find_if(_adventures, [&](const auto& adventure) {
        return adventure->IsOf(proto) && adventure->State() != AdventureState::Expired;
    });
    return found == _adventures.end() ? nullptr : *found;
}

Ref<AdventurePoint> AdventureManager::CurrentPoint() const {
    if (const auto latest = LatestCampaignAdventurePoint()) return latest;
    const Points open = FindPoints([](const AdventurePoint& point) { return point.IsOpen(); });
    return open.empty() ? nullptr : open.back();
}

// Calls `visit` for all adventure points on the map that pass the test. Each telemetry record does this, so the test
// runs before IsVisible(), which is slower because it looks up the content.
template<class Test, class Visitor>
void AdventureManager::ForEachVisiblePoint(const Test& test, const Visitor& visit) const {
    for (const Ref<Adventure>& adventure : _adventures)
        for (const Ref<AdventurePoint>& point : adventure->AllPoints())
            if (test(*point) && point->IsVisible()) visit(point);
}
template<class Test> AdventureManager::Points AdventureManager::FindPoints(const Test& test) const {
    Points found;
    ForEachVisiblePoint(test, [&](const Ref<AdventurePoint>& point) { found.push_back(point); });
    return found;
}

AdventureManager::Points AdventureManager::GetAdventurePoints(const Ref<ProtoAdventurePoint>& proto) const {
    return FindPoints([&](const AdventurePoint& point) { return point.IsOf(proto); });
}

AdventureManager::Points AdventureManager::GetAdventurePoints(const ProtoRef<ProtoZidorRoom>& room) const {
    return FindPoints([&](const AdventurePoint& point) { return point.ActiveZidorRooms.Contains(room); });
}

int32_t AdventureManager::GetAdventurePointIndex(const ProtoRef<ProtoZidorRoom>& room) const {
    const Points points = GetAdventurePoints(room);
    return points.empty() ? 0 : points[0]->Adventure()->GetAdventurePointIndex(points[0]);
}

bool AdventureManager::IsAdventurePointUnlocked(const Ref<ProtoAdventurePoint>& proto) const {
    return std::ranges::any_of(GetAdventurePoints(proto),
                               [](const auto& point) { return point->State() == PointState::Unlocked; });
}

static bool HasStars(const AdventurePoint& point) { return point.Stars != 0; }

int32_t AdventureManager::GetStarsForAdventurePoint(const Ref<ProtoAdventurePoint>& proto) const {
    int32_t stars = 0;
    ForEachVisiblePoint([&](const AdventurePoint& point) { return HasStars(point) && point.IsOf(proto); },
                        [&](const Ref<AdventurePoint>& point) { stars += point->Stars; });
    return stars;
}

int32_t AdventureManager::GetCasinoUnlockCount() const {
    int32_t count = 0;
    ForEachVisiblePoint([](const AdventurePoint& point) { return point.State() == PointState::Unlocked; },
                        [&](const Ref<AdventurePoint>&) { ++count; });
    return count;
}

int32_t AdventureManager::GetStars() const {
    int32_t stars = 0;
    ForEachVisiblePoint(HasStars, [&](const Ref<AdventurePoint>& point) { stars += point->Stars; });
    return stars;
}

AdventureManager::StarLevels AdventureManager::GetStarLevelsAcrossAllAdventures() const {
    StarLevels levels{.Total = GetStars()};
    ForEachVisiblePoint([](const AdventurePoint&) { return true; },
                        [&](const Ref<AdventurePoint>& point) { levels.Max += point->Proto()->MaxStars(); });
    return levels;
}

template<class T> static int32_t CountOf(const Dictionary<ProtoRef<T>, int32_t>& counts, const Ref<T>& proto) {
    const int32_t* count = counts.Find(proto);
    return count ? *count : 0;
}
bool AdventureManager::IsAdventureCompleted(const Ref<ProtoAdventure>& proto) const {
    return CountOf(_adventureCompletions, proto) > 0;
}
int32_t AdventureManager::AdventurePointCompletionCount(const Ref<ProtoAdventurePoint>& proto) const {
    return CountOf(_adventurePointCompletions, proto);
}

void AdventureManager::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(), {this, &AdventureManager::OnAdventureCompleted});
    events.SubscribeGlobal(EventDispatcher(), {this, &AdventureManager::OnAdventureExpired});
    events.SubscribeGlobal(EventDispatcher(), {this, &AdventureManager::OnAdventurePointUnlocked});
    events.SubscribeGlobal(EventDispatcher(), {this, &AdventureManager::OnAdventurePointCompleted});
    events.SubscribeGlobal(EventDispatcher(), {this, &AdventureManager::OnFTUEDisabled});
    events.SubscribeGlobal(EventDispatcher(), [this](const PlayerLevelUpEvent&) { EvaluateUnlocks(); });
    events.SubscribeGlobal(EventDispatcher(), [this](const AdventurePointStarsUpdatedEvent&) { EvaluateUnlocks(); });
}

// Iterates over a copy of the list, because unlocking an adventure may complete others and thereby call this function
// again.
void AdventureManager::EvaluateUnlocks() {
    for (const Ref<Adventure>& adventure : std::vector(_adventures))
        if (adventure->State() == AdventureState::ActiveLocked)
            adventure->EvaluateUnlock(New<AdventureContext>(adventure));
}

void AdventureManager::OnAdventureCompleted(const AdventureCompletedEvent& completed) {
    ++_adventureCompletions[completed.Adventure->Proto()];
    EvaluateUnlocks();
    completed.Adventure->ClaimRewards();
}

void AdventureManager::OnAdventureExpired(const AdventureExpiredEvent& expired) {
    Adventure& adventure = *expired.Adventure;
    if (!adventure.IsCompleted() || adventure.RewardsClaimed) return;
    QzLogger::LogWarning("Adventures",
                         "Completed Adventure {0} expired without being claimed first!\nAuto-claiming Adventure "
                         "rewards.",
                         adventure.FriendlyName());
    adventure.ClaimRewards();
}

void AdventureManager::OnAdventurePointUnlocked(const AdventurePointUnlockedEvent& unlocked) {
    if (unlocked.Point->Adventure()->Proto()->Type == AdventureType::Campaign && unlocked.Point->IsRequired())
        _latestCampaignPoint = unlocked.Point;
}

void AdventureManager::OnAdventurePointCompleted(const AdventurePointCompletedEvent& completed) {
    ++_adventurePointCompletions[completed.Point->Proto()];
    if (LatestCampaignAdventurePoint() == completed.Point) _latestCampaignPoint = {};
    const Ref<Adventure> adventure = completed.Point->Adventure();
    if (adventure->State() == AdventureState::ActiveUnlocked)
        adventure->EvaluateCompletion(New<AdventureContext>(adventure));
    EvaluateUnlocks();
}

// Each completion may satisfy the requirements of an earlier adventure, so the loop repeats until nothing changes.
void AdventureManager::OnFTUEDisabled(const FTUEDisabledEvent&) {
    static constexpr int32_t cMaxCompletions = 1000;
    EvaluateUnlocks();
    const auto completes = [](const Ref<Adventure>& adventure) {
        return adventure->State() == AdventureState::ActiveUnlocked && !adventure->IsCompleted() &&
               adventure->EvaluateCompletion(New<AdventureContext>(adventure));
    };
    for (int32_t i = 0; i < cMaxCompletions; ++i)
        if (std::ranges::none_of(std::vector(_adventures), completes)) return;
}

void AdventureManager::DEBUG_UnlockAdventures(const Protos<ProtoAdventure>& protoAdventures) {
    for (const ProtoRef<ProtoAdventure>& proto : protoAdventures) {
        Ref<Adventure> adventure = GetAdventure(proto.Proto());
        if (!adventure) adventure = AddPersistentAdventure(proto.Proto());
        if (adventure->State() == AdventureState::ActiveLocked) adventure->Unlock();
    }
}

void AdventureManager::DEBUG_CompleteAdventures(const Protos<ProtoAdventure>& protoAdventures) {
    for (const ProtoRef<ProtoAdventure>& proto : protoAdventures) {
        const Ref<Adventure> adventure = GetAdventure(proto.Proto());
        if (!adventure || adventure->IsCompleted()) continue;
        adventure->HasPlayerSeenUnlock = adventure->HasPlayerSeenComplete = true;
        adventure->Complete(true);
    }
}

void AdventureManager::DEBUG_CompleteAdventurePoints(const Protos<ProtoAdventurePoint>& protoAdventurePoints) {
    for (const ProtoRef<ProtoAdventurePoint>& proto : protoAdventurePoints)
        for (const Ref<Adventure>& adventure : std::vector(_adventures))
            for (const Ref<AdventurePoint>& point : adventure->GetPoints(proto.Proto()))
                Adventure::CompleteAdventurePoint(*point);
}

} // namespace Brackwen::Sim::Adventures
