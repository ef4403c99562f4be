#pragma once
// Manages the street of casinos: assigns a casino to each site, moves the camera to the casino where the player
// continues, and provides the data for the casinos' labels. The lobby expects this component in the city's scene.
//
//     {"type": "StripSceneManager", "BuildingPads": ["Street/First:BuildingPad", …], "SceneCamera": "Eye:Camera"}
//
//     actions->TriggerAction("drevask_strip_show_casino_unlock", std::vector{paris});
//     actions->TriggerAction("drevask_strip_show_casino_rank_up", london);          // london has gained a star
#include "features/city/StripCameraNavigation.h"
#include "features/lobby/CityDataProviders.h"
#include "game/adventures/Adventure.h"
#include "screens/navigation/TerritorySubstate.h"

namespace Brackwen::Client {

class StripSceneManager final : public Component, public IStripScene {
public:
    using Casino = Ref<Sim::Adventures::AdventurePoint>;
    static void Describe(DescriptionOf<StripSceneManager>& type);

    StripCameraNavigation::Pads BuildingPads; // in order along the street
    Handle<Camera> SceneCamera;               // must have a StripCameraNavigation

    void Attach(SceneObject& territoryPanel) override;
    void SetupBuildingPads(const Ref<Sim::Adventures::Adventure>& adventure) override;
    void SetupCasinoLabels() override; // also replaces outdated buildings
    void ClearCasinoLabels() override { _labels->Cleanup(); }

    void Created() override;
    void Destroyed() override;

private:
    StripCameraNavigation& Navigation() const { return *SceneCamera->Owner().Get<StripCameraNavigation>(); }
    BuildingPad* FindPad(const Casino& casino) const;
    int32_t FindStartIndex() const;
    int32_t FindHighlightedIndex() const; // -1: none
    void SetupCamera(int32_t atNode, float seconds);
    void ShowNewBuildings();
    void LabelCasinos();
    void ShowUnlocked(const std::vector<Casino>& casinos);
    void ShowRankUp(const Casino& casino);
    void EndRankUp();

    Ref<Sim::Adventures::Adventure> _adventure;
    StripCameraNavigation::Pads _builtPads; // pads that have a building; the camera moves between them
    Handle<BuildingPad> _celebratedPad;
    Ref<StripSceneDataProvider> _city;
    Ref<CasinoLabelDataProvider> _labels;
    ActionSubscriber _actions;
    Subscriber _subscriber;
    WeakRef<Container> _container;
    Ref<IDataProvidingService> _dataProvidingService;
    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
