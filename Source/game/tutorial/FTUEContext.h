#pragma once
// The context in which the tutorial's expressions are evaluated: the player, the active step, and the event that
// triggered it. The client only sets the members that belong to the event.
//
//     const auto context = New<FTUEContext>(sim, manager);
//     context->ActiveStep = step;
//     context->PanelName = "Town";                                         // for "on_panel_shown"
//     if (!step->EventRequirements || step->EventRequirements->CheckRequirements(context))
//         co_await ExecuteAllSerial(step->Effects, context, true);
#include "game/MetaSimContext.h"
#include "game/loot/GeneratedLoot.h"
#include "game/zidor/Names.h"

namespace Brackwen::Sim::Adventures {
class Adventure;
class AdventurePoint;
} // namespace Brackwen::Sim::Adventures

namespace Brackwen::Sim::Proto {

class IFTUEManager;
class ProtoFTUEStep;
class ProtoLootContainer;
class ProtoPowerup;
class ProtoResource;

// A space on a bingo card.
struct ZidorCardSpace {
    int32_t CardIndex = -1;
    int32_t Value = 0; // the number on the space
    bool IsOffScreen = false;
    Ref<ProtoPowerup> Powerup; // the powerup on the space

    std::string PointerTarget() const; // the name by which the client finds the space: "card_0_space_17"
    static void Describe(DescriptionOf<ZidorCardSpace>& type);
};

class FTUEContext final : public MetaSimContext {
public:
    enum class EventName : int32_t { None, VictoryContinueButtonShow };

    // If `manager` is null, nothing is shown.
    explicit FTUEContext(Ref<MetaSimulation> sim = {}, Ref<IFTUEManager> manager = {});
    ~FTUEContext() override;
    static void Describe(DescriptionOf<FTUEContext>& type);

    Ref<Object> GetTarget(const std::string& name, int32_t index) const; // an object on the screen; null if not found
    bool LootContainsResource(const Ref<ProtoResource>& proto) const;    // any resource if `proto` is null
    bool LootContainsLootContainer(const Ref<ProtoLootContainer>& proto) const;
    // Overloads for expressions, because these can't omit parameters.
    Ref<Object> GetTarget(const std::string& name) const { return GetTarget(name, 0); }
    bool LootContainsResource() const { return LootContainsResource(nullptr); }
    bool LootContainsLootContainer() const { return LootContainsLootContainer(nullptr); }

    Ref<IFTUEManager> FTUEManager;
    Ref<ProtoFTUEStep> ActiveStep;
    Ref<Adventures::Adventure> Adventure;
    Ref<Adventures::AdventurePoint> AdventurePoint;
    Array<GeneratedLoot> Loot;
    int32_t Tier = 0;
    std::string ProtoName;
    std::string PreviousUIState, NewUIState, UIState, TopLevelUI, PanelName;
    EventName NamedEvent = EventName::None;
    bool Success = false;
    std::string CelebrationType;
    Ref<Object> Proto;
    int32_t NumStackPanelsActive = 0;
    std::string CutsceneMarkerName;
    // The player's current round.
    Ref<Sim::ZidorSim> ZidorSim;
    int32_t CalledBall = 0;
    std::optional<ZidorCardSpace> CardSpace, FirstAvailableSpace;
    Ref<ProtoPowerup> Powerup;
    int32_t PowerupIndex = 0, TotalPowerupCards = 0;

private:
    bool LootContains(LootType type, const Ref<ProtoIdentifiable>& proto) const;
};
void Describe(DescriptionOf<FTUEContext::EventName>& type);

} // namespace Brackwen::Sim::Proto
