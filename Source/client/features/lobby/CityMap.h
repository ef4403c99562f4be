#pragma once
// The city on which the player chooses a casino: a component of the city's scene, which gives the panel "Territory" its
// casinos, in the order of the campaign.
//
//     {"type": "CityMap"}                                                          // in the scene
//     {"type": "RelativeBindingContainer", "relativeKey": "Casinos[0]"}            // on a building of the panel
//     {"type": "ButtonControl", "DataKey": ".", "Result": "DataAction", "ActionName": "Select"}
//
// It also answers those who move the camera of the city: here it stands still, and is there at once.
#include "client/binding/Models.h"
#include "client/shell/navigation/TerritorySubstate.h"
#include "game/adventures/Adventure.h"

namespace Brackwen::Client {

class CasinoModel final : public NamedModelCollection {
public:
    CasinoModel(const Ref<Sim::Adventures::AdventurePoint>& casino, const Ref<IUIActionRegistry>& actions);
    static void Describe(DescriptionOf<CasinoModel>& type);

    Own<StringModel> Name, LockedDescription;
    Own<BoolModel> IsUnlocked;
    Own<IntModel> Stars;

    void Refresh();
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

private:
    const Ref<Sim::Adventures::AdventurePoint> _casino;
    const Ref<IUIActionRegistry> _actions;
};

class CityDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<CityDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override {}

    Own<ArrayModel> Casinos;
    Own<BoolModel> IsCityShown{true}; // not during a round
};

class CityMap final : public Component, public IStripScene {
public:
    static void Describe(DescriptionOf<CityMap>& type);

    void Attach(SceneObject& territoryPanel) override;
    void SetupBuildingPads(const Ref<Sim::Adventures::Adventure>& adventure) override;
    void SetupCasinoLabels() override;
    void ClearCasinoLabels() override {}

    void Created() override;
    void Destroyed() override;

private:
    static constexpr const char *cShowCity = "show_strip_scene", *cHideCity = "hide_strip_scene";
    void OnMoveCamera(const std::string& action, const Value& move);
    void OnShowCity(const std::string& action, const Value&) { _city->IsCityShown->Set(action == cShowCity); }

    Ref<IUIActionRegistry> _actions;
    Ref<IDataProvidingService> _dataProvidingService;
    Ref<CityDataProvider> _city;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
