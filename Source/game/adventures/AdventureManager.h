#pragma once
// The player's adventures: those of the campaign stay, those of live events expire.
//
//     sim->AdventureManager()->AddPersistentAdventure(campaign);              // opens immediately
//     sim->AdventureManager()->AddScheduledAdventure(bonus, TimeSpan::FromDays(3));
//     for (const Ref<AdventurePoint>& point : sim->AdventureManager()->GetAdventurePoints(protoRoom)) …
//
// It counts what was completed, including adventures that no longer exist, and opens the adventures that depend on it.
// An adventure without conditions is completed as soon as it opens.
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
    void AddFirstAdventures(); // adds those that every player has from the start, if missing
    Ref<Adventure> AddScheduledAdventure(const Ref<ProtoAdventure>& proto, SimTime startTime, SimTime expirationTime);
    Ref<Adventure> AddScheduledAdventure(const Ref<ProtoAdventure>& proto, TimeSpan duration);
    void RemoveAdventure(const Ref<Adventure>& adventure);
    void StartSession();

    const std::vector<Ref<Adventure>>& GetAdventures() const noexcept { return _adventures; }
    Ref<Adventure> GetAdventure(const Ref<ProtoAdventure>& proto) const; // the first one with this content, or null
    Ref<Adventure> GetCurrentAdventure(const Ref<ProtoAdventure>& proto) const; // the first that isn't over
    Ref<AdventurePoint> LatestCampaignAdventurePoint() const { return _latestCampaignPoint.Lock(); } // may be null
    Ref<AdventurePoint> PointToGoOn() const; // the latest campaign point or, once it's completed, the last open one

    // These look at the points on the map, in all adventures.
    Points GetAdventurePoints(const Ref<ProtoAdventurePoint>& proto) const;
    Points GetAdventurePoints(const ProtoRef<ProtoZidorRoom>& room) const;
    // Returns the index of the room's point in its adventure, or 0 if no point has the room.
    int32_t GetAdventurePointIndex(const ProtoRef<ProtoZidorRoom>& room) const;
    bool IsAdventurePointUnlocked(const Ref<ProtoAdventurePoint>& proto) const; // false once it's completed
    int32_t GetStarsForAdventurePoint(const Ref<ProtoAdventurePoint>& proto) const;
    int32_t GetCasinoUnlockCount() const; // doesn't count completed ones
    int32_t GetStars() const;             // the stars of all points on the map
    struct StarLevels {
        int32_t Total = 0, Max = 0;
    };
    StarLevels GetStarLevelsAcrossAllAdventures() const; // the player's stars, and the maximum

    // Including adventures that no longer exist.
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
    // For content.
    Points PointsOfRoom(const Ref<ProtoZidorRoom>& room) const {
        return GetAdventurePoints(ProtoRef<ProtoZidorRoom>(room));
    }
    int32_t IndexOfRoom(const Ref<ProtoZidorRoom>& room) const { return GetAdventurePointIndex(room); }

    template<class Test, class Look> void ForEachVisiblePoint(const Test& test, const Look& look) const;
    template<class Test> Points FindPoints(const Test& test) const;
    void CleanUp(const Ref<Adventure>& adventure);
    void EvaluateUnlocks();

    void OnAdventureCompleted(const AdventureCompletedEvent& completed);
    void OnAdventureExpired(const AdventureExpiredEvent& expired);
    void OnAdventurePointUnlocked(const AdventurePointUnlockedEvent& unlocked);
    void OnAdventurePointCompleted(const AdventurePointCompletedEvent& completed);
    void OnFTUEDisabled(const FTUEDisabledEvent&);

    std::vector<Ref<Adventure>> _adventures;
    Dictionary<ProtoRef<ProtoAdventure>, int32_t> _adventureCompletions;
    Dictionary<ProtoRef<ProtoAdventurePoint>, int32_t> _adventurePointCompletions;
    WeakRef<AdventurePoint> _latestCampaignPoint; // the last one that opened, until it's completed
};

} // namespace Brackwen::Sim::Adventures
