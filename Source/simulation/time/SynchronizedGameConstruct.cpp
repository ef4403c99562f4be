#include "simulation/time/SynchronizedGameConstruct.h"

#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "runtime/time/SystemClock.h"

#include <algorithm>

namespace Qz::DeferredSim {

static void LogStart(std::string_view what, const TimeCoordinationParameters& time, int64_t qzid,
                     const std::string& staticHash, const std::string& dynamicHash) {
    Core::QzLogger::LogNormal("TimeProvider",
                              "TIME_PROVIDER [{0}] - {1} for QzID {2} with coordinated time parameters of offset: {3}, "
                              "debug offset: {4}, scale: {5}, static: {6}, dynamic: {7}",
                              SystemClock::Now(), what, qzid, time.Offset, time.DebugOffset, time.Scale, staticHash,
                              dynamicHash);
}

void SynchronizedGameConstruct::CreateNewGameState(const NewGameOptions& options) {
    LogStart("creating new game state", options.TimeParameters, options.QzID, options.StaticDataHash,
             options.DynamicDataHash);
    _timeManager->SetStableNow(_timeManager->ApplyCoordinationParams(options.TimeParameters));
    _systems->OnNewGameState(options);
}

void SynchronizedGameConstruct::StartSession(const StartSessionOptions& options) {
    const JsonValue* json = options.Data.Find("time_coord");
    const auto parameters =
        TimeCoordinationParameters::FromJson(json ? json->TryAs<JsonObject>() : nullptr, options.QzID);
    LogStart("starting session", parameters, options.QzID, options.StaticDataHash, options.DynamicDataHash);
    const DateTime soon = _timeManager->ApplyCoordinationParams(parameters);
    _systems->OnPreStartSessionTimeUpdate(soon, options);
    UpdateStableTimeTo(soon);
    _systems->OnSessionStarted(soon, options);
}

void SynchronizedGameConstruct::UpdateStableTimeTo(DateTime targetNow) {
    if (StableNow() > targetNow) {
        _timeManager->CompareDataLastFrame();
        throw ArgumentException(Format("Tried to move backwards in time from StableNow={0} to targetNow={1}, compare "
                                       "to Utc now: {2}, StableTimeManager: {3}",
                                       StableNow().Ticks(), targetNow.Ticks(), SystemClock::Now().Ticks(),
                                       _timeManager));
    }
    while (StableNow() < targetNow) {
        const DateTime now = StableNow(), next = NextStep(now, targetNow);
        _timeManager->SetStableNow(next);
        _systems->OnStableTimeChanged(now, next, targetNow);
    }
    _timeManager->CompareDataLastFrame();
    _timeManager->Capture();
}

// Returns the earliest time at which a system wants the clock to stop. Every call asks all systems again.
DateTime SynchronizedGameConstruct::NextStep(DateTime now, DateTime targetNow) const {
    DateTime next = targetNow;
    for (const Ref<ITimeAwareSystem>& system : _timeAwareSystems) {
        const DateTime wanted = system->DetermineNextUpdateTime(targetNow);
        if (wanted <= now)
            throw InvalidOperationException(
                Format("System '{0}' did not return a future time to update to. Now: {1}, Returned: {2}", system,
                       now.Ticks(), wanted.Ticks()));
        next = std::min(next, wanted);
    }
    return next;
}

} // namespace Qz::DeferredSim
