#include "game/adventures/Adventure.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureEvents.h"
#include "game/loot/Reward.h"
#include "game/quests/AdventureQuest.h"
#include "game/quests/QuestEvents.h"
#include "runtime/collections/HashSet.h"
#include "simulation/Hierarchy.h"
#include "simulation/random/LCGRandomAdapter.h"

#include <algorithm>

namespace Brackwen::Sim::Adventures {

static constexpr std::string_view cLogChannel = "Adventures";

QZ_ENUMERATION(AdventureState, Inactive, ActiveLocked, ActiveUnlocked, Expired)

void Adventure::Describe(DescriptionOf<Adventure>& type) {
    using Self = Adventure;
    using Serialization::SerializedField;
    type.Base<SimObject>().Implements<ISimTimerCallbackHandler>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _startTime, _expirationTime, _random, RewardsClaimed, HasPlayerSeenUnlock,
            HasPlayerSeenComplete, _completionQuest)
    type.Field("points", &Self::_points).Mark(SerializedField());
    type.Field("timerId", &Self::_timer).Mark(SerializedField());
    type.Field("State", &Self::_state).Mark(SerializedField());
    type.Field("IsCompleted", &Self::_isCompleted).Mark(SerializedField());

    type.Property("Sim", &Self::MetaSim);
    QZ_EACH(QZ_PROPERTY, Proto, StartTime, ExpirationTime, IsPersistent, Random, AreAllPointsCompleted,
            AreAllRequiredPointsCompleted, CompletedPointsCount, CompletionQuest)
    QZ_EACH(QZ_METHOD, GetAdventurePointIndex, IsPointCompleted, CompletionCountForPoint, IsAdventurePointUnlocked,
            DoesAdventurePointNeedStars, GetLatestCasinoIndex, GetLatestCasinoThatNeedsStarsIndex,
            GetLatestCasinoThatCanMaxBet)
    type.Method("GetPoints", static_cast<Points (Self::*)(const Ref<ProtoAdventurePoint>&) const>(&Self::GetPoints),
                {"proto"});
}

Adventure::Adventure() = default;
Adventure::Adventure(const Ref<ProtoAdventure>& proto, DateTime startTime, DateTime expirationTime)
    : _protoRef(proto), _startTime(startTime), _expirationTime(expirationTime) {}
Adventure::~Adventure() = default;

std::string Adventure::FriendlyName() const {
    const Ref<ProtoAdventure> proto = Proto();
    return proto ? TextOf(proto->FriendlyName) : std::string();
}

void Adventure::Initialize() {
    const Ref<Simulation> sim = Sim();
    _random = New<LCGRandomAdapter>(New<LCGRandom>(sim->Random()->Long()));
    for (const ProtoRef<ProtoAdventurePoint>& point : Proto()->Points) AddPoint(point.Proto());
    BeginCompletionQuest();
    if (sim->Now() >= _startTime) return Activate();
    _timer = sim->ScheduleTimer(_startTime, RefTo(this));
}

void Adventure::AddPoint(const Ref<ProtoAdventurePoint>& proto) {
    const Ref<AdventurePoint> point = AddChild(New<AdventurePoint>(RefTo(this), proto));
    _points.push_back(point);
    point->InitializeZidorRoomsList(); // adds the rooms of live events
    if (_state == AdventureState::Expired) return point->Deactivate();
    if (_state == AdventureState::ActiveUnlocked) point->Activate();
}

// Updates the adventure points and the quest, because the content may have changed since the last session.
void Adventure::StartSession() {
    RemoveInvalidPoints();
    const size_t previousCount = _points.size();
    HashSet<int32_t> existing;
    for (const Ref<AdventurePoint>& point : _points) existing.Add(point->Proto()->ProtoID());
    for (const ProtoRef<ProtoAdventurePoint>& point : Proto()->Points)
        if (!existing.Contains(point.ProtoID())) AddPoint(point.Proto());
    if (_isCompleted)
        for (size_t i = previousCount; i < _points.size(); ++i) CompleteAdventurePoint(*_points[i]);
    for (const Ref<AdventurePoint>& point : _points) {
        point->InitializeZidorRoomsList();
        point->ResetStickerSoftLimits();
        point->EvaluateIfLocked();
    }
    BeginCompletionQuest();
    if (_completionQuest) _completionQuest->SessionStart();
}

