#pragma once
// Manages the player's adventures. Campaign adventures are permanent, and those of live events expire.
//
//     sim->AdventureManager()->AddPersistentAdventure(campaign);              // starts immediately
//     sim->AdventureManager()->AddScheduledAdventure(bonus, TimeSpan::FromDays(3));
//     for (const Ref<AdventurePoint>& point : sim->AdventureManager()->GetAdventurePoints(protoRoom)) …
//
// The manager counts completions, including those of adventures that no longer exist, and unlocks adventures that
// depend on them. An adventure without a completion quest or completion requirements is completed as soon as it's
// unlocked.
#include "game/adventures/Adventure.h"

namespace Brackwen::Sim::Meta {
struct FTUEDisabledEvent;
}

namespace Brackwen::Sim::Adventures {

struct AdventureCompletedEvent;
struct AdventureExpiredEvent;
struct AdventurePointCompletedEvent;
struct AdventurePointUnlockedEvent;

class AdventureManager final : public MetaSimObject {
public:
    using Points = Adventure::Points;
    template<class T> using Protos = Array<ProtoRef<T>>;

    static void Describe(DescriptionOf<AdventureManager>& type);

    Ref<Adventure> AddPersistentAdventure(const Ref<ProtoAdventure>& proto);
    void AddFirstAdventures(); // adds any missing adventures that every player should have
    Ref<Adventure> AddScheduledAdventure(const Ref<ProtoAdventure>& proto, SimTime startTime, SimTime expirationTime);
    Ref<Adventure> AddScheduledAdventure(const Ref<ProtoAdventure>& proto, TimeSpan duration);
    void RemoveAdventure(const Ref<Adventure>& adventure);
    void StartSession();

    const std::vector<Ref<Adventure>>& GetAdventures() const noexcept { return _adventures; }
    Ref<Adventure> GetAdventure(const Ref<ProtoAdventure>& proto) const; // the first one with this content, or null
    Ref<Adventure> GetCurrentAdventure(const Ref<ProtoAdventure>& proto) const; // the first unexpired one, or null
    Ref<AdventurePoint> LatestCampaignAdventurePoint() const { return _latestCampaignPoint.Lock(); } // may be null
    Ref<AdventurePoint> CurrentPoint() const; // the latest campaign point, or the last open point if there is none

    // These functions cover the adventure points on the map, in all adventures.
    Points GetAdventurePoints(const Ref<ProtoAdventurePoint>& proto) const;
    Points GetAdventurePoints(const ProtoRef<ProtoZidorRoom>& room) const;
    // Returns the index of the adventure point with this room within its adventure, or 0 if there is none.
    int32_t GetAdventurePointIndex(const ProtoRef<ProtoZidorRoom>& room) const;
    bool IsAdventurePointUnlocked(const Ref<ProtoAdventurePoint>& proto) const; // false once the point is completed
    int32_t GetStarsForAdventurePoint(const Ref<ProtoAdventurePoint>& proto) const;
    int32_t GetCasinoUnlockCount() const; // the number of open casinos, excluding completed ones
    int32_t GetStars() const;             // the total of all adventure points on the map
    struct StarLevels {
        int32_t Total = 0, Max = 0;
    };
    StarLevels GetStarLevelsAcrossAllAdventures() const; // the player's total number of stars, and the maximum

    // These functions include adventures that no longer exist.
    bool IsAdventureCompleted(const Ref<ProtoAdventure>& proto) const;
    bool IsAdventurePointCompleted(const Ref<ProtoAdventurePoint>& proto) const {
        return AdventurePointCompletionCount(proto) > 0;
    }
    int32_t AdventurePointCompletionCount(const Ref<ProtoAdventurePoint>& proto) const;

    void DEBUG_UnlockAdventures(const Protos<ProtoAdventure>& protoAdventures);
    void DEBUG_CompleteAdventures(const Protos<ProtoAdventure>& protoAdventures);
    void DEBUG_CompleteAdventurePoints(const Protos<ProtoAdventurePoint>& protoAdventurePoints);

protected:
    void Listen(SimSubscriber& events) override;

private:
    // Overloads for expressions in the content.
    Points PointsOfRoom(const Ref<ProtoZidorRoom>& room) const {
        return GetAdventurePoints(ProtoRef<ProtoZidorRoom>(room));
    }
    int32_t IndexOfRoom(const Ref<ProtoZidorRoom>& room) const { return GetAdventurePointIndex(room); }

    template<class Test, class Visitor> void ForEachVisiblePoint(const Test& test, const Visitor& visit) const;
    template<class Test> Points FindPoints(const Test& test) const;
    void DetachAdventure(const Ref<Adventure>& adventure);
    void EvaluateUnlocks();

    void OnAdventureCompleted(const AdventureCompletedEvent& completed);
    void OnAdventureExpired(const AdventureExpiredEvent& expired);
    void OnAdventurePointUnlocked(const AdventurePointUnlockedEvent& unlocked);
    void OnAdventurePointCompleted(const AdventurePointCompletedEvent& completed);
    void OnFTUEDisabled(const FTUEDisabledEvent&);

    std::vector<Ref<Adventure>> _adventures;
    Dictionary<ProtoRef<ProtoAdventure>, int32_t> _adventureCompletions;
    Dictionary<ProtoRef<ProtoAdventurePoint>, int32_t> _adventurePointCompletions;
    WeakRef<AdventurePoint> _latestCampaignPoint; // the campaign point that was unlocked last; null once it's completed
};

} // namespace Brackwen::Sim::Adventures
