#pragma once
// The lobby's city map. It shows the casinos of an adventure, and opens the rooms of a casino when the player taps it.
// The lobby calls Init once, then EnterSubstate and LeaveSubstate whenever the player opens or leaves the map.
//
//     territory->Init([this] { StepComplete(); });      // called when its panels are shown
//     territory->EnterSubstate();
//     territory->LeaveSubstate();
//     territory->Cleanup();
//
// The map is a scene with an IStripScene component that shows the casinos. Without it, no casinos are shown.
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
    virtual void SetupCasinoLabels() = 0; // creates labels for the current buildings
    virtual void ClearCasinoLabels() = 0;
};

class TerritorySubstate final : public Object {
public:
    TerritorySubstate(const std::vector<std::string>& panels, const Ref<Container>& services);

    static inline bool FirstVisit = true; // selects lobby music with an intro; set to false by the first room

    std::function<void()> MarkTownSeen; // marks the city as seen in the player's simulation; set by the lobby

    void Init(const std::function<void()>& initialized);
    void EnterSubstate();
    void EnterSubstateForPrebingo() { SetupStripScene(); } // doesn't change the music or the camera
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
    Handle<Component> _stripScene; // null until FindStripScene() finds it
    ActionSubscriber _actions;
    bool _isAmbiencePlaying = false;
};

} // namespace Brackwen::Client