// Also called each session, in case the content added the quest after the adventure began.
void Adventure::BeginCompletionQuest() {
    if (_completionQuest && !_completionQuest->Proto())
        RemoveFromSimAndHierarchy(std::exchange(_completionQuest, nullptr));
    const auto quests = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoCollection<ProtoAdventureQuest>>(
        HardCodedProtoIDs::AdventureQuests);
    if (_completionQuest || _isCompleted || !quests) return;
    for (const Ref<ProtoAdventureQuest>& quest : *quests) {
        if (quest->Adventure.ProtoID() != _protoRef.ProtoID()) continue;
        _completionQuest = AddChild(New<AdventureQuest>(quest));
        MetaSim()->Publish(QuestStartEvent{_completionQuest});
        return;
    }
}

void Adventure::RemoveInvalidPoints() {
    HashSet<int32_t> offered;
    for (const ProtoRef<ProtoAdventurePoint>& point : Proto()->Points) offered.Add(point.ProtoID());
    for (const Ref<AdventurePoint>& point : std::vector(_points)) {
        const Ref<ProtoAdventurePoint> proto = point->Proto();
        if (proto && offered.Contains(proto->ProtoID())) continue;
        point->CloseRoomsExcept({});
        RemoveFromSimAndHierarchy(point);
        std::erase(_points, point);
    }
}

void Adventure::Activate() {
    if (_state != AdventureState::Inactive)
        return QzLogger::LogWarning(cLogChannel,
                                    "Could not activate Adventure '{0}', its current state is {1} (and not {2}).",
                                    FriendlyName(), _state, AdventureState::Inactive);
    const Ref<Simulation> sim = Sim();
    if (sim->Now() >= _expirationTime) return Expire();
    StopTimer(*sim);
    _state = AdventureState::ActiveLocked;
    if (EvaluateUnlock(New<AdventureContext>(RefTo(this)))) {
        HasPlayerSeenUnlock = false;
        Publish(AdventureActivatedEvent{RefTo(this)});
    }
    if (!IsPersistent()) _timer = sim->ScheduleTimer(_expirationTime, RefTo(this));
}

bool Adventure::EvaluateUnlock(const Context& context) {
    const Ref<ProtoAdventure> proto = Proto();
    if (!proto || (proto->UnlockRequirements && !proto->UnlockRequirements->CheckRequirements(context))) return false;
    if (_state == AdventureState::ActiveLocked) Unlock();
    return true;
}

void Adventure::Unlock() {
    if (_state != AdventureState::ActiveLocked)
        return QzLogger::LogWarning(cLogChannel,
                                    "Could not unlock Adventure '{0}', its current state is {1} (and not {2}).",
                                    FriendlyName(), _state, AdventureState::ActiveLocked);
    _state = AdventureState::ActiveUnlocked;
    Publish(AdventureUnlockedEvent{RefTo(this)});
    for (const Ref<AdventurePoint>& point : _points) point->Activate();
    EvaluateCompletion(New<AdventureContext>(RefTo(this)));
}

bool Adventure::EvaluateCompletion(const Context& context) {
    if (_completionQuest) {
        _completionQuest->TryCompleteQuest();
        return _completionQuest->ReadyToCollect();
    }
    const Ref<ProtoAdventure> proto = Proto();
    if (!proto || (proto->CompleteRequirements && !proto->CompleteRequirements->CheckRequirements(context)))
        return false;
    if (!_isCompleted && _state == AdventureState::ActiveUnlocked) Complete(false);
    return true;
}

void Adventure::Complete(bool completeAllPoints) {
    if (_isCompleted || _state != AdventureState::ActiveUnlocked)
        return QzLogger::LogWarning(cLogChannel,
                                    "Could not complete Adventure '{0}', its current state is {1}, IsCompleted: {2}.",
                                    FriendlyName(), _state, _isCompleted);
    _isCompleted = true;
    if (completeAllPoints)
        for (const Ref<AdventurePoint>& point : _points) CompleteAdventurePoint(*point);
    Publish(AdventureCompletedEvent{RefTo(this)});
}

void Adventure::CompleteAdventurePoint(AdventurePoint& point) {
    if (!point.Proto()->CanBeCompleted() || point.State() == PointState::Complete) return;
    point.HasPlayerSeenActivate = point.HasPlayerSeenUnlock = point.HasPlayerSeenComplete = true;
    point.Complete(true);
}

