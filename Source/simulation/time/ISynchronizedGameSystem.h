#pragma once
// Systems of the meta game that are told of the same events on client and server: a new player, a new session, and each
// step of the stable clock. SynchronizedGameConstruct.h calls them.
//
//     class ClubSystem : public Object, public ISynchronizedGameSystem, public ITimeAwareSystem {
//         DateTime DetermineNextUpdateTime(DateTime targetTime) override { return _nextMeeting; }
//         void OnStableTimeChanged(DateTime oldTime, DateTime newTime, DateTime targetTime) override { … }
#include "simulation/time/ITimeProvider.h"
#include "simulation/time/TimeCoordinationParameters.h"

namespace Qz::DeferredSim {

class ArchiverRegistry;

struct NewGameOptions {
    int64_t Seed = 0; // the first state of the player's random source
    int64_t QzID = -1;
    TimeCoordinationParameters TimeParameters;
    JsonObject SegmentationTrees;
    std::string StaticDataHash; // the content version to use
    std::string DynamicDataHash;
};

struct StartSessionOptions {
    int64_t QzID = 0;
    JsonObject Data; // what the server passes to the session
    std::string StaticDataHash;
    std::string DynamicDataHash;
};

enum class VersioningResult : int32_t { RequestCompleteReset, Completed };

class ISynchronizedGameSystem {
public:
    virtual ~ISynchronizedGameSystem() = default;

    virtual const Type& SystemType() const = 0; // SetOrder() of the composite system names systems by it
    virtual void RegisterArchivers(ArchiverRegistry& archiverRegistry) {}
    virtual void OnNewGameState(const NewGameOptions& options) {}
    // Brings stored data up to date, or asks for a new game in its place.
    virtual VersioningResult Version() { return VersioningResult::Completed; }
    virtual void OnPreStartSessionTimeUpdate(DateTime soonToBeSessionNow, const StartSessionOptions& options) {}
    virtual void OnSessionStarted(DateTime sessionNow, const StartSessionOptions& options) {}
    virtual void OnStableTimeChanged(DateTime oldTime, DateTime newTime, DateTime targetTime) {}
};

// A time-aware system wants stable time to stop at certain moments.
class ITimeAwareSystem {
public:
    virtual ~ITimeAwareSystem() = default;
    // Returns the next such moment, which must be ahead. A moment at `targetTime` or later makes no difference.
    virtual DateTime DetermineNextUpdateTime(DateTime targetTime) = 0;
};

// Keeps the stable clock, which shows the coordinated time up to which everything has happened.
class IStableTimeManager : public ITimeProvider {
public:
    virtual DateTime StableNow() const = 0;
    virtual void SetStableNow(DateTime stableNow) = 0; // only forward
    // Returns the time at which the game continues: CoordinatedNow, or the stable time if that is still ahead of it.
    virtual DateTime ApplyCoordinationParams(const TimeCoordinationParameters& parameters) = 0;
    // These two help to find out who changed the clock: Capture remembers how it is set, and CompareDataLastFrame logs
    // what differs from that.
    virtual void Capture() = 0;
    virtual void CompareDataLastFrame() = 0;
};

} // namespace Qz::DeferredSim
