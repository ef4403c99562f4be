#pragma once
// The lobby's city map: the casinos of an adventure, and the way from a tapped casino to its rooms. The lobby calls
// Init once, and then EnterSubstate and LeaveSubstate as the player comes and goes.
//
//     territory->Init([this] { StepComplete(); });      // its panels are there
//     territory->EnterSubstate();
//     territory->LeaveSubstate();
//     territory->Cleanup();
//
// The map is a scene, and a component of it (IStripScene) shows the casinos. Without this component, there are none.
#include "core/injection/Container.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenPanelGroup.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Sim::Adventures {
class Adventure;
} // namespace Brackwen::Sim::Adventures
namespace Brackwen::Sim::Proto {
class ProtoMiscellaneous;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Client {

class IStripScene {
public:
    virtual ~IStripScene() = default;
    virtual void Attach(SceneObject& territoryPanel) = 0; // touches on the panel move the camera
    virtual void SetupBuildingPads(const Ref<Sim::Adventures::Adventure>& adventure) = 0;
    virtual void SetupCasinoLabels() = 0; // for the buildings that are there now
    virtual void ClearCasinoLabels() = 0;
};

class TerritorySubstate final : public Object {
public:
    TerritorySubstate(const std::vector<std::string>& panels, const Ref<Container>& services);

    static inline bool FirstVisit = true; // if true, the lobby's music has an intro; false after the first room

    std::function<void()> MarkTownSeen; // in the player's simulation; set by the lobby

    void Init(const std::function<void()>& initialized);
    void EnterSubstate();
    void EnterSubstateForPrebingo() { SetupStripScene(); } // on the way into a room, without music and camera moves
    void LeaveSubstate();
    void Cleanup();

    BrackwenPanel* GetPanel() const { return _ui->PanelManager->GetPanel("Territory"); } // null if it isn't shown

private:
    Ref<ProtoMiscellaneous> Misc() const;
    void SetupStripScene();
    IStripScene* FindStripScene();

    void OnCompleteLatestAdventurePoint();
    void OnZoomInInitiated(const Value& move);
    void OnZoomOutInitiated();
    void OnBuildingUpdated();
    void OnSelectAdventure(const Ref<Sim::Adventures::Adventure>& adventure);
    Task<> ShowAdventure(Ref<Sim::Adventures::Adventure> adventure);

    const WeakRef<Container> _services;
    const Handle<UIManager> _ui;
    Ref<BrackwenPanelGroup> _panels;
    Handle<Component> _stripScene; // null until it is found
    ActionSubscriber _actions;
    bool _hasAmbience = false; // keeps it from starting twice if the camera zooms out again
};

} // namespace Brackwen::Client
