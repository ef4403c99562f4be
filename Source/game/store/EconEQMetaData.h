#pragma once
// The economy modifiers that count for the player: the first that he met, for as long as he meets them.
//
//     sim->EconEQMetaData()->GetMultiplier("resources.stamina", EconSource::DAILY_BONUS)
//     Reward(sim, table, context, {.Source = EconSource::OFFERS, .Multipliers = sim.EconEQMetaData().Get()});
//
// They are looked for at the start of a session and whenever he reaches a level. If a new level brings others, the
// client shows their popup until the player closes it.
#include "game/MetaSimObject.h"
#include "game/commands/SimCommand.h"
#include "game/store/EconModifiers.h"

namespace Brackwen::Sim {

struct EconEQChangedEvent {
    ProtoRef<Proto::ProtoPopup> CurrentEconEqInfoPopup; // may be empty
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta {

class EconEQMetaData final : public MetaSimObject, public IResourceMultiplierTable {
public:
    static void Describe(DescriptionOf<EconEQMetaData>& type);

    Ref<ProtoEconModifiers> CurrentModifier() const { return Current(_currentModifier); } // may be empty
    FixedPointNumber GetMultiplier(const std::string& resourcePath, const std::string& source) const override;
    // Those of the slot machines, in place of their own. Empty if they keep them.
    Array<int32_t> SlotPayoutMultipliers() const;

    void StartSession() { CheckUpdateModifier(false); }

    bool ReachNewModifierEqRange = false; // the popup is due

protected:
    void Listen(SimSubscriber& events) override;

private:
    void CheckUpdateModifier(bool isLevelUp);

    ProtoRef<ProtoEconModifiers> _currentModifier;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class CloseEconEQInfoPopupCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<CloseEconEQInfoPopupCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
