#pragma once
// A site for a casino on the street. What is on it depends on the player's progress there: the locked building, or
// the one for the casino's stars.
//
//     pad->SetAdventurePoint(casino);            // null: the site stays empty
//     pad->Refresh();                            // if the casino should look different by now
//     pad->PlayUnlockSequence();                 // the same, celebrated
//
// The timeline of a celebration calls Signal_UnlockSwapBuilding or Signal_UpgradeSwapBuilding at a moment when the swap
// can't be seen. If it doesn't, the building is swapped at the end.
#include "features/city/BuildingTemplate.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

class BuildingPad final : public Component {
public:
    static void Describe(DescriptionOf<BuildingPad>& type);

    Handle<SceneObject> _buildingRoot; // the building's parent
    Handle<TimelinePlayer> _upgradeDirector, _unlockDirector;
    Handle<Camera> UpgradeCamera; // replaces the map's camera while a new star is celebrated

    const Ref<Sim::Adventures::AdventurePoint>& AdventurePoint() const noexcept { return _casino; }
    void SetAdventurePoint(const Ref<Sim::Adventures::AdventurePoint>& casino);

    BuildingTemplate* SpawnedBuilding() const { return _building.Get(); } // null if there is none
    SceneObject& BuildingRoot() const { return _buildingRoot ? *_buildingRoot : Owner(); }
    // Where the camera looks from: nodes of the building, or the pad itself if there are none.
    SceneObject& ZoomedOutPoint() const { return NodeOf(&BuildingTemplate::ZoomedOutCameraNode); }
    SceneObject& ZoomedInPartialPoint() const { return NodeOf(&BuildingTemplate::ZoomedInPartialCameraNode); }
    SceneObject& ZoomedInFullPoint() const { return NodeOf(&BuildingTemplate::ZoomedInFullCameraNode); }

    bool Refresh();          // returns whether the building has changed
    bool HasNewStar() const; // whether the casino has a star that the building doesn't show yet
    void UpdateBuildingLockstate();
    void PlayUpgradeSequence(std::function<void()> done) { PlaySequence(_upgradeDirector, std::move(done)); }
    void PlayUnlockSequence() { PlaySequence(_unlockDirector, nullptr); }
    void SwapBuilding(); // does nothing after the first call in a sequence

private:
    void Clear();
    std::string FindTemplate() const;
    SceneObject& NodeOf(Handle<SceneObject> BuildingTemplate::*node) const;
    void PlaySequence(const Handle<TimelinePlayer>& director, std::function<void()> done);
    Routine SwapAfter(Handle<TimelinePlayer> director, std::function<void()> done);

    Ref<Sim::Adventures::AdventurePoint> _casino;
    Handle<BuildingTemplate> _building;
    std::string _shownTemplate;
    int32_t _shownStars = 0;
    bool _hasSwapped = true;
    RoutineId _sequence;
    Ref<IAssetLoader> _assetLoader;
    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
