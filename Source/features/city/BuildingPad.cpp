#include "features/city/BuildingPad.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "screens/ui/scene/Playables.h"

namespace Brackwen::Client {

void BuildingPad::Describe(DescriptionOf<BuildingPad>& type) {
    using Self = BuildingPad;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _buildingRoot, _upgradeDirector, _unlockDirector, UpgradeCamera)
    for (const char* signal : {"Signal_UnlockSwapBuilding", "Signal_UpgradeSwapBuilding"})
        type.Method(signal, &BuildingPad::SwapBuilding);
    type.Injects(&BuildingPad::_assetLoader, &BuildingPad::_actionRegistry);
}

SceneObject& BuildingPad::FindCameraNode(Handle<SceneObject> BuildingTemplate::*node) const {
    SceneObject* found = _building ? ((*_building).*node).Get() : nullptr;
    return found ? *found : Owner();
}

void BuildingPad::SetAdventurePoint(const Ref<Sim::Adventures::AdventurePoint>& casino) {
    StopRoutine(_sequence);
    _casino = casino;
    RemoveBuilding(); // otherwise, Refresh() would keep the old building if both casinos have the same template
    Refresh();
    UpdateBuildingLockstate();
}

// Returns the template for the casino's current state. If the content has none, returns an empty string and logs a
// warning.
std::string BuildingPad::FindTemplate() const {
    const auto proto = _casino->Proto();
    const auto warn = [&](const char* what) {
        QzLogger::LogWarning("BuildingPad", what, proto->Name(), _casino->Stars);
    };
    std::string found;
    if (_casino->State() == PointState::Locked || !_casino->HasPlayerSeenUnlock) {
        found = proto->LockedTemplate;
    } else if (const auto& levels = proto->LevelTemplates; !levels.empty()) {
        if (static_cast<size_t>(_casino->Stars) >= levels.size())
            warn("No prefab defined for star level {1} for adventure point {0}");
        found = levels[std::min(static_cast<size_t>(_casino->Stars), levels.size() - 1)];
    }
    if (found.empty()) warn("No prefab defined for adventure point {0}.");
    return found;
}

void BuildingPad::RemoveBuilding() {
    if (_building) GetWorld().Destroy(_building->Owner());
    _building = nullptr;
    _shownTemplate.clear();
}

bool BuildingPad::Refresh() {
    if (!_casino || !_casino->Proto()) return false;
    const std::string name = FindTemplate();
    if (name.empty() || name == _shownTemplate) return false;
    const auto prefab = _assetLoader->Load<SceneObject>(name);
    if (!prefab || !prefab->Get<BuildingTemplate>()) {
        QzLogger::LogWarning("BuildingPad", "Failed to load prefab '{0}' for {1}.", name, _casino->Proto()->Name());
        return false;
    }
    RemoveBuilding();
    _building = prefab->Instantiate(&BuildingRoot())->Get<BuildingTemplate>();
    _building->Init(_casino);
    _shownTemplate = name;
    _shownStars = _casino->Stars;
    return true;
}

bool BuildingPad::HasNewStar() const { return _building && _casino->Stars > _shownStars; }

void BuildingPad::UpdateBuildingLockstate() {
    if (_building) _actionRegistry->TryTriggerAction("drevask_strip_casino_lockstate_updated", RefTo(_building.Get()));
}

void BuildingPad::PlaySequence(const Handle<TimelinePlayer>& director, std::function<void()> done) {
    StopRoutine(_sequence);
    _hasSwapped = false;
    _shownStars = _casino ? _casino->Stars : 0;
    _sequence = StartRoutine(SwapAfterTimeline(director, std::move(done)));
}

Routine BuildingPad::SwapAfterTimeline(Handle<TimelinePlayer> director, std::function<void()> done) {
    const Ref<Object> popupHold = HoldPopups(*_actionRegistry); // a popup would cover the celebration
    _playing = director;
    co_await PlayTimelineUntilEnd(director);
    _playing = {};
    SwapBuilding();
    if (done) done();
}

// A page that hides the city interrupts the sequence. The celebration mustn't stay over the casino after that.
void BuildingPad::Enabled() {
    const auto interrupted = std::exchange(_playing, {});
    if (!interrupted) return;
    interrupted->SetTime(interrupted->Duration());
    interrupted->Evaluate();
    SwapBuilding();
}

void BuildingPad::SwapBuilding() {
    if (std::exchange(_hasSwapped, true)) return;
    Refresh();
    if (_building) _building->PlayRevealAnimation();
}

} // namespace Brackwen::Client
