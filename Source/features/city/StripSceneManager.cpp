#include "features/city/StripSceneManager.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "game/EventDomains.h"
#include "game/adventures/AdventureEvents.h"
#include "screens/EnginePrefsDrivenConfig.h"

#include <ranges>

namespace Brackwen::Client {

using Keys = EnginePrefsDrivenConfig;

void StripSceneManager::Describe(DescriptionOf<StripSceneManager>& type) {
    using Self = StripSceneManager;
    type.Base<Component>().Implements<IStripScene>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, BuildingPads, SceneCamera)
    type.Injects(&Self::_container, &Self::_dataProvidingService, &Self::_actionRegistry);
}

void StripSceneManager::Created() {
    const Ref<Container> services = _container.Lock();
    _city = services->Create<StripSceneDataProvider>();
    _city->Initialize(nullptr);
    _dataProvidingService->AddDataProvider(_city);
    _labels = services->Create<CasinoLabelDataProvider>();
    const auto intent = New<CasinoLabelIntent>();
    intent->SceneCamera = SceneCamera;
    _labels->Initialize(intent);
    _dataProvidingService->AddDataProvider(_labels);

    using Self = StripSceneManager;
    _actions.On(_actionRegistry, "drevask_strip_show_casino_unlock", this, &Self::ShowUnlocked);
    _actions.On(_actionRegistry, "drevask_strip_show_casino_rank_up", this, [](Self& self, const Value& casino) {
        if (casino.Is<Sim::Adventures::AdventurePoint>()) self.ShowRankUp(casino.As<Casino>());
    });
    _actions.On(_actionRegistry, "drevask_strip_rank_up_done", this, &Self::EndRankUp);
    // When a celebration ends, "drevask_strip_rank_up_done" takes the player to the casino. If the player goes
    // elsewhere before that, the celebration ends without the action.
    for (const char* action : {"drevask_strip_select_casino", "change_sub_state_panel", "enter_slots_state"})
        _actions.On(_actionRegistry, action, this, [](Self& self) {
            if (self._celebratedPad) self.EndRankUp();
        });
    const auto& presentation = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(presentation, [this](const AdventurePointUnlockedEvent&) { SetupCasinoLabels(); });
    _subscriber.SubscribeGlobal(presentation, [this](const AdventurePointStarsUpdatedEvent&) { LabelCasinos(); });
    _actions.On(_actionRegistry, "drevask_strip_camera_zoom_out_complete", this, &Self::ShowNewBuildings);
}

void StripSceneManager::Destroyed() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    _dataProvidingService->RemoveDataProvider(_labels);
    _dataProvidingService->RemoveDataProvider(_city);
}

// The panel was created before its data models, so its binders must look them up again.
void StripSceneManager::Attach(SceneObject& territoryPanel) {
    auto* inputPanel = territoryPanel.GetBelow<FingerInputPanel>();
    if (inputPanel) inputPanel->Camera = SceneCamera;
    Navigation().SetFingerInputPanel(inputPanel);
    for (SmartBinderBase* binder : territoryPanel.GetAllBelow<SmartBinderBase>()) binder->Rebind();
}

void StripSceneManager::SetupBuildingPads(const Ref<Sim::Adventures::Adventure>& adventure) {
    if (adventure == _adventure) return;
    _adventure = adventure;
    const auto casinos = adventure->GetPoints();
    if (casinos.size() > BuildingPads.size())
        QzLogger::LogError("StripSceneManager", "{0} has {1} casinos, and the BuildingPads of the street are {2}.",
                           adventure->FriendlyName(), casinos.size(), BuildingPads.size());
    for (size_t i = 0; i < BuildingPads.size(); ++i)
        BuildingPads[i]->SetAdventurePoint(i < casinos.size() ? casinos[i] : nullptr);
    const int32_t start = FindStartIndex();
    SetupCamera(start, adventure->Proto()->CameraMoveTimePerCasino.ToFloat() * static_cast<float>(start));
}

void StripSceneManager::SetupCamera(int32_t atNode, float seconds) {
    _builtPads.clear();
    for (const Handle<BuildingPad>& pad : BuildingPads)
        if (pad->SpawnedBuilding()) _builtPads.push_back(pad);
    Navigation().Setup(_builtPads, atNode, seconds);
}

