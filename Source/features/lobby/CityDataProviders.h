#pragma once
// The city's data about its casinos: which one is selected, what the label above each of them shows, and how complete
// its sticker collection is. The city's scene says which buildings there are.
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

// A place for a casino in the city.
struct CasinoPlace {
    Ref<AdventurePoint> Casino; // null: the place stays empty
    Engine::Handle<Engine::SceneObject> Building;
};
struct CasinoLabelIntent final : IntentRecord {
    Engine::Handle<Engine::Camera> SceneCamera;
    std::vector<CasinoPlace> BuildingPads;
};

// Shows players who tap a locked casino what to do. The tip appears at the target "Locked" followed by the casino's
// name.
void ShowLockedTip(const MetaServices& services, const std::string& casino);

// Shows the progress of the sticker collection that brings a casino its next star.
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
    // "show_tap_tip" explains how to unlock the casino.
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<StringModel> Name;
    Own<Client::CasinoStarsModel> CasinoStarsModel;
    Own<ObjectModel> CasinoBuilding; // its object in the scene
    Own<BoolModel> Locked;
    Own<StringModel> LockedLevel; // why it is locked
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
    void Initialize(const Ref<IIntent>& intent) override; // a CasinoLabelIntent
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
