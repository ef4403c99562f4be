#pragma once
// Stores the data that all telemetry records of a session contain, about the player, the client and the device. It is
// one of the player's documents, and is replaced at the start of each session.
//
//     shared.Systems->AddSystem(New<TelemetryGameSystem>(shared.Store, shared.MetaSim));
//     shared.Store->Load<QzServerTelemetrySession>(QzServerTelemetrySession::PID())->NextSequenceID()
#include "game/MetaSimGameSystem.h"
#include "server/ResultEnvelope.h"
#include "simulation/time/ISynchronizedGameSystem.h"

namespace Brackwen::Server {

class QzServerTelemetrySession final : public Object {
public:
    static const PersistenceID& PID(); // "telemetry_session"
    static void Describe(DescriptionOf<QzServerTelemetrySession>& type);

    QzServerTelemetrySession() = default;
    explicit QzServerTelemetrySession(const JsonValue& sessionData); // the host's StartSessionOptions::Data

    int32_t NextSequenceID() { return _sequenceID++; } // returns the number for the next record
    int32_t GetSequenceId() const noexcept { return _sequenceID; }

    std::string CorvathSupportCode, ServerSessionID, StatsSessionID;
    std::string ClientEnvironment, ClientPlatform, ClientVersion, DeviceModel, Country;

private:
    int32_t _sequenceID = 0;
};

class TelemetryGameSystem final : public Object, public ISynchronizedGameSystem {
public:
    TelemetryGameSystem(Ref<IPersistencyStore> store, Ref<MetaSimGameSystem> player)
        : _store(std::move(store)), _player(std::move(player)) {}

    const Type& SystemType() const override { return TypeOf<TelemetryGameSystem>(); }
    void RegisterArchivers(ArchiverRegistry& archivers) override;
    void OnNewGameState(const NewGameOptions& options) override;
    void OnPreStartSessionTimeUpdate(DateTime soonToBeSessionNow, const StartSessionOptions& options) override;
    void OnSessionStarted(DateTime sessionNow, const StartSessionOptions& options) override;

private:
    const Ref<IPersistencyStore> _store;
    const Ref<MetaSimGameSystem> _player;
};

} // namespace Brackwen::Server
