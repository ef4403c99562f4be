#include "server/actions/ServerActionHandler.h"

#include "core/logging/QzLogger.h"
#include "core/logging/Redaction.h"
#include "game/EventDomains.h"
#include "game/player/ABMetaData.h"
#include "server/actions/ServerActionRows.h"
#include "server/systems/TelemetryGameSystem.h"

namespace Brackwen::Server {

// The order in which the backend receives the actions. All other actions follow these.
static constexpr std::string_view cOrder[] = {"modify_shared_state",
                                              "publish_stats",
                                              "update_dll_data",
                                              "post_group_chat",
                                              "set_group_id",
                                              "clear_group_id",
                                              "publish_sample",
                                              "register_message_box",
                                              "deregister_message_box",
                                              "delete_messages",
                                              "delete_all_messages",
                                              "update_scoreboard",
                                              "update_corvath_player_loyalty",
                                              "add_corvath_vip_points",
                                              "record_corvath_purchase",
                                              "pass_point_earned",
                                              "ab_info",
                                              "user_attributes"};

// Dependent actions that a call may request several times, each time for something else. For all other actions, a later
// request replaces an earlier one of the same name.
static constexpr std::string_view cEachCounts[] = {"acknowledge_purchase_transaction", "send_message",
                                                   "claim_zidor_pass_reward"};

ServerActionHandler::ServerActionHandler(IPersistencyStore& store, const SharedOperationHandlerRegistry& operations,
                                         EnvConfig environment)
    : _store(store), _operations(operations), _environment(std::move(environment)) {
    for (const auto rows : {SharedOperationActions(), PlayerActions(), ClubActions(), MailActions(), PurchaseActions(),
                            TelemetryActions(), ScoreboardActions()})
        for (const ServerActionRow& row : rows) _subscriber.SubscribeGlobal(SimEventDomains::Meta(), row(*this));
}

MetaSimulation& ServerActionHandler::MetaSim() const {
    return *_store.Load<MetaSimulation>(MetaSimulation::PID(), PersistentLoadOp::ReadOnly); // the store keeps it alive
}

void ServerActionHandler::Add(std::string_view action, JsonValue record) {
    JsonValue& records = _actions.Edit(action);
    if (records.IsNull()) records = JsonArray();
    records.Edit<JsonArray>().Add(std::move(record));
}

void ServerActionHandler::AddToRecord(std::string_view action, JsonValue part) {
    if (!_actions.Contains(action)) Add(action, JsonArray());
    _actions.Edit(action).Edit<JsonArray>().Edit()[0].Edit<JsonArray>().Add(std::move(part));
}

void ServerActionHandler::SetDependentAction(std::string_view name, JsonValue data) {
    if (!_dependentAction.IsNull())
        if (const auto& earlier = _dependentAction["name"].As<std::string>();
            earlier != name || std::ranges::count(cEachCounts, name))
            Add(earlier, _dependentAction["data"]);
    _dependentAction = JsonObject{{"name", name}, {"data", std::move(data)}};
}

JsonObject ServerActionHandler::Gather() {
    if (const JsonValue* lines = _actions.Find("post_group_chat")) // there is only one message
        QzLogger::LogDebug(LogChannel, "Sending Chat: {0}",
                           WithoutSecrets(lines->As<JsonArray>()[0]["payload"]).ToJson());
    for (const auto& [sample, write] : _samples) Add("publish_sample", write(MetaSim()));
    if (!_stats.IsEmpty() || !_publisherStats.IsEmpty()) {
        JsonArray stats = _stats;
        for (const JsonValue& record : _publisherStats) stats.Add(record);
        Add("publish_stats", JsonObject{{"stats", std::move(stats)}});
    }
    if (!_stats.IsEmpty()) {
        if (Ref<QzServerTelemetrySession> session; _store.TryLoad<QzServerTelemetrySession>(
                QzServerTelemetrySession::PID(), PersistentLoadOp::ReadOnly, session))
            Add("update_dll_data", JsonObject{{"stats_seq", session->GetSequenceId()}});
    }
    if (const auto test = MetaSim().AbMetaData())
        Add("ab_info", JsonObject{{"test_group", std::to_string(test->AbValue())}, {"test_id", test->TestId()}});

    JsonObject ordered;
    for (std::string_view action : cOrder)
        if (const JsonValue* records = _actions.Find(action)) ordered.Set(action, *records);
    for (const auto& [action, records] : _actions) ordered.Set(action, records);
    return ordered;
}

} // namespace Brackwen::Server
