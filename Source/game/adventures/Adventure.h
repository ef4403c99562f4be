#pragma once
// An Adventure is a player's instance of a ProtoAdventure. It is unlocked once it has started and its requirements are
// met. After that, its adventure points (the casinos) can be unlocked, too. The content defines when an adventure is
// complete. Adventures can also expire.
//
//     const Ref<Adventure> tour = sim->AdventureManager()->GetAdventure(campaign);
//     if (tour->State() == AdventureState::ActiveUnlocked)
//         for (const Ref<AdventurePoint>& casino : tour->GetPoints()) …
//
// AdventureManager adds and removes adventures. If the adventure's state doesn't allow a change, functions such as
// Unlock() log a warning and do nothing.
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

    Adventure(); // for deserialization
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

    // Returns the quest that completes the adventure, or null if the content doesn't define one.
    const Ref<AdventureQuest>& CompletionQuest() const noexcept { return _completionQuest; }

    void Initialize(); // must be called once, after the adventure was added to the simulation
    void StartSession();
    void Activate();
    void Unlock();
    void Complete(bool completeAllPoints);
    void Expire();
    void ClaimRewards(); // can only be called once, after completion
    // Both functions return whether the requirements are met. If so, they also unlock or complete the adventure, unless
    // its state prevents it.
    bool EvaluateUnlock(const Context& context);
    bool EvaluateCompletion(const Context& context);
    // Completes the adventure point as if the player had finished it. Does nothing if it's already complete or can't be
    // completed.
    static void CompleteAdventurePoint(AdventurePoint& point);

    const Points& AllPoints() const noexcept { return _points; }
    Points GetPoints() const; // the adventure points that the map shows
    Points GetPoints(const Ref<ProtoAdventurePoint>& proto) const;
    // Returns the index of `point` in GetPoints(), or the size of GetPoints() if it isn't found.
    int32_t GetAdventurePointIndex(const Ref<AdventurePoint>& point) const;

    struct Progress {
        int32_t Completions = 0, MaxCompletions = 0;
    };
    Progress GetCompletionProgress() const; // the total of all required adventure points
    bool IsPointCompleted(const Ref<ProtoAdventurePoint>& proto) const;
    bool AreAllPointsCompleted() const;
    bool AreAllRequiredPointsCompleted() const;
    int32_t CompletedPointsCount() const; // despite its name, returns the number of incomplete adventure points
    int32_t CompletionCountForPoint(const Ref<ProtoAdventurePoint>& proto) const;
    bool IsAdventurePointUnlocked(const Ref<AdventurePoint>& point) const { return point->IsOpen(); }
    bool DoesAdventurePointNeedStars(const Ref<AdventurePoint>& point) const;

    // These functions count the casinos on the map that are open, that need stars, or where the player can afford the
    // highest bet. They return that number minus one.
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
    std::optional<SimTimerID> _timer; // fires at the start time, and then at the expiration time
    AdventureState _state = AdventureState::Inactive;
    bool _isCompleted = false;
    Ref<AdventureQuest> _completionQuest;
};

} // namespace Brackwen::Sim::Adventures
