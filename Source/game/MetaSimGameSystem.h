#pragma once
// MetaSimGameSystem creates the player's simulation, migrates it from older versions, and updates it when a session
// starts and as time passes. SynchronizedGameConstruct calls it along with the other systems of the meta game.
//
//     systems->AddSystem(New<MetaSimGameSystem>(store, builder, clock));
//     provider = New<SimulationProvider<MetaSimulation>>([=] { return system->Sim(); });
#include "game/MetaSimBuilder.h"
#include "simulation/persistency/CachedPersistencyItem.h"

namespace Brackwen::Sim::Meta {

class MetaSimGameSystem final : public Object, public ISynchronizedGameSystem {
public:
    // `clock` must outlive the system.
    MetaSimGameSystem(const Ref<IPersistencyStore>& store, Ref<MetaSimBuilder> builder, const IClock& clock)
        : _sim(New<CachedPersistencyItem<MetaSimulation>>(store, MetaSimulation::PID())), _builder(std::move(builder)),
          _clock(clock) {}

    Ref<MetaSimulation> Sim() const { return _sim->Load(); }

    const Type& SystemType() const override { return TypeOf<MetaSimGameSystem>(); }
    void OnNewGameState(const NewGameOptions& options) override;
    VersioningResult Version() override;
    void OnPreStartSessionTimeUpdate(DateTime soonToBeSessionNow, const StartSessionOptions& options) override;
    void OnSessionStarted(DateTime sessionNow, const StartSessionOptions& options) override;
    void OnStableTimeChanged(DateTime, DateTime newTime, DateTime) override { Sim()->UpdateTo(newTime); }

private:
    Ref<CachedPersistencyItem<MetaSimulation>> _sim;
    Ref<MetaSimBuilder> _builder;
    const IClock& _clock;
};

} // namespace Brackwen::Sim::Meta
