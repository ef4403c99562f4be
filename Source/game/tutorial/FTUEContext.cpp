#include "game/tutorial/FTUEContext.h"

#include "game/MetaSimulation.h"
#include "game/adventures/Adventure.h"
#include "game/loot/LootContainers.h"
#include "game/tutorial/Effects.h"
#include "game/tutorial/IFTUEManager.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/round/ZidorSim.h"
#include "runtime/tasks/TaskCompletionSource.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

void Describe(DescriptionOf<FTUEContext::EventName>& type) {
    using Self = FTUEContext::EventName;
    type.Inside<FTUEContext>();
    QZ_ENUMERATORS(None, VictoryContinueButtonShow)
}

void ZidorCardSpace::Describe(DescriptionOf<ZidorCardSpace>& type) {
    using Self = ZidorCardSpace;
    QZ_EACH(QZ_RECORD_FIELD, CardIndex, Value, IsOffScreen, Powerup)
    type.Property("PointerTarget", &Self::PointerTarget);
}
std::string ZidorCardSpace::PointerTarget() const { return Format("card_{0}_space_{1}", CardIndex, Value); }

FTUEContext::FTUEContext(Ref<MetaSimulation> sim, Ref<IFTUEManager> manager)
    : MetaSimContext(std::move(sim)),
      FTUEManager(manager ? std::move(manager) : Ref<IFTUEManager>(InvalidFTUEManager::Default())) {}
FTUEContext::~FTUEContext() = default;

void FTUEContext::Describe(DescriptionOf<FTUEContext>& type) {
    using Self = FTUEContext;
    type.Base<MetaSimContext>();
    QZ_EACH(QZ_RECORD_FIELD, ActiveStep, Adventure, AdventurePoint, Loot, Tier, ProtoName, PreviousUIState, NewUIState,
            UIState, TopLevelUI, PanelName, NamedEvent, Success, CelebrationType, Proto, NumStackPanelsActive,
            CutsceneMarkerName, ZidorSim, CalledBall, CardSpace, FirstAvailableSpace, Powerup)
    QZ_EACH(QZ_RECORD_FIELD, PowerupIndex, TotalPowerupCards)
    using Contains = bool (Self::*)() const;
    type.Method("GetTarget", static_cast<Ref<Object> (Self::*)(const std::string&) const>(&Self::GetTarget), {"name"});
    type.Method("GetTarget", static_cast<Ref<Object> (Self::*)(const std::string&, int32_t) const>(&Self::GetTarget),
                {"name", "index"});
    type.Method("LootContainsResource", static_cast<Contains>(&Self::LootContainsResource));
    type.Method("LootContainsResource",
                static_cast<bool (Self::*)(const Ref<ProtoResource>&) const>(&Self::LootContainsResource), {"proto"});
    type.Method("LootContainsLootContainer", static_cast<Contains>(&Self::LootContainsLootContainer));
    type.Method("LootContainsLootContainer",
                static_cast<bool (Self::*)(const Ref<ProtoLootContainer>&) const>(&Self::LootContainsLootContainer),
                {"proto"});
}

Ref<Object> FTUEContext::GetTarget(const std::string& name, int32_t index) const {
    return FTUEManager->GetTarget(name, index);
}

bool FTUEContext::LootContains(LootType type, const Ref<ProtoIdentifiable>& proto) const {
    return std::ranges::any_of(
        Loot, [&](const GeneratedLoot& loot) { return loot.Type == type && (!proto || loot.Proto.Proto() == proto); });
}
bool FTUEContext::LootContainsResource(const Ref<ProtoResource>& proto) const {
    return LootContains(LootType::Resource, proto);
}
bool FTUEContext::LootContainsLootContainer(const Ref<ProtoLootContainer>& proto) const {
    return LootContains(LootType::LootContainer, proto);
}

void InvalidFTUEManager::Describe(DescriptionOf<InvalidFTUEManager>& type) { type.Constructor<>(); }

const Ref<InvalidFTUEManager>& InvalidFTUEManager::Default() {
    static const auto sDefault = New<InvalidFTUEManager>();
    return sDefault;
}
Task<> InvalidFTUEManager::WaitForDataAction(const Ref<WaitForDataActionEffect>&, const Context&) {
    return CompletedTask();
}
bool InvalidFTUEManager::TryGetObject(const Context&, const Target&, const std::string&, Ref<Object>& object, bool) {
    object = {};
    return false;
}
Task<> InvalidFTUEManager::Delay(TimeSpan, bool) { return CompletedTask(); }

} // namespace Brackwen::Sim::Proto
