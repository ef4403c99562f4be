#include "game/time/StableTimeManager.h"

#include "core/logging/QzLogger.h"
#include "runtime/text/TimeText.h"

namespace Brackwen::Sim {

StableTimeManager::StableTimeManager(Ref<GlobalContexts::Env> environment, const Ref<IPersistencyStore>& store,
                                     const IClock& clock)
    : _environment(std::move(environment)), _clock(clock),
      _provider(New<CachedPersistencyItem<ScaledTimeProvider>>(store, ScaledTimeProvider::PID())) {}

DateTime StableTimeManager::ApplyCoordinationParams(const TimeCoordinationParameters& parameters) {
    const int64_t offset = parameters.Offset.ticks;
    const TimeSpan ahead{-offset};
    if (ahead > cOutOfSyncAllowedFutureDelta || ahead < cOutOfSyncAllowedPastDelta)
        QzLogger::LogError(LogChannel, "'time_coord.offset' of {0} ticks is outside the allowable bounds of [{1}, {2}]",
                           offset, cOutOfSyncAllowedPastDelta.ticks, cOutOfSyncAllowedFutureDelta.ticks);
    const bool isDebug = _environment->Config.IsDebugEnv;
    const TimeSpan debugOffset = isDebug ? parameters.DebugOffset : TimeSpan();
    const FixedPointNumber scale = isDebug ? parameters.Scale : FixedPointNumber::One;

    Ref<ScaledTimeProvider> provider;
    const bool isKnown = _provider->TryLoad(provider);
    if (isKnown) {
        provider->Offset = offset;
        provider->DebugOffset = debugOffset;
        provider->ApplyScale(provider->UnscaledCoordinatedNow(), scale);
    } else {
        provider = New<ScaledTimeProvider>(_clock, offset, _clock.UtcNow(), scale);
        provider->DebugOffset = debugOffset;
        _provider->Save(provider, PersistenceFlags::None);
    }
    QzLogger::LogNormal(LogChannel,
                        isKnown ? "ScaledTimeProvider for {0} found in _cachedScaledTimeProvider, "
                                  "timeProvider.UnscaledCoordinatedNow {1} "
                                : "ScaledTimeProvider for {0} is not found in _cachedScaledTimeProvider,"
                                  "timeProvider.UnscaledCoordinatedNow {1}",
                        parameters.QzID, provider->UnscaledCoordinatedNow());
    QzLogger::LogNormal(LogChannel,
                        "Fully applied time coordination for {0}. Offset: {1}s ({2} ticks), DebugOffset: {3}s ({4} "
                        "ticks), Scale: {5}",
                        parameters.QzID, parameters.Offset.TotalSeconds(), offset, debugOffset.TotalSeconds(),
                        debugOffset.ticks, scale);

    const DateTime now = provider->CoordinatedNow(), stable = provider->StableNow();
    if (stable - now > cUsualStandstill)
        QzLogger::LogError(LogChannel, "Time stands still for {0} until {1}: the server's clock is wrong, or was",
                           parameters.QzID, stable);
    return std::max(now, stable);
}

std::optional<StableTimeManager::Snapshot> StableTimeManager::TakeSnapshot() const {
    Ref<ScaledTimeProvider> provider;
    if (!_provider->TryLoad(PersistentLoadOp::ReadOnly, provider)) return {};
    return Snapshot{provider->Offset, provider->ScaleApplicationTime().Ticks(), provider->ScaledTimeBasis().Ticks(),
                    provider->DebugOffset.ticks, provider->TransformedOffset()};
}

void StableTimeManager::Capture() {
    _captured = TakeSnapshot();
    if (!_captured) QzLogger::LogDebug(LogChannel, "Cannot load cached data at this time");
}

void StableTimeManager::CompareDataLastFrame() {
    if (!_captured) Capture();
    const std::optional<Snapshot> now = TakeSnapshot();
    if (!now) return QzLogger::LogDebug(LogChannel, "Cached data is null");
    static constexpr std::pair<std::string_view, int64_t Snapshot::*> cParts[] = {
        {"Offset", &Snapshot::offset},
        {"ScaleApplication", &Snapshot::scaleApplicationTime},
        {"ScaleTimeBasis", &Snapshot::scaledTimeBasis},
        {"DebugOffset", &Snapshot::debugOffset},
        {"OffsetTransform", &Snapshot::transformedOffset}};
    for (const auto& [name, part] : cParts)
        if ((*_captured).*part != (*now).*part)
            QzLogger::LogDebug(LogChannel, "{0} was changed from {1} to {2}", name, (*_captured).*part, (*now).*part);
}

std::string StableTimeManager::ToString() const {
    const auto timeText = [](int64_t ticks) { return Format("{0}-{1}", ticks, DateTime(ticks)); };
    const Snapshot last = _captured.value_or(Snapshot{-1, 0, 0, 0, -1});
    Ref<ScaledTimeProvider> provider;
    _provider->TryLoad(PersistentLoadOp::ReadOnly, provider);
    JsonValue now;
    if (provider) {
        JsonObject data;
        for (const auto& [key, value] : provider->ToJsonObject()) data.Set(key, TextOf(value));
        now = data;
    }
    return JsonValue(JsonObject{{"_lastScaleApplicationTime", timeText(last.scaleApplicationTime)},
                                {"_lastScaledTimeBasis", timeText(last.scaledTimeBasis)},
                                {"_lastOffset", last.offset},
                                {"_lastDebugOffset", Format("{0}-{1}", last.debugOffset, TimeSpan{last.debugOffset})},
                                {"scaledTimeProvider", now}})
        .ToJson();
}

} // namespace Brackwen::Sim
