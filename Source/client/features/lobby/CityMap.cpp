#include "client/features/lobby/CityMap.h"

#include "client/ui/actions/ActionParams.h"
#include "game/EventDomains.h"
#include "game/adventures/AdventureEvents.h"
#include "game/adventures/AdventurePoint.h"

namespace Brackwen::Client {

using Sim::Adventures::AdventurePoint;

MODELS(CasinoModel, NamedModelCollection, Name, LockedDescription, IsUnlocked, Stars)
MODELS(CityDataProvider, BrackwenDataProviderBase, Casinos, IsCityShown)

CasinoModel::CasinoModel(const Ref<AdventurePoint>& casino, const Ref<IUIActionRegistry>& actions)
    : _casino(casino), _actions(actions) {
    Refresh();
}

// What is still to be done for it.
static std::string WhyLocked(const AdventurePoint& casino) {
    const auto requirements = casino.Proto()->UnlockRequirements;
    if (!requirements) return "";
    const auto report = requirements->GenerateReport(New<Sim::Proto::AdventureContext>(casino.Adventure()));
    for (const auto& status : report.VisibleRequirementStatuses)
        if (!status.WasMet) return TextOf(status.UserMessage);
    return "";
}

void CasinoModel::Refresh() {
    Name->Set(TextOf(_casino->Proto()->FriendlyName));
    IsUnlocked->Set(_casino->IsOpen());
    Stars->Set(_casino->Stars);
    LockedDescription->Set(_casino->IsOpen() ? "" : WhyLocked(*_casino));
}

bool CasinoModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "Select") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    return IsUnlocked->Value() && _actions->TryTriggerAction("drevask_strip_select_casino", _casino);
}

struct CameraMove {
    const char *asked, *answer;
};
static constexpr CameraMove cCameraMoves[] = {
    {"drevask_strip_camera_zoom_in", "drevask_strip_camera_zoom_in_initiated"},
    {"zoom_in_casino_instant", "drevask_strip_camera_zoom_in_initiated"},
    {"drevask_strip_camera_zoom_out", "drevask_strip_camera_zoom_out_initiated"},
    {"drevask_strip_camera_zoom_out_instant", "drevask_strip_camera_zoom_out_initiated"},
};

void CityMap::Describe(DescriptionOf<CityMap>& type) {
    type.Base<Component>().Implements<IStripScene>();
    type.Constructor<>();
    type.Field("_actions", &CityMap::_actions).Mark(Injected{});
    type.Field("_dataProvidingService", &CityMap::_dataProvidingService).Mark(Injected{});
}

void CityMap::Created() {
    _city = New<CityDataProvider>();
    _dataProvidingService->AddDataProvider(_city);
    for (const CameraMove& move : cCameraMoves)
        _actions->AddActionListener(move.asked, WeakDelegate(this, &CityMap::OnMoveCamera));
    for (const char* action : {cShowCity, cHideCity})
        _actions->AddActionListener(action, WeakDelegate(this, &CityMap::OnShowCity));
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                [this](const Sim::Adventures::AdventurePointUnlockedEvent&) { SetupCasinoLabels(); });
}

void CityMap::Destroyed() {
    for (const CameraMove& move : cCameraMoves) _actions->RemoveActionListeners(move.asked, RefTo(this));
    for (const char* action : {cShowCity, cHideCity}) _actions->RemoveActionListeners(action, RefTo(this));
    _dataProvidingService->RemoveDataProvider(_city);
}

void CityMap::OnMoveCamera(const std::string& action, const Value& move) {
    for (const CameraMove& known : cCameraMoves)
        if (action == known.asked) return _actions->TriggerAction(known.answer, move);
}

// The panel was there before its casinos.
void CityMap::Attach(SceneObject& territoryPanel) {
    for (SmartBinderBase* binder : territoryPanel.GetAllBelow<SmartBinderBase>()) binder->Rebind();
}

void CityMap::SetupBuildingPads(const Ref<Sim::Adventures::Adventure>& adventure) {
    _city->Casinos->Clear();
    for (const Ref<AdventurePoint>& casino : adventure->AllPoints())
        _city->Casinos->Add(New<CasinoModel>(casino, _actions));
}

void CityMap::SetupCasinoLabels() {
    for (const Ref<ModelBase>& casino : *_city->Casinos) casino.Cast<CasinoModel>()->Refresh();
}

} // namespace Brackwen::Client
