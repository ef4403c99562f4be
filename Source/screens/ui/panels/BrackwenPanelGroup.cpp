#include "screens/ui/panels/BrackwenPanelGroup.h"

#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

void BrackwenPanelGroup::Describe(DescriptionOf<BrackwenPanelGroup>& type) {
    type.Base<Object>();
    type.Injects(&BrackwenPanelGroup::_panelManager, &BrackwenPanelGroup::_dataProvidingService,
                 &BrackwenPanelGroup::_container);
}

static constexpr std::string_view cLogChannel = "BrackwenPanelGroup";

bool BrackwenPanelGroup::MayChange(std::string_view channel, std::string_view refusal) const {
    if (_isActive) QzLogger::LogWarning(channel, refusal);
    return !_isActive;
}

static void AddMissing(auto& list, const auto& added) {
    for (const auto& each : added)
        if (std::ranges::find(list, each) == list.end()) list.push_back(each);
}

void BrackwenPanelGroup::AddPanels(const std::vector<PanelPlacement>& placements) {
    if (MayChange()) AddMissing(_panelPlacements, placements);
}
void BrackwenPanelGroup::RemovePanels(const std::vector<PanelPlacement>& placements) {
    if (!MayChange()) return;
    for (const PanelPlacement& placement : placements) std::erase(_panelPlacements, placement);
}
void BrackwenPanelGroup::RemovePanels(const std::vector<std::string>& panelIds) {
    if (!MayChange()) return;
    for (const std::string& id : panelIds)
        std::erase_if(_panelPlacements, [&](const PanelPlacement& placement) { return placement.PanelId == id; });
}
void BrackwenPanelGroup::AddSuspendedPanels(const std::vector<std::string>& panelIds) {
    if (MayChange()) AddMissing(_suspensionPanelIds, panelIds);
}
void BrackwenPanelGroup::RemoveSuspendedPanels(const std::vector<std::string>& panelIds) {
    if (!MayChange()) return;
    for (const std::string& id : panelIds) std::erase(_suspensionPanelIds, id);
}

void BrackwenPanelGroup::AddDataProvider(const Type& type, const Ref<IIntent>& intent) {
    if (!MayChange(cLogChannel)) return;
    if (!type.IsA(TypeOf<BrackwenDataProviderBase>()))
        QzLogger::LogError(cLogChannel, "Attempted to add a data provider which does not extend DataProviderBase to a "
                                        "panel group.");
    else
        AddMissing(_dataProviderClasses, std::vector<TypeAndIntent>{{&type, intent}});
}
void BrackwenPanelGroup::RemoveDataProviders(std::span<const Type* const> types) {
    if (!MayChange(cLogChannel, "[Not Supported] Attempting to Modify a PanelGroup while it is active.")) return;
    for (const Type* type : types)
        std::erase_if(_dataProviderClasses, [&](const TypeAndIntent& each) { return each.type == type; });
}

// Data providers are created before the panels and removed after them.
void BrackwenPanelGroup::Show(std::function<void()> postShowAction) {
    _activeDataProviders.RemoveAndDispose();
    _activeDataProviders.Add(*_container.Lock(), _dataProvidingService, _dataProviderClasses);
    _isActive = true;
    _postShowAction = std::move(postShowAction);
    for (const std::string& id : _suspensionPanelIds) _panelManager->RequestPanelSuspension(_groupId, id);
    ActivatePanels();
    _requestedSceneNames = _outstandingSceneNamesToLoad = _sceneNamesToLoad;
    if (_sceneNamesToLoad.empty()) return SceneLoaded(nullptr);
    for (const std::string& id : std::vector(_sceneNamesToLoad))
        _panelManager->RequestSceneActivation(_groupId, id, [self = WeakTo(this)](const Ref<SceneBase>& scene) {
            if (const Ref<BrackwenPanelGroup> group = self.Lock(); group && group->_isActive && scene)
                group->SceneLoaded(scene);
        });
}

void BrackwenPanelGroup::ActivatePanels() {
    for (const PanelPlacement& placement : _panelPlacements) _panelManager->RequestPanelActivation(_groupId, placement);
}

void BrackwenPanelGroup::SceneLoaded(const Ref<SceneBase>& scene) {
    if (scene) std::erase(_outstandingSceneNamesToLoad, scene->SceneId);
    if (!_outstandingSceneNamesToLoad.empty()) return;
    if (scene) ActivatePanels(); // again, in case panels were moved to other layers while the scenes loaded
    if (const auto action = std::exchange(_postShowAction, nullptr)) action();
}

void BrackwenPanelGroup::Hide() {
    for (const PanelPlacement& placement : _panelPlacements)
        _panelManager->UnregisterPanelRequest(_groupId, placement.PanelId);
    for (const std::string& id : _suspensionPanelIds) _panelManager->UnregisterPanelRequest(_groupId, id);
    for (const std::string& id : std::exchange(_requestedSceneNames, {}))
        _panelManager->UnregisterSceneRequest(_groupId, id);
    _isActive = false;
    _postShowAction = nullptr;
    _activeDataProviders.RemoveAndDispose();
}

} // namespace Brackwen::Client
