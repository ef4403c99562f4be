#include "screens/navigation/TerritorySubstate.h"

#include "core/hashing/FNVHasher.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureCommands.h"
#include "game/adventures/AdventureManager.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/ISequencer.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/navigation/Synchronizer.h"
#include "screens/ui/actions/ActionParams.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using DeferredClient::CommandDispatcher;
using DeferredClient::ISequencer;
using Sim::Adventures::Adventure;
using Sim::Adventures::AdventurePoint;
namespace Ids = HardCodedProtoIDs;

static constexpr const char* cLogChannel = "TerritorySubstate";

static Ref<MetaSimulation> PlayersSim(Container& services) {
    return services.Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
}

TerritorySubstate::TerritorySubstate(const std::vector<std::string>& panels, const Ref<Container>& services)
    : _services(services), _ui(services->Resolve<UIManager>().Get()),
      _panels(New<BrackwenPanelGroup>(Hashing::HashingExt::FNVHash(GetType().FullName()))) {
    services->Inject(*_panels);
    for (const std::string& panel : panels) _panels->AddPanels({{panel}});
}

Ref<ProtoMiscellaneous> TerritorySubstate::Misc() const {
    return _services.Lock()->Resolve<IProtoResolver>()->GetByID<ProtoMiscellaneous>(Ids::Misc);
}

void TerritorySubstate::Init(const std::function<void()>& initialized) {
    const auto synchronizer = _services.Lock()->Resolve<Synchronizer>();
    synchronizer->RegisterSyncEvent("TerritorySubstate", initialized, 1);
    _panels->Show([synchronizer] { synchronizer->TriggerSyncEvent("TerritorySubstate"); });
    using Self = TerritorySubstate;
    _actions.On(_ui->UIActionRegistry, this,
                {{"DEBUG_complete_latest_adventure_point", &Self::OnCompleteLatestAdventurePoint},
                 {"drevask_strip_camera_zoom_in_initiated", &Self::OnZoomInInitiated},
                 {"drevask_strip_camera_zoom_out_initiated", &Self::OnZoomOutInitiated},
                 {"drevask_strip_building_updated", &Self::OnBuildingUpdated},
                 {"drevask_strip_select_adventure", &Self::OnSelectAdventure}});
}

void TerritorySubstate::Cleanup() {
    _actions.UnsubscribeAll();
    if (const auto panels = std::exchange(_panels, nullptr)) panels->Hide();
}

void TerritorySubstate::EnterSubstate() {
    const auto misc = Misc();
    _services.Lock()->Resolve<QzAudioManager>()->SetMusic(FirstVisit ? misc->MusicLobbyWithIntro : misc->MusicLobby);
    SetupStripScene();
    _ui->UIActionRegistry->TriggerAction("drevask_strip_camera_zoom_out",
                                         CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedOut});
    _ui->UIActionRegistry->TryTriggerAction("set_metahud_roundels_layer", 5);
}

// Removes the casino labels first, because closing the dialogs may briefly reveal the city.
void TerritorySubstate::LeaveSubstate() {
    if (BrackwenPanel* panel = GetPanel()) panel->PopResourcesFromMetaHud();
    if (IStripScene* strip = FindStripScene()) strip->ClearCasinoLabels();
    _ui->StackPanelManager->DeactivateAllPanels();
}

// Returns null until the scene is open. The first call that finds the scene also shows the first campaign's casinos.
IStripScene* TerritorySubstate::FindStripScene() {
    if (_stripScene) return dynamic_cast<IStripScene*>(_stripScene.Get());
    const Ref<Container> services = _services.Lock();
    Scenes& scenes = services->Resolve<BrackwenSceneProvider>()->OpenScenes();
    SceneObject* scene = scenes.Find(Misc()->DefaultDrevaskStripScene());
    auto* strip = scene ? scene->GetBelow<IStripScene>() : nullptr;
    if (!strip) return nullptr;
    _stripScene = dynamic_cast<Component*>(strip);
    if (BrackwenPanel* panel = GetPanel()) strip->Attach(panel->Owner());

    const auto proto =
        services->Resolve<IProtoResolver>()->GetOrDefaultByID<ProtoAdventure>(Ids::Adventures::FirstCampaign);
    const Ref<Adventure> campaign = proto ? PlayersSim(*services)->AdventureManager()->GetAdventure(proto) : nullptr;
    if (campaign)
        strip->SetupBuildingPads(campaign);
    else
        QzLogger::LogError(cLogChannel,
                           proto ? "No active Adventure for ProtoAdventure '{0}'. Cannot initialize Drevask Strip."
                                 : "No ProtoAdventure found with ProtoID '{0}'. Cannot initialize Drevask Strip.",
                           Ids::Adventures::FirstCampaign);
    return strip;
}

