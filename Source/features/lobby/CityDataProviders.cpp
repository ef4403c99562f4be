#include "features/lobby/CityDataProviders.h"

#include "core/helpers/Rounding.h"
#include "core/logging/QzLogger.h"
#include "core/stats/ClampedValue.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventureManager.h"
#include "game/quests/StickerCollections.h"
#include "screens/ui/actions/ActionParams.h"

#include <ranges>

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

QZ_SCREEN_DATA(StripSceneDataModel, NamedModelCollection, _showStripScene, _viewedCasinoCollectionProgress,
               _viewedCasinoCollectionProgressPercent, _viewedCasinoIsCollectionComplete)
QZ_SCREEN_DATA(CasinoLabelModel, NamedModelCollection, Name, CasinoStarsModel, CasinoBuilding, Locked, LockedLevel,
               CollectionProgress, CollectionProgressPercent, IsCollectionComplete)

void ShowLockedTip(const MetaServices& services, const std::string& casino) {
    services.Audio->PostEvent("Play_ui_cant_do");
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = services.Text(Strings::LockedFeatureTitle);
    tip->Message = Translated("Play bingo to earn XP & unlock");
    services.Panels().ActivateTapTip("Locked" + casino, tip);
}

void CollectionProgressModels::Show(const Ref<AdventurePoint>& casino, const Ref<MetaSimulation>& player,
                                    BoundedNumberModel& progress, FloatModel& percent, BoolModel& isComplete) {
    const auto collection = casino ? casino->CurrentStickerCollection() : nullptr;
    if (!collection) {
        progress.Current->SetUntyped(0);
        percent.Set(0);
        isComplete.Set(false);
        return;
    }
    const auto [collected, required] = collection->GetCompletionProgress(player);
    progress.SetUntyped(New<IClamped>(0, required, collected));
    // Once there is any progress, the bar mustn't look empty. Until the collection is complete, it mustn't look full.
    percent.Set(required < 1 ? 0 : RoundTowards(static_cast<float>(collected) / static_cast<float>(required), 0.5f));
    isComplete.Set(collected >= required);
}

static Ref<AdventurePoint> CasinoOf(const Value& param) {
    if (param.Is<CameraMoveParam>()) return param.As<CameraMoveParam>().Casino;
    return param.Is<AdventurePoint>() ? param.As<Ref<AdventurePoint>>() : nullptr;
}

StripSceneDataModel::StripSceneDataModel(const MetaServices& services) : _services(services) {
    using Self = StripSceneDataModel;
    const Ref<UIActionRegistry>& actions = _services.Actions;
    for (const char* action : {"minigame_scene_closed", "show_strip_scene"})
        _actions.On(actions, action, this, [](Self& self) { self._showStripScene->Set(true); });
    for (const char* action : {"minigame_scene_ready", "hide_strip_scene"})
        _actions.On(actions, action, this, [](Self& self) { self._showStripScene->Set(false); });
    for (const char* action : {"drevask_strip_select_casino", "zoom_in_casino_instant"})
        _actions.On(actions, action, this, [](Self& self, const Value& param) {
            if (const auto casino = CasinoOf(param); casino && casino->IsOpen()) self.SelectCasino(casino);
        });
    // After the celebration of a new star, the camera zooms to that star's casino, not to the one that was selected
    // before.
    _actions.On(actions, "drevask_strip_show_casino_rank_up", this, [](Self& self, const Value& param) {
        const auto casino = CasinoOf(param);
        if (casino && casino->IsOpen() && self._selectedCasino) self._selectedCasino = casino;
    });
    _actions.On(actions, "drevask_strip_camera_viewing_casino", this,
                [](Self& self, const Value& param) { self.ViewCasino(CasinoOf(param)); });
    _actions.On(actions, "goto_last_casino", this, &Self::GoToLastCasino);
    _actions.On(actions, "drevask_strip_rank_up_done", this, &Self::ZoomToSelectedCasino);
    _actions.On(actions, "update_pips", this, &Self::UpdateCollectionProgress);
}

