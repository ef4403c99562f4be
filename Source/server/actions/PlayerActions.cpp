// What the backend keeps of the player himself: his name, his club, his account with the loyalty programme.
#include "game/loyalty/Loyalty.h"
#include "game/player/Player.h"
#include "game/shared/BackendRequests.h"
#include "server/actions/ServerActionRows.h"

namespace Brackwen::Server {

static const ServerActionRow cPlayerActions[] = {
    DependsOn("set_name",
              [](const PlayerNamedEvent& event, MetaSimulation& sim) {
                  const Ref<Proto::ProtoPlayer> limits = sim.Player()->Proto();
                  return JsonObject{{"name", event.Name},
                                    {"min_length", limits->MinNameLength},
                                    {"max_length", limits->MaxNameLength}};
              }),
    // Of several requests the last one counts.
    Heard([](const ModifyGroupIdRequest& request, ServerActionHandler& actions) {
        actions.Forget("set_group_id");
        actions.Forget("clear_group_id");
        if (request.Op == ModifyGroupIdOp::Set)
            actions.Add("set_group_id", JsonObject{{"type", "guild"}, {"id", request.GroupId}});
        else if (request.Op == ModifyGroupIdOp::Clear)
            actions.Add("clear_group_id", JsonObject{{"type", "guild"}});
    }),
    AddedTo("update_corvath_player_loyalty",
            [](const UpdateCorvathPlayerLoyaltyEvent& event) {
                return JsonObject{{"amount", event.Amount}, {"reason", event.Reason}};
            }),
    AddedTo("add_corvath_vip_points",
            [](const UpdateCorvathVIPPointsEvent& event) {
                return JsonObject{{"amount", event.Amount}};
            }),
};

std::span<const ServerActionRow> PlayerActions() { return cPlayerActions; }

} // namespace Brackwen::Server
