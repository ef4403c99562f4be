#include "game/store/EconEQMetaData.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/Popups.h"
#include "game/player/PlayerEvents.h"

namespace Brackwen::Sim::Meta {

void EconEQMetaData::Describe(DescriptionOf<EconEQMetaData>& type) {
    using Self = EconEQMetaData;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _currentModifier, ReachNewModifierEqRange)
    QZ_EACH(QZ_PROPERTY, CurrentModifier, ActivePopups, InforSourceNames)
    type.Method("GetMultiplier", &Self::GetMultiplier, {"resourcePath", "source"});
}

FixedPointNumber EconEQMetaData::GetMultiplier(const std::string& resourcePath, const std::string& source) const {
    const Ref<ProtoEconModifiers> modifier = CurrentModifier();
    return modifier ? modifier->GetMultiplier(resourcePath, source) : FixedPointNumber::One;
}

Array<int32_t> EconEQMetaData::SlotPayoutMultipliers() const {
    const Ref<ProtoEconModifiers> modifier = CurrentModifier();
    return modifier && modifier->SlotChipModifier ? modifier->SlotChipModifier->PayoutMultipliers : Array<int32_t>();
}

ProtoRef<Proto::ProtoPopup> EconEQMetaData::ActivePopups() const {
    const Ref<ProtoEconModifiers> modifier = CurrentModifier();
    return modifier && modifier->EconEqInfoPopup ? modifier->EconEqInfoPopup->ActivePopup
                                                 : ProtoRef<Proto::ProtoPopup>();
}
Array<Proto::EconEQPopupState> EconEQMetaData::InforSourceNames() const {
    const Ref<ProtoEconModifiers> modifier = CurrentModifier();
    return modifier && modifier->EconEqInfoPopup ? modifier->EconEqInfoPopup->InforSourceNames
                                                 : Array<Proto::EconEQPopupState>();
}

void EconEQMetaData::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(), [this](const PlayerLevelUpEvent&) { CheckUpdateModifier(true); });
}

void EconEQMetaData::CheckUpdateModifier(bool isLevelUp) {
    const auto context = New<MetaSimContext>(MetaSim());
    const auto isMet = [&](const Ref<ProtoEconModifiers>& modifier) {
        return !modifier->EconRequirement || modifier->EconRequirement->CheckRequirements(context);
    };
    if (const auto current = CurrentModifier(); current && isMet(current)) return;
    _currentModifier = {};
    const auto all = Sim()->ProtoResolver()->GetOrDefaultByID<ProtoCollection<ProtoEconModifiers>>(
        HardCodedProtoIDs::EconEQ::ECON_MODIFIER);
    if (!all) return;
    for (const Ref<ProtoEconModifiers>& modifier : *all) {
        if (!isMet(modifier)) continue;
        _currentModifier = modifier;
        ReachNewModifierEqRange |= isLevelUp;
        return Publish(EconEQChangedEvent{ActivePopups()});
    }
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(CloseEconEQInfoPopupCmd, "meta_sim_commands.close_econ_eq_info_popup")
void CloseEconEQInfoPopupCmd::Apply(MetaSimulation& sim) const {
    sim.EconEQMetaData()->ReachNewModifierEqRange = false;
}

} // namespace Brackwen::Sim::Meta::Commands