void StripSceneDataModel::OnRemove() {
    _actions.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

void StripSceneDataModel::ViewCasino(const Ref<AdventurePoint>& casino) {
    if (casino == _cameraViewingCasino) return;
    _cameraViewingCasino = casino;
    UpdateCollectionProgress();
}

void StripSceneDataModel::UpdateCollectionProgress() {
    Show(_cameraViewingCasino, _services.Player, *_viewedCasinoCollectionProgress,
         *_viewedCasinoCollectionProgressPercent, *_viewedCasinoIsCollectionComplete);
}

static Ref<AdventurePoint> LastOpenCasino(const AdventureManager& adventures) {
    for (const auto& adventure : adventures.GetAdventures() | std::views::reverse) {
        const auto casinos = adventure->GetPoints();
        for (const Ref<AdventurePoint>& casino : casinos | std::views::reverse)
            if (casino->IsOpen()) return casino;
    }
    return nullptr;
}

void StripSceneDataModel::GoToLastCasino() {
    if (const auto last = LastOpenCasino(*_services.Player->AdventureManager())) SelectCasino(last);
    _services.Actions->TriggerAction("drevask_strip_select_casino", _selectedCasino);
}

void StripSceneDataModel::ZoomToSelectedCasino() {
    if (!_selectedCasino) // the player hasn't visited a casino yet, so the camera shows the whole map
        return _services.Actions->TriggerAction("drevask_strip_camera_zoom_out", CameraMoveParam{});
    _services.Actions->TriggerAction(
        "drevask_strip_camera_zoom_in",
        CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedInPartial, .Casino = _selectedCasino});
}

void StripSceneDataProvider::Describe(DescriptionOf<StripSceneDataProvider>& type) {
    using Self = StripSceneDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    type.Field("StripSceneData", &Self::StripSceneData);
}

void StripSceneDataProvider::Initialize(const Ref<IIntent>&) { StripSceneData = New<StripSceneDataModel>(Services()); }

static std::string WhyLocked(const AdventurePoint& casino) {
    const auto requirements = casino.Proto()->UnlockRequirements;
    if (!requirements) return {};
    const auto report = requirements->GenerateReport(New<AdventureContext>(casino.Adventure()));
    const auto& statuses = report.VisibleRequirementStatuses;
    return statuses.empty() ? std::string() : TextOf(statuses.front().UserMessage);
}

CasinoLabelModel::CasinoLabelModel(const CasinoPlace& place, const MetaServices& services)
    : Name(Translated(place.Casino->Proto()->FriendlyName)), CasinoStarsModel(place.Casino),
      LockedLevel(WhyLocked(*place.Casino)), _casino(place.Casino), _services(services) {
    if (place.Building) CasinoBuilding->SetValue(RefTo(place.Building.Get()));
    UpdateLockStatus();
    UpdateCollectionProgress();
}

void CasinoLabelModel::UpdateLockStatus() { Locked->Set(_casino->State() == PointState::Locked); }

void CasinoLabelModel::UpdateCollectionProgress() {
    Show(_casino, _services.Player, *CollectionProgress, *CollectionProgressPercent, *IsCollectionComplete);
}

bool CasinoLabelModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "show_tap_tip" && Locked->Value()) ShowLockedTip(_services, Name->Value());
    return NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

void CasinoLabelDataProvider::Describe(DescriptionOf<CasinoLabelDataProvider>& type) {
    using Self = CasinoLabelDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _casinoLabelArray, SceneCamera)
    type.Injects(&Self::_actionRegistry);
}

void CasinoLabelDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto city = intent.As<CasinoLabelIntent>();
    if (!city) return QzLogger::LogError("CasinoLabelDataProvider", "No Intent provided to CasinoLabelDataProvider");
    if (city->SceneCamera) SceneCamera->SetValue(RefTo(city->SceneCamera.Get()));
    SetupCasinoLabels(city->BuildingPads);
}

void CasinoLabelDataProvider::SetupCasinoLabels(const std::vector<CasinoPlace>& buildingPads) {
    _casinoLabelArray->Clear();
    const MetaServices& services = Services();
    for (const CasinoPlace& place : buildingPads)
        if (place.Casino) _casinoLabelArray->Add(New<CasinoLabelModel>(place, services));
}

void CasinoLabelDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    const auto onEach = [this](const char* action, void (CasinoLabelModel::*update)()) {
        _actions.On(_actionRegistry, action, this, [update](CasinoLabelDataProvider& self) {
            for (const Ref<ModelBase>& label : *self._casinoLabelArray)
                (label.Cast<CasinoLabelModel>().Get()->*update)();
        });
    };
    onEach("drevask_strip_casino_lockstate_updated", &CasinoLabelModel::UpdateLockStatus);
    onEach("update_pips", &CasinoLabelModel::UpdateCollectionProgress);
    onEach("drevask_strip_camera_zoom_out_initiated", &CasinoLabelModel::UpdateCollectionProgress);
}

void CasinoLabelDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

} // namespace Brackwen::Client