void Adventure::ClaimRewards() {
    if (!_isCompleted || RewardsClaimed)
        return QzLogger::LogWarning(cLogChannel, "Could not claim rewards from Adventure. It was either not complete, "
                                                 "or has already had its rewards claimed.");
    std::vector<GeneratedLoot> loot;
    if (const auto& rewards = Proto()->Rewards) loot = Reward(*MetaSim(), *rewards, New<AdventureContext>(RefTo(this)));
    RewardsClaimed = true;
    Publish(AdventureRewardsClaimedEvent{RefTo(this), std::move(loot)});
}

void Adventure::Expire() {
    if (_state == AdventureState::Expired) return;
    _state = AdventureState::Expired;
    QzLogger::Log(cLogChannel, Utils::LoggingLevel::Verbose, "Adventure {0} expired!", FriendlyName());
    for (const Ref<AdventurePoint>& point : _points) point->Deactivate();
    Publish(AdventureExpiredEvent{RefTo(this)});
    if (const Ref<Simulation> sim = Sim()) StopTimer(*sim);
}

void Adventure::OnDueTimer(const SimTimerID&, const AdvanceTarget&) {
    _timer.reset();
    if (_state == AdventureState::Inactive) return Activate();
    Expire();
}

void Adventure::OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {
    MetaSimObject::OnSimChanged(oldSim, newSim);
    if (oldSim) StopTimer(*oldSim);
}

void Adventure::StopTimer(Simulation& sim) {
    if (_timer) sim.RemoveTimer(*std::exchange(_timer, std::nullopt));
}

template<class Test> static Adventure::Points Filter(const Adventure::Points& points, const Test& test) {
    Adventure::Points found;
    std::ranges::copy_if(points, std::back_inserter(found), test);
    return found;
}
template<class Test> static int32_t CountIf(const Adventure::Points& points, const Test& test) {
    return static_cast<int32_t>(std::ranges::count_if(points, test));
}

Adventure::Points Adventure::GetPoints() const { return Filter(_points, std::mem_fn(&AdventurePoint::IsVisible)); }

Adventure::Points Adventure::GetPoints(const Ref<ProtoAdventurePoint>& proto) const {
    return Filter(_points, [&](const auto& point) { return point->IsOf(proto); });
}

int32_t Adventure::GetAdventurePointIndex(const Ref<AdventurePoint>& point) const {
    const Points points = GetPoints();
    return static_cast<int32_t>(std::ranges::find(points, point) - points.begin());
}

Adventure::Progress Adventure::GetCompletionProgress() const {
    Progress progress;
    for (const Ref<AdventurePoint>& point : _points) {
        if (!point->IsRequired()) continue;
        progress.Completions += point->CompletionCount();
        progress.MaxCompletions += point->Proto()->MaxCompletions;
    }
    return progress;
}

static bool IsComplete(const Ref<AdventurePoint>& point) { return point->State() == PointState::Complete; }

bool Adventure::IsPointCompleted(const Ref<ProtoAdventurePoint>& proto) const {
    return std::ranges::any_of(GetPoints(proto), IsComplete);
}

bool Adventure::AreAllPointsCompleted() const { return std::ranges::all_of(_points, IsComplete); }

bool Adventure::AreAllRequiredPointsCompleted() const {
    return std::ranges::all_of(_points, [](const auto& point) { return !point->IsRequired() || IsComplete(point); });
}

int32_t Adventure::CompletedPointsCount() const { return CountIf(_points, std::not_fn(IsComplete)); }

int32_t Adventure::CompletionCountForPoint(const Ref<ProtoAdventurePoint>& proto) const {
    int32_t count = 0;
    for (const Ref<AdventurePoint>& point : GetPoints(proto))
        if (IsComplete(point)) count += point->CompletionCount();
    return count;
}

bool Adventure::DoesAdventurePointNeedStars(const Ref<AdventurePoint>& point) const {
    return point->Stars < point->Proto()->MaxStars();
}

int32_t Adventure::GetLatestCasinoIndex() const {
    return CountIf(GetPoints(), std::mem_fn(&AdventurePoint::IsOpen)) - 1;
}
int32_t Adventure::GetLatestCasinoThatNeedsStarsIndex() const {
    return CountIf(GetPoints(), [&](const auto& point) { return DoesAdventurePointNeedStars(point); }) - 1;
}
int32_t Adventure::GetLatestCasinoThatCanMaxBet(int32_t numberOfCards) const {
    return CountIf(GetPoints(), [&](const auto& point) { return point->NumberOfAvailableMaxBets(numberOfCards) > 0; }) -
           1;
}

} // namespace Brackwen::Sim::Adventures
