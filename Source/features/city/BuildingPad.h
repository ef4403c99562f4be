#pragma once
// A site for a casino on the street. It shows the locked building, or the building for the casino's star level.
//
//     pad->SetAdventurePoint(casino);            // null: the site stays empty
//     pad->Refresh();                            // shows the building for the casino's current state
//     pad->PlayUnlockSequence();                 // does the same with a celebration
//
// The celebration's timeline should call Signal_UnlockSwapBuilding or Signal_UpgradeSwapBuilding while the building is
// hidden. If the timeline calls neither, the building is swapped at the end.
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

    BuildingTemplate* SpawnedBuilding() const { return _building.Get(); } // null if the site is empty
    SceneObject& BuildingRoot() const { return _buildingRoot ? *_buildingRoot : Owner(); }
    // Camera positions: nodes of the building, or the pad itself if the building has none.
    SceneObject& ZoomedOutPoint() const { return FindCameraNode(&BuildingTemplate::ZoomedOutCameraNode); }
    SceneObject& ZoomedInPartialPoint() const { return FindCameraNode(&BuildingTemplate::ZoomedInPartialCameraNode); }
    SceneObject& ZoomedInFullPoint() const { return FindCameraNode(&BuildingTemplate::ZoomedInFullCameraNode); }

    bool Refresh();          // returns whether the building has changed
    bool HasNewStar() const; // whether the casino has a star that the building doesn't show yet
    void UpdateBuildingLockstate();
    void PlayUpgradeSequence(std::function<void()> done) { PlaySequence(_upgradeDirector, std::move(done)); }
    void PlayUnlockSequence() { PlaySequence(_unlockDirector, nullptr); }
    void SwapBuilding(); // does nothing after the first call in a sequence

    void Enabled() override;

private:
    void RemoveBuilding();
    std::string FindTemplate() const;
    SceneObject& FindCameraNode(Handle<SceneObject> BuildingTemplate::*node) const;
    void PlaySequence(const Handle<TimelinePlayer>& director, std::function<void()> done);
    Routine SwapAfterTimeline(Handle<TimelinePlayer> director, std::function<void()> done);

    Ref<Sim::Adventures::AdventurePoint> _casino;
    Handle<BuildingTemplate> _building;
    std::string _shownTemplate;
    int32_t _shownStars = 0;
    bool _hasSwapped = true;
    RoutineId _sequence;
    Handle<TimelinePlayer> _playing; // the sequence's timeline
    Ref<IAssetLoader> _assetLoader;
    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
