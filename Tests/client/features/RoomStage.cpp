#include "client/features/RoomStage.h"

#include "core/events/Publish.h"
#include "game/EventDomains.h"

namespace Brackwen::Client {

RoomStage::RoomStage() {
    isTrayStuck = true; // the one on the screen answers
    container->AddInstance(RefTo(ui));
    InstallRoomScreens(*container);
}

void RoomStage::Enter(int32_t cards, const std::string& roomName) {
    StartRound(cards, roomName);
    sim->RoomSim()->SeedBots(20210304);
    sim->RoomSim()->CreateBot(SimTime::FromFrame(TimeSpan::cTicksPerSecond));
    sim->RoomSim()->CreateBot(SimTime::FromFrame(2 * TimeSpan::cTicksPerSecond));
    const auto presentation = container->Resolve<ZidorRoomPresentation>();
    for (const auto& load : presentation->GetLoadTasks()) DeferredClient::ForgetTask(load->Load([](ILoadTask&) {}));
    LoadAll();
    stage.Frame(0);
    presentation->ActivateZidorScene();
    ui->PanelManager->RequestPanelActivation(1, {"ZidorRoomDialog"});
    scene = stage.Game.Root().GetBelow<ZidorRoomScene>();
    Watch(0.02);
    // As the round tells a scene that is there before it.
    PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorSetupCardEvent{cards, room->CardsPerPage()});
}

void RoomStage::LoadAll() {
    for (const auto& load : std::exchange(loader->Waiting, {})) load();
}

void RoomStage::Watch(double seconds) {
    for (int frames = static_cast<int>(std::lround(seconds * 50)); frames > 0; --frames) {
        stopwatch->AddSimTime(TimeSpan::FromMilliseconds(20));
        sim->RoomSim()->RunBots(sim->RoomSim()->CommandTime());
        sim->UpdateTo(sim->CommandTime());
        if (eachStep) eachStep();
        if (!loadsSlowly) LoadAll();
        presentation->ProcessWork();
        stage.Frame(0.02);
    }
}

void RoomStage::TapSpace(int32_t card, int32_t number) {
    for (const ZidorSpace* space : scene->Cards().at(static_cast<size_t>(card))->Owner().GetAllBelow<ZidorSpace>())
        if (space->SpaceNumber == number) {
            const Vec2 finger = LocalToScreen(space->Owner());
            stage.Device->Input.Press(0, finger);
            Watch(0.02);
            stage.Device->Input.Release(0, finger);
            return Watch(0.02);
        }
    throw KeyNotFoundException(Format("Card {0} has no {1}.", card, number));
}

std::vector<std::string> RoomStage::Flying() const {
    std::vector<std::string> names;
    for (const GenericFlyoff* flyoff : stage.Find("Flyoffs").GetAllBelow<GenericFlyoff>(Among::Active))
        names.push_back(flyoff->Owner().Name.substr(std::string("Flyoffs/").size()));
    return names;
}

} // namespace Brackwen::Client
