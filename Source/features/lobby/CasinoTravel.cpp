#include "features/lobby/CasinoTravel.h"

#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

Task<> TravelToCasino(MetaServices services, Ref<Sim::Adventures::AdventurePoint> casino, int32_t milliseconds) {
    UIActionRegistry& actions = *services.Actions;
    if (casino) {
        for (const char* action :
             {"leaving_pre_zidor_room", "close_pre_zidor_room_quickly", "leaving_pre_zidor_room_select",
              "close_pre_zidor_room_select_quickly", "show_strip_scene"})
            actions.TryTriggerAction(action);
        actions.TryTriggerAction("drevask_strip_camera_zoom_out", CameraMoveParam{});
        actions.TryTriggerAction("drevask_strip_camera_move_to",
                                 CameraMoveParam{.Casino = casino, .Time = static_cast<float>(milliseconds) / 1000});
        co_await services.Sequencer->ScaledDelay(milliseconds);
    }
    actions.TryTriggerAction("show_metahud");
}

} // namespace Brackwen::Client
