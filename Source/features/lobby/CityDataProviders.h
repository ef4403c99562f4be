#pragma once
// Screen data for the city's casinos: the selected casino, the label above each casino, and the progress of its sticker
// collection. The city's scene provides the buildings.
//
//     const auto city = container->Create<StripSceneDataProvider>();             // "StripSceneData._showStripScene"
//     const auto labels = container->Create<CasinoLabelDataProvider>();
//     labels->Initialize(casinoLabelIntent);                                     // "_casinoLabelArray[0].Name"
//
//     actions->TriggerAction("drevask_strip_select_casino", casino);
//     actions->TriggerAction("goto_last_casino");
#include "engine/render/Camera.h"
#include "features/MetaDataProvider.h"
#include "features/prebingo/CasinoStarsModel.h"
#include "screens/binding/Models.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

// A building pad for a casino in the city.
struct CasinoPlace {
    Ref<AdventurePoint> Casino; // null if the pad is empty
    Engine::Handle<Engine::SceneObject> Building;
};
struct CasinoLabelIntent final : IntentRecord {
    Engine::Handle<Engine::Camera> SceneCamera;
    std::vector<CasinoPlace> BuildingPads;
};

// Shows the tip that explains how to unlock a casino. Its target is "Locked" followed by the casino's name.
void ShowLockedTip(const MetaServices& services, const std::string& casino);

// Displays the progress of the sticker collection that earns a casino its next star.
class CollectionProgressModels {
protected:
    void Show(const Ref<AdventurePoint>& casino, const Ref<MetaSimulation>& player, BoundedNumberModel& progress,
              FloatModel& percent, BoolModel& isComplete);
};

class StripSceneDataModel final : public NamedModelCollection, CollectionProgressModels {
public:
    explicit StripSceneDataModel(const MetaServices& services);
    static void Describe(DescriptionOf<StripSceneDataModel>& type);
    void OnRemove() override;

    Own<BoolModel> _showStripScene{true};
    Own<BoundedNumberModel> _viewedCasinoCollectionProgress{0, 1, 0};
    Own<FloatModel> _viewedCasinoCollectionProgressPercent; // from 0 to 1
    Own<BoolModel> _viewedCasinoIsCollectionComplete;

private:
    void SelectCasino(const Ref<AdventurePoint>& casino) { _selectedCasino = _cameraViewingCasino = casino; }
    void ViewCasino(const Ref<AdventurePoint>& casino);
    void GoToLastCasino();
    void ZoomToSelectedCasino();
    void UpdateCollectionProgress();

    const MetaServices _services;
    Ref<AdventurePoint> _selectedCasino, _cameraViewingCasino; // may be null
    ActionSubscriber _actions;
};

class StripSceneDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<StripSceneDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;

    Ref<StripSceneDataModel> StripSceneData;
};

class CasinoLabelModel final : public NamedModelCollection, CollectionProgressModels {
public:
    CasinoLabelModel(const CasinoPlace& place, const MetaServices& services);
    static void Describe(DescriptionOf<CasinoLabelModel>& type);

    void UpdateLockStatus();
    void UpdateCollectionProgress();
    // Handles "show_tap_tip" by explaining how to unlock the casino.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<StringModel> Name;
    Own<Client::CasinoStarsModel> CasinoStarsModel;
    Own<ObjectModel> CasinoBuilding; // the building's scene object
    Own<BoolModel> Locked;
    Own<StringModel> LockedLevel; // why the casino is locked
    Own<BoundedNumberModel> CollectionProgress{0, 1, 0};
    Own<FloatModel> CollectionProgressPercent; // from 0 to 1
    Own<BoolModel> IsCollectionComplete;

private:
    const Ref<AdventurePoint> _casino;
    const MetaServices _services;
};

class CasinoLabelDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<CasinoLabelDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // `intent` must be a CasinoLabelIntent
    void OnAdd() override;
    void OnRemove() override;

    void SetupCasinoLabels(const std::vector<CasinoPlace>& buildingPads);
    void Cleanup() { _casinoLabelArray->Clear(); }

    Own<ArrayModel> _casinoLabelArray; // CasinoLabelModels
    Own<ObjectModel> SceneCamera;

private:
    Ref<UIActionRegistry> _actionRegistry;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
