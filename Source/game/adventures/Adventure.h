#pragma once
// A player's instance of a campaign. It opens once its start time has come and its condition is met, and then opens its
// points. Content decides when it is completed. It may also expire.
//
//     const Ref<Adventure> tour = sim->AdventureManager()->GetAdventure(campaign);
//     if (tour->State() == AdventureState::ActiveUnlocked)
//         for (const Ref<AdventurePoint>& casino : tour->GetPoints()) …
//
// AdventureManager.h adds and removes them. Steps that aren't due are refused with a warning in the log.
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

    void Initialize(); // once, in the simulation
    void StartSession();
    void Activate();
    void Unlock();
    void Complete(bool completeAllPoints);
    void Expire();
    void ClaimRewards(); // once, after its completion
    // Whether the condition is met. If so, and if it is time, these unlock or complete the adventure.
    bool EvaluateUnlock(const Context& context);
    bool EvaluateCompletion(const Context& context);
    // Completes the point as if the player had done everything there. Does nothing if it's already completed, or can't
    // be.
    static void CompleteAdventurePoint(AdventurePoint& point);

    const Points& AllPoints() const noexcept { return _points; }
    Points GetPoints() const; // the points on the map
    Points GetPoints(const Ref<ProtoAdventurePoint>& proto) const;
    int32_t GetAdventurePointIndex(const Ref<AdventurePoint>& point) const; // on the map; their count if it isn't there

    struct Progress {
        int32_t Completions = 0, MaxCompletions = 0;
    };
    Progress GetCompletionProgress() const; // counts the required points
    bool IsPointCompleted(const Ref<ProtoAdventurePoint>& proto) const;
    bool AreAllPointsCompleted() const;
    bool AreAllRequiredPointsCompleted() const;
    int32_t CompletedPointsCount() const; // despite its name, how many are left
    int32_t CompletionCountForPoint(const Ref<ProtoAdventurePoint>& proto) const;
    bool IsAdventurePointUnlocked(const Ref<AdventurePoint>& point) const { return point->IsOpen(); }
    bool DoesAdventurePointNeedStars(const Ref<AdventurePoint>& point) const;

    // The number of casinos on the map that are open, that need stars, or where the player can pay the highest bet;
    // minus one.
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
    std::optional<SimTimerID> _timer; // waits for its start or its end
    AdventureState _state = AdventureState::Inactive;
    bool _isCompleted = false;
    Ref<AdventureQuest> _completionQuest;
};

} // namespace Brackwen::Sim::Adventures
