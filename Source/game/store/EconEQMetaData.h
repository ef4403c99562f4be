#pragma once
// The economy modifiers that currently apply to the player. They are the first entry in the content whose requirement
// is met, and stay in force until that requirement is no longer met.
//
//     sim->EconEQMetaData()->GetMultiplier("resources.stamina", EconSource::DAILY_BONUS)
//     Reward(sim, table, context, {.Source = EconSource::OFFERS, .Multipliers = sim.EconEQMetaData().Get()});
//
// The modifiers are checked at the start of a session and whenever the player reaches a new level. If a new level
// changes them, the client shows the popup that explains them until the player closes it.
#include "game/MetaSimObject.h"
#include "game/commands/SimCommand.h"
#include "game/store/EconModifiers.h"

namespace Brackwen::Sim {

struct EconEQChangedEvent {
    ProtoRef<Proto::ProtoPopup> CurrentEconEqInfoPopup; // may be null
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta {

class EconEQMetaData final : public MetaSimObject, public IResourceMultiplierTable {
public:
    static void Describe(DescriptionOf<EconEQMetaData>& type);

    Ref<ProtoEconModifiers> CurrentModifier() const { return Current(_currentModifier); } // may be null
    FixedPointNumber GetMultiplier(const std::string& resourcePath, const std::string& source) const override;
    // Returns the multipliers that replace the payout multipliers of the slot machines. Empty if they aren't replaced.
    Array<int32_t> SlotPayoutMultipliers() const;
    ProtoRef<Proto::ProtoPopup> ActivePopups() const;        // the popup that explains the modifier; may be null
    Array<Proto::EconEQPopupState> InforSourceNames() const; // the sources that the popup mentions

    void StartSession() { CheckUpdateModifier(false); }

    bool ReachNewModifierEqRange = false; // whether the client still has to show the popup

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