// Marks all unlocked and completed adventures and adventure points as seen, because the city shows them.
static void MarkAsSeen(const Ref<Adventure>& adventure, CommandDispatcher& commands) {
    using enum Sim::Adventures::PointState;
    if (adventure->State() == Sim::Adventures::AdventureState::ActiveUnlocked && !adventure->HasPlayerSeenUnlock)
        commands.Dispatch(New<SeenAdventureUnlockCmd>(adventure));
    if (adventure->IsCompleted() && !adventure->HasPlayerSeenComplete)
        commands.Dispatch(New<SeenAdventureCompletedCmd>(adventure));
    for (const Ref<AdventurePoint>& point : adventure->GetPoints()) {
        if (point->State() != Inactive && !point->HasPlayerSeenActivate)
            commands.Dispatch(New<SeenAdventurePointActivateCmd>(point));
        if (point->State() == Complete && !point->HasPlayerSeenComplete)
            commands.Dispatch(New<SeenAdventurePointCompletedCmd>(point));
    }
}

void TerritorySubstate::SetupStripScene() {
    const Ref<Container> services = _services.Lock();
    Scenes& scenes = services->Resolve<BrackwenSceneProvider>()->OpenScenes();
    if (SceneObject* scene = scenes.Find(Misc()->DefaultDrevaskStripScene())) scenes.MakeActive(*scene);
    if (IStripScene* strip = FindStripScene()) strip->SetupCasinoLabels();
    const Ref<MetaSimulation> player = PlayersSim(*services);
    if (!player->HasSeenTown && MarkTownSeen) MarkTownSeen();
    for (const Ref<Adventure>& adventure : player->AdventureManager()->GetAdventures())
        MarkAsSeen(adventure, *services->Resolve<CommandDispatcher>());
}

void TerritorySubstate::OnZoomInInitiated(const Value& move) {
    if (move.Is<CameraMoveParam>()) {
        const eCamZoomState state = move.As<CameraMoveParam>().CamZoomState;
        if (state == eCamZoomState::ZoomedInFull)
            _ui->UIActionRegistry->TryTriggerAction("enter_pre_zidor_room", move);
        else if (state == eCamZoomState::ZoomedInPartial)
            _ui->UIActionRegistry->TriggerAction("enter_pre_zidor_room_select", move);
    }
    _services.Lock()->Resolve<QzAudioManager>()->PostEvent(Misc()->StopStripAmbience);
    _isAmbiencePlaying = false;
}

void TerritorySubstate::OnZoomOutInitiated() {
    _ui->UIActionRegistry->TriggerAction("show_territory_ui");
    if (!std::exchange(_isAmbiencePlaying, true))
        _services.Lock()->Resolve<QzAudioManager>()->PostEvent(Misc()->StripAmbience);
}

void TerritorySubstate::OnBuildingUpdated() {
    if (IStripScene* strip = FindStripScene()) strip->SetupCasinoLabels();
}

void TerritorySubstate::OnSelectAdventure(const Ref<Adventure>& adventure) {
    if (!FindStripScene()) return;
    DeferredClient::ForgetTask(_services.Lock()->Resolve<ISequencer>()->SequencePresentation(
        [self = RefTo(this), adventure] { return self->ShowAdventure(adventure); }));
}

Task<> TerritorySubstate::ShowAdventure(Ref<Adventure> adventure) {
    const auto sequencer = _services.Lock()->Resolve<ISequencer>();
    _ui->UIActionRegistry->TryTriggerAction("external_control_take");
    _ui->FadeOut(0);
    co_await Yield(); // lets the screen go dark before the city is rebuilt
    if (IStripScene* strip = FindStripScene()) {
        strip->SetupBuildingPads(adventure);
        strip->SetupCasinoLabels();
    }
    _ui->FadeIn(0.6f);
    co_await sequencer->ScaledDelay(600);
    _ui->UIActionRegistry->TryTriggerAction("external_control_release");
}

void TerritorySubstate::OnCompleteLatestAdventurePoint() {
    const Ref<Container> services = _services.Lock();
    const Ref<AdventurePoint> latest = PlayersSim(*services)->AdventureManager()->LatestCampaignAdventurePoint();
    if (!latest) return;
    const auto command = New<DEBUG_CompleteAdventurePointCmd>(latest);
    command->MarkCompleteSeen = true;
    DeferredClient::ForgetTask(DeferredClient::Then(
        services->Resolve<CommandDispatcher>()->CheckAndDispatchAsync(command), [latest](const Task<bool>& done) {
            if (!done.Result())
                QzLogger::LogError(cLogChannel, "Failed to complete AdventurePoint {0}.", latest->Proto()->ProtoPath());
        }));
}

} // namespace Brackwen::Client
