#pragma once
// Forwards all notifications to several systems. The order of the systems can be set for each kind of notification:
//
//     systems->AddSystem(clubs);
//     systems->AddSystem(quests);
//     systems->SetOrder(SystemOrdering::SessionStarted, {&TypeOf<QuestSystem>()});     // these first, then the others
#include "simulation/time/ISynchronizedGameSystem.h"

#include <array>

namespace Qz::DeferredSim {

enum class SystemOrdering { NewGameState, Version, PreStartSession, SessionStarted, StableTimeChanged };

class OrderedCompositeSyncedGameSystem final : public Object, public ISynchronizedGameSystem {
public:
    void AddSystem(const Ref<ISynchronizedGameSystem>& system);
    void SetOrder(SystemOrdering ordering, std::initializer_list<const Type*> typeOrder);

    const Type& SystemType() const override { return TypeOf<OrderedCompositeSyncedGameSystem>(); }
    void RegisterArchivers(ArchiverRegistry& archiverRegistry) override;
    void OnNewGameState(const NewGameOptions& options) override;
    VersioningResult Version() override; // stops at the first system that requests a reset
    void OnPreStartSessionTimeUpdate(DateTime soonToBeSessionNow, const StartSessionOptions& options) override;
    void OnSessionStarted(DateTime sessionNow, const StartSessionOptions& options) override;
    void OnStableTimeChanged(DateTime oldTime, DateTime newTime, DateTime targetTime) override;

private:
    using Systems = std::vector<Ref<ISynchronizedGameSystem>>;
    const Systems& SystemsIn(SystemOrdering ordering) const { return _orderedSystems[static_cast<size_t>(ordering)]; }

    std::array<Systems, static_cast<size_t>(SystemOrdering::StableTimeChanged) + 1> _orderedSystems;
};

} // namespace Qz::DeferredSim
