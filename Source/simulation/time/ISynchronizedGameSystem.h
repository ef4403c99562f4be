#pragma once
// Systems of the meta game that receive the same notifications on client and server: new players, new sessions, and
// each step of the stable clock. SynchronizedGameConstruct sends these notifications.
//
//     class ClubSystem : public Object, public ISynchronizedGameSystem, public ITimeAwareSystem {
//         DateTime DetermineNextUpdateTime(DateTime targetTime) override { return _nextMeeting; }
//         void OnStableTimeChanged(DateTime oldTime, DateTime newTime, DateTime targetTime) override { … }
#include "simulation/time/ITimeProvider.h"
#include "simulation/time/TimeCoordinationParameters.h"

namespace Qz::DeferredSim {

class ArchiverRegistry;

struct NewGameOptions {
    int64_t Seed = 0; // initial state of the player's random number generator
    int64_t QzID = -1;
    TimeCoordinationParameters TimeParameters;
    JsonObject SegmentationTrees;
    std::string StaticDataHash; // the content version to use
    std::string DynamicDataHash;
};

struct StartSessionOptions {
    int64_t QzID = 0;
    JsonObject Data; // session data from the server
    std::string StaticDataHash;
    std::string DynamicDataHash;
};

enum class VersioningResult : int32_t { RequestCompleteReset, Completed };

class ISynchronizedGameSystem {
public:
    virtual ~ISynchronizedGameSystem() = default;

    virtual const Type& SystemType() const = 0; // identifies the system in SetOrder() of the composite system
    virtual void RegisterArchivers(ArchiverRegistry& archiverRegistry) {}
    virtual void OnNewGameState(const NewGameOptions& options) {}
    // Updates stored data to the current version, or requests that the game be reset.
    virtual VersioningResult Version() { return VersioningResult::Completed; }
    virtual void OnPreStartSessionTimeUpdate(DateTime soonToBeSessionNow, const StartSessionOptions& options) {}
    virtual void OnSessionStarted(DateTime sessionNow, const StartSessionOptions& options) {}
    virtual void OnStableTimeChanged(DateTime oldTime, DateTime newTime, DateTime targetTime) {}
};

// A system for which the stable clock has to stop at certain times.
class ITimeAwareSystem {
public:
    virtual ~ITimeAwareSystem() = default;
    // Returns the next time at which the clock has to stop. The result must be later than the current stable time. A
    // result of `targetTime` or later has no effect.
    virtual DateTime DetermineNextUpdateTime(DateTime targetTime) = 0;
};

// Manages the stable clock. Its time is the coordinated time up to which the game has been processed.
class IStableTimeManager : public ITimeProvider {
public:
    virtual DateTime StableNow() const = 0;
    virtual void SetStableNow(DateTime stableNow) = 0; // the stable time can't go backwards
    // Applies the parameters to the clock. Returns the time at which the game continues: CoordinatedNow(), or the
    // stable time if that is later.
    virtual DateTime ApplyCoordinationParams(const TimeCoordinationParameters& parameters) = 0;
    // Help to find unexpected changes to the clock. Capture() records the clock's settings, and CompareDataLastFrame()
    // logs how they have changed since.
    virtual void Capture() = 0;
    virtual void CompareDataLastFrame() = 0;
};

} // namespace Qz::DeferredSim
