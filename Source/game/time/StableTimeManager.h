#pragma once
// The clock of the meta game. It keeps the coordinated time, on which client and server agree, and the stable time, up
// to which all scheduled events have happened. Both are stored in one of the player's documents, so that a new session
// continues where the last one ended.
//
//     auto time = New<StableTimeManager>(env, store, clock);
//     auto construct = New<SynchronizedGameConstruct>(time, systems);                 // advances stable time
//     New<WallClockSimTimePolicy>(time)                                               // for the player's simulation
//
// Time can only be sped up or shifted in a debug environment.
#include "game/EnvConfig.h"
#include "simulation/persistency/CachedPersistencyItem.h"
#include "simulation/time/ISynchronizedGameSystem.h"
#include "simulation/time/ScaledTimeProvider.h"

namespace Brackwen::Sim {

class StableTimeManager final : public Object, public IStableTimeManager {
public:
    static constexpr std::string_view LogChannel = "StableTimeManager";
    // How far the device's clock may be behind or ahead of the server's clock before an error is logged.
    static constexpr TimeSpan cOutOfSyncAllowedPastDelta = TimeSpan::FromMinutes(-5);
    static constexpr TimeSpan cOutOfSyncAllowedFutureDelta = TimeSpan::FromSeconds(30);

    // If the player's last command was ahead of the server's time, the next session starts at the time of that command,
    // and time stands still until the clock has caught up. If this takes longer than cUsualStandstill, an error is
    // logged, because the server's clock is wrong, or was wrong when the player last played.
    static constexpr TimeSpan cUsualStandstill = TimeSpan::FromMinutes(10);

    // The clock must outlive the manager and the store.
    StableTimeManager(Ref<GlobalContexts::Env> environment, const Ref<IPersistencyStore>& store, const IClock& clock);

    DateTime CoordinatedNow() const override { return Provider().CoordinatedNow(); }
    DateTime StableNow() const override { return Provider().StableNow(); }
    void SetStableNow(DateTime stableNow) override { _provider->Load()->SetStableNow(stableNow); }
    DateTime ApplyCoordinationParams(const TimeCoordinationParameters& parameters) override;

    void Capture() override;
    void CompareDataLastFrame() override;
    std::string ToString() const override;

private:
    struct Snapshot {
        int64_t offset, scaleApplicationTime, scaledTimeBasis, debugOffset, transformedOffset; // ticks
    };

    const ScaledTimeProvider& Provider() const { return *_provider->Load(PersistentLoadOp::ReadOnly); }
    std::optional<Snapshot> TakeSnapshot() const;

    Ref<GlobalContexts::Env> _environment;
    const IClock& _clock;
    Ref<CachedPersistencyItem<ScaledTimeProvider>> _provider;
    std::optional<Snapshot> _captured;
};

} // namespace Brackwen::Sim