// Returns the index of the casino at which the camera starts:
// - the last casino played, unless it is the first one, or is locked because another player has used this device
// - otherwise, the newest casino that the content highlights, but only once
// - otherwise, the content's default
int32_t StripSceneManager::FindStartIndex() const {
    const auto preferences = _container.Lock()->Resolve<Preferences>();
    const int32_t lastPlayed = preferences->GetInt(Keys::cLastPlayedBuildingIndex, -1);
    const auto casinos = _adventure->GetPoints();
    if (lastPlayed > 0 && lastPlayed < std::ssize(casinos) && casinos[static_cast<size_t>(lastPlayed)]->IsOpen())
        return lastPlayed;
    if (preferences->GetInt(Keys::cHighlightedBuildingIndex, -1) < 0)
        if (const int32_t highlighted = FindHighlightedIndex(); highlighted >= 0) {
            preferences->SetInt(Keys::cHighlightedBuildingIndex, highlighted);
            return highlighted;
        }
    const auto& defaultIndex = _adventure->Proto()->DefaultCasinoIndex;
    return defaultIndex ? defaultIndex->Evaluate(New<AdventureContext>(_adventure)) : 0;
}

int32_t StripSceneManager::FindHighlightedIndex() const {
    const auto casinos = _adventure->GetPoints();
    for (auto i = static_cast<int32_t>(casinos.size()); i-- > 0;) {
        const Casino& casino = casinos[static_cast<size_t>(i)];
        const auto& unlock = casino->Proto()->UnlockRequirements;
        const auto& highlight = casino->Proto()->HighlightRequirements;
        if (unlock && highlight && unlock->CheckRequirements(New<AdventureContext>(_adventure)) &&
            highlight->CheckRequirements(New<AdventurePointContext>(casino)))
            return i;
    }
    return -1;
}

BuildingPad* StripSceneManager::FindPad(const Casino& casino) const {
    for (const Handle<BuildingPad>& pad : BuildingPads)
        if (pad && pad->AdventurePoint() == casino) return pad.Get();
    return nullptr;
}

void StripSceneManager::SetupCasinoLabels() {
    ShowNewBuildings();
    LabelCasinos();
}

// Stars won inside a casino are celebrated when the player is back on the street.
void StripSceneManager::ShowNewBuildings() {
    for (const Handle<BuildingPad>& pad : BuildingPads)
        if (!pad->HasNewStar())
            pad->Refresh();
        else if (Navigation().IsOnStreet())
            pad->PlayUpgradeSequence(nullptr);
    const auto built = std::ranges::count_if(BuildingPads, [](const auto& pad) { return pad->SpawnedBuilding(); });
    if (static_cast<size_t>(built) != _builtPads.size()) SetupCamera(std::max(0, Navigation().AtNode()), 0);
}

void StripSceneManager::LabelCasinos() {
    std::vector<CasinoPlace> places;
    for (const Handle<BuildingPad>& pad : BuildingPads)
        places.push_back({pad->AdventurePoint(), &pad->BuildingRoot()}); // the root outlives the building
    _labels->SetupCasinoLabels(places);
}

void StripSceneManager::ShowUnlocked(const std::vector<Casino>& casinos) {
    for (const Casino& casino : casinos)
        if (BuildingPad* pad = FindPad(casino)) {
            pad->UpdateBuildingLockstate();
            pad->PlayUnlockSequence();
        }
}

void StripSceneManager::ShowRankUp(const Casino& casino) {
    BuildingPad* pad = FindPad(casino);
    if (!pad) return;
    _celebratedPad = pad;
    for (const char* action : {"hide_territory_ui", "presentation_sequence_running"})
        _actionRegistry->TriggerAction(action);
    if (pad->UpgradeCamera) {
        SceneCamera->SetEnabled(false);
        pad->UpgradeCamera->SetEnabled(true);
    }
    pad->PlayUpgradeSequence([this, shown = Handle(pad)] {
        if (_celebratedPad == shown) _actionRegistry->TriggerAction("drevask_strip_rank_up_done");
    });
}

void StripSceneManager::EndRankUp() {
    const Handle<BuildingPad> pad = std::exchange(_celebratedPad, {}); // null if nothing was being celebrated
    if (pad && pad->UpgradeCamera) pad->UpgradeCamera->SetEnabled(false);
    SceneCamera->SetEnabled(true);
    _actionRegistry->TriggerAction("presentation_sequence_complete");
    _actionRegistry->TriggerAction("drevask_strip_building_updated", RefTo(pad.Get()));
}

} // namespace Brackwen::Client
