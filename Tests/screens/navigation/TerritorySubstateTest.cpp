#include "screens/navigation/TerritorySubstate.h"
#include "engine/audio/AudioEvents.h"

#include "client/fixtures/UIFixture.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/navigation/Synchronizer.h"

using testing::ElementsAre;

namespace Brackwen::Client {

TEST_F(UIFixture, TerritorySubstateOpensRoomsWhenTheCameraZoomsIn) {
    container->AddInstance(New<QzAudioManager>(New<Engine::AudioEvents>(stage.Game.MainThread)));
    container->AddInstance(New<Synchronizer>());
    container->AddInstance(RefTo(ui));
    const auto listener = New<Listener>();
    for (const char* action : {"enter_pre_zidor_room", "enter_pre_zidor_room_select", "show_territory_ui"})
        ui->UIActionRegistry->AddActionListener(action, WeakDelegate(listener, &Listener::OnAction));
    const auto territory = New<TerritorySubstate>(std::vector<std::string>(), container);
    bool isReady = false;
    territory->Init([&] { isReady = true; });
    EXPECT_TRUE(isReady);

    const auto zoomIn = [&](eCamZoomState state) {
        ui->UIActionRegistry->TriggerAction("drevask_strip_camera_zoom_in_initiated",
                                            CameraMoveParam{.CamZoomState = state});
        return listener->Take();
    };
    EXPECT_THAT(zoomIn(eCamZoomState::ZoomedInFull), ElementsAre("enter_pre_zidor_room:"));
    EXPECT_THAT(zoomIn(eCamZoomState::ZoomedInPartial), ElementsAre("enter_pre_zidor_room_select:"));
    ui->UIActionRegistry->TriggerAction("drevask_strip_camera_zoom_out_initiated");
    EXPECT_THAT(listener->Take(), ElementsAre("show_territory_ui:"));

    territory->LeaveSubstate(); // mustn't throw if the city's scene isn't loaded
    territory->Cleanup();
    EXPECT_THAT(zoomIn(eCamZoomState::ZoomedInFull), ElementsAre());
}

} // namespace Brackwen::Client
