#pragma once
// An Adventure is a player's own instance of a ProtoAdventure. It opens once its start time has come and its condition
// is met, and then opens its points, the casinos. Content decides when it is completed. It may also expire.
//
//     const Ref<Adventure> tour = sim->AdventureManager()->GetAdventure(campaign);
//     if (tour->State() == AdventureState::ActiveUnlocked)
//         for (const Ref<AdventurePoint>& casino : tour->GetPoints()) …
//
// AdventureManager adds and removes adventures. Functions such as Unlock() log a warning and do nothing if it isn't
// time for them.
#include "game/adventures/AdventurePoint.h"
#include "game/adventures/ProtoAdventure.h"
#include "simulation/ISimTimerCallbackHandler.h"

namespace Brackwen::Sim::Quests {
class AdventureQuest;
}

namespace Brackwen::Sim::Adventures {

enum class AdventureState : int32_t { Inactive, ActiveLocked, ActiveUnlocked, Expired };
void Describe(DescriptionOf<AdventureState>& type);

class Adventure final : public MetaSimObject, public ISimTimerCallbackHandler {
public:
    using Context = Ref<Proto::AdventureContext>;
    using Points = std::vector<Ref<AdventurePoint>>;

    Adventure(); // for loading
    Adventure(const Ref<ProtoAdventure>& proto, DateTime startTime, DateTime expirationTime);
    ~Adventure() override;
    static void Describe(DescriptionOf<Adventure>& type);

    Ref<ProtoAdventure> Proto() const { return Current(_protoRef); } // null if a patch removed it
    bool IsOf(const Ref<ProtoAdventure>& proto) const { return _protoRef == ProtoRef<ProtoAdventure>(proto); }
    SimTime StartTime() const noexcept { return _startTime; }
    SimTime ExpirationTime() const noexcept { return _expirationTime; }
    bool IsPersistent() const { return _expirationTime == DateTime::MaxValue; }
    const Ref<IRandomNumberGenerator>& Random() const noexcept { return _random; }
    std::string FriendlyName() const;
    AdventureState State() const noexcept { return _state; }
    bool IsCompleted() const noexcept { return _isCompleted; }

    // The quest that decides when the adventure is completed. Null if the content has none for it.
    const Ref<AdventureQuest>& CompletionQuest() const noexcept { return _completionQuest; }

    void Initialize(); // call this once, after adding it to the simulation
    void StartSession();
    void Activate();
    void Unlock();
    void Complete(bool completeAllPoints);
    void Expire();
    void ClaimRewards(); // once, after its completion
    // These return whether the condition is met. If so, they also unlock or complete the adventure, if its state allows
    // it.
    bool EvaluateUnlock(const Context& context);
    bool EvaluateCompletion(const Context& context);
    // Completes the point as if the player had done everything there. Does nothing if it's already completed, or can't
    // be.
    static void CompleteAdventurePoint(AdventurePoint& point);

    const Points& AllPoints() const noexcept { return _points; }
    Points GetPoints() const; // the points on the map
    Points GetPoints(const Ref<ProtoAdventurePoint>& proto) const;
    // Returns the index in GetPoints(), or the number of these points if `point` isn't among them.
    int32_t GetAdventurePointIndex(const Ref<AdventurePoint>& point) const;

    struct Progress {
        int32_t Completions = 0, MaxCompletions = 0;
    };
    Progress GetCompletionProgress() const; // counts the required points
    bool IsPointCompleted(const Ref<ProtoAdventurePoint>& proto) const;
    bool AreAllPointsCompleted() const;
    bool AreAllRequiredPointsCompleted() const;
    int32_t CompletedPointsCount() const; // despite its name, the number of points that are left
    int32_t CompletionCountForPoint(const Ref<ProtoAdventurePoint>& proto) const;
    bool IsAdventurePointUnlocked(const Ref<AdventurePoint>& point) const { return point->IsOpen(); }
    bool DoesAdventurePointNeedStars(const Ref<AdventurePoint>& point) const;

    // These count the casinos on the map that are open, that need stars, or where the player can pay the highest bet.
    // They return this number minus one.
    int32_t GetLatestCasinoIndex() const;
    int32_t GetLatestCasinoThatNeedsStarsIndex() const;
    int32_t GetLatestCasinoThatCanMaxBet(int32_t numberOfCards) const;

    void OnDueTimer(const SimTimerID& dueTimer, const AdvanceTarget& target) override;

    bool HasPlayerSeenUnlock = false, HasPlayerSeenComplete = false;
    bool RewardsClaimed = false;

protected:
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    void AddPoint(const Ref<ProtoAdventurePoint>& proto);
    void RemoveInvalidPoints();
    void BeginCompletionQuest();
    void StopTimer(Simulation& sim);

    ProtoRef<ProtoAdventure> _protoRef;
    SimTime _startTime, _expirationTime;
    Ref<IRandomNumberGenerator> _random;
    Points _points;
    std::optional<SimTimerID> _timer; // waits for the adventure's start or end
    AdventureState _state = AdventureState::Inactive;
    bool _isCompleted = false;
    Ref<AdventureQuest> _completionQuest;
};

} // namespace Brackwen::Sim::Adventures
