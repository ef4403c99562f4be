// Backend actions that concern the player: the name, the club, the loyalty programme, segmentation and matchmaking.
#include "core/logging/QzLogger.h"
#include "core/random/LCGRandom.h"
#include "expressions/functions/JsonConversions.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/Player.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/shared/BackendRequests.h"
#include "game/zidor/meta/StartGame.h"
#include "server/actions/ServerActionRows.h"

namespace Brackwen::Server {

// Returns the backend's name for an attribute that it uses to segment players, or null if it doesn't use the attribute.
static const char* NameOf(UserAttributeType type) {
    static constexpr const char* cNames[] = {"chips", "cards", "daubs", "offers", "iap", "playerLevel"};
    const auto index = static_cast<size_t>(type);
    return index < std::size(cNames) ? cNames[index] : nullptr;
}

static const ServerActionRow cPlayerActions[] = {
    DependsOn("set_name",
              [](const PlayerNamedEvent& event, MetaSimulation& sim) {
                  const Ref<ProtoPlayer> limits = sim.Player()->Proto();
                  return JsonObject{{"name", event.Name},
                                    {"min_length", limits->MinNameLength},
                                    {"max_length", limits->MaxNameLength}};
              }),
    // If there are several requests, only the last one counts.
    HandledBy([](const ModifyGroupIdRequest& request, ServerActionHandler& actions) {
        actions.RemoveRecords("set_group_id");
        actions.RemoveRecords("clear_group_id");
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
    HandledBy([](const UpdateUserAttributeEvent& event, ServerActionHandler& actions) {
        if (const char* name = NameOf(event.Type))
            actions.AddToRecord(
                "user_attributes",
                JsonObject{{"user_attributes",
                            JsonObject{{"type", name}, {"value", Express::GlobalContext::ToJson(event.Value)}}}});
        else
            QzLogger::LogNormal("ServerActionHandler", "OnUpdateUserAttributeEvent eventData: {0} not found in mapping",
                                event.Type);
    }),
    HandledBy([](const Vintrel::Sim::RequestMatchmakingEvent& event, ServerActionHandler& actions) {
        const EnvConfig& environment = actions.Environment();
        actions.SetDependentAction(
            "gamelift_start_matchmaking",
            JsonObject{{"player_attributes", JsonObject{{"proto_hash", environment.ProtoDataVersion},
                                                        {"room_proto", event.RoomProto.ProtoID()},
                                                        {"enable_debug_session", environment.IsDebugEnv ? 1 : 0},
                                                        {"sim_dto", event.GetSimDTO(LCGRandom::NewSeed())}}}});
    }),
};

std::span<const ServerActionRow> PlayerActions() { return cPlayerActions; }

} // namespace Brackwen::Server
