#pragma once
// A place for a casino in the street. What stands on it follows from how far the player has come there: the building
// that he hasn't opened yet, or the one with so many stars.
//
//     pad->SetAdventurePoint(casino);            // none: the place is empty
//     pad->Refresh();                            // if the casino should look different by now
//     pad->PlayUnlockSequence();                 // the same, celebrated
//
// The timeline of a celebration calls Signal_UnlockSwapBuilding, or Signal_UpgradeSwapBuilding, at the moment at which
// nobody sees it; else it happens at its end.
#include "features/city/BuildingTemplate.h"
#include "screens/binding/models/IAssetLoader.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

class BuildingPad final : public Component {
public:
    static void Describe(DescriptionOf<BuildingPad>& type);

    Handle<SceneObject> _buildingRoot; // what the building stands below
    Handle<TimelinePlayer> _upgradeDirector, _unlockDirector;
    Handle<Camera> UpgradeCamera; // takes the place of the map's own during the celebration of a star

    const Ref<Sim::Adventures::AdventurePoint>& AdventurePoint() const noexcept { return _casino; }
    void SetAdventurePoint(const Ref<Sim::Adventures::AdventurePoint>& casino);

    BuildingTemplate* SpawnedBuilding() const { return _building.Get(); } // null if there is none
    SceneObject& BuildingRoot() const { return _buildingRoot ? *_buildingRoot : Owner(); }
    // Of the building, or the pad itself.
    SceneObject& ZoomedOutPoint() const { return NodeOf(&BuildingTemplate::ZoomedOutCameraNode); }
    SceneObject& ZoomedInPartialPoint() const { return NodeOf(&BuildingTemplate::ZoomedInPartialCameraNode); }
    SceneObject& ZoomedInFullPoint() const { return NodeOf(&BuildingTemplate::ZoomedInFullCameraNode); }

    bool Refresh();          // whether another building stands there now
    bool HasNewStar() const; // which the building doesn't show yet
    void UpdateBuildingLockstate();
    void PlayUpgradeSequence(std::function<void()> done) { PlaySequence(_upgradeDirector, std::move(done)); }
    void PlayUnlockSequence() { PlaySequence(_unlockDirector, nullptr); }
    void SwapBuilding(); // once in each sequence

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
