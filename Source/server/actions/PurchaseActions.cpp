// Backend actions for the player's purchases and season pass.
#include "core/logging/QzLogger.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/Player.h"
#include "game/store/IAPCommands.h"
#include "game/store/IAPPersistence.h"
#include "game/telemetry/LinkIdManager.h"
#include "game/telemetry/PlayerFields.h"
#include "runtime/text/TimeText.h"
#include "runtime/time/SystemClock.h"
#include "server/actions/ServerActionRows.h"
#include "server/systems/TelemetryGameSystem.h"

namespace Brackwen::Server {

static JsonValue ParseOrEmpty(const std::string& json) { return json.empty() ? JsonObject() : JsonValue::Parse(json); }

// Summarizes the player's purchases. The purchase that is being acknowledged isn't included yet, because it only counts
// once the player has received its rewards.
static JsonObject SummaryOf(const IAPPersistence& purchases) {
    const auto amount = [](FixedPointNumber dollars) { return TextOf(dollars.ToDouble(), "F2"); };
    return {{"FirstPurchaseAmount", amount(purchases.FirstPurchaseAmount())},
            {"FirstPurchaseDate", TextOf(purchases.FirstPurchaseDate())},
            {"LastPurchaseAmount", amount(purchases.LastPurchaseAmount())},
            {"LastPurchaseDate", TextOf(purchases.LastPurchaseDate())},
            {"MaxPurchaseAmount", amount(purchases.MaxPurchaseAmount())},
            {"TotalPurchaseAmount", amount(purchases.TotalTransactionSpent())},
            {"TotalPurchaseCount", TextOf(purchases.TotalTransactionCount())}};
}

static void Acknowledge(const Commands::IAP::AcknowledgePurchaseEvent& event, ServerActionHandler& actions) {
    QzLogger::LogNormal(ServerActionHandler::LogChannel, "OnAcknowledgePurchaseEvent - transactionId: {0}",
                        event.TransactionId);
    actions.SetDependentAction("acknowledge_purchase_transaction",
                               JsonObject{{"bundle_id", event.BundleId},
                                          {"transaction_id", event.TransactionId},
                                          {"additional_data", ParseOrEmpty(event.AdditionalData)},
                                          {"transaction_data", ParseOrEmpty(event.TransactionData)},
                                          {"store_id", event.Store}});
    actions.RemoveRecords("record_corvath_purchase");
    actions.Add("record_corvath_purchase", SummaryOf(*actions.MetaSim().IAPPersistence()));
}

// Only keeps the last record of a call. It is complete, because it contains the player's points and the points that
// each reward requires.
static void ReportPassPoints(const PassPointsEarnedEvent& event, ServerActionHandler& actions) {
    const Proto::ProtoZidorPass& pass = *event.ZidorPass.Proto();
    JsonObject record{{"qzid", event.QzID},
                      {"pass_points", event.PassPoints},
                      {"zidor_pass_event_id", event.ZidorPassEventId},
                      {"mileStone_configs", pass.MileStonesAsJson()},
                      {"bonusBank_configs", pass.BonusBank->ToJson()},
                      {"pass_user_segment", event.PassUserSegment},
                      {"premium", event.Premium},
                      {"pass_purchased_ts", event.PurchaseTimeStamp},
                      {"max_pass_level", static_cast<int32_t>(pass.MileStones.size()) - 1}};
    if (Ref<QzServerTelemetrySession> session; actions.Store().TryLoad<QzServerTelemetrySession>(
            QzServerTelemetrySession::PID(), PersistentLoadOp::ReadOnly, session))
        record.Set("server_sid", session->ServerSessionID);
    const MetaSimulation& sim = actions.MetaSim();
    PlayerFields::Summary(sim, SystemClock::Now(), record);
    Ref<LinkIdManager> links;
    const bool isLinked = actions.Store().TryLoad<LinkIdManager>(LinkIdManager::PID(), links);
    record.Set("link_id", isLinked ? links->GetLinkIdAsString(sim) : "unknown");
    actions.RemoveRecords("pass_point_earned");
    actions.Add("pass_point_earned", std::move(record));
}

// Returns the record that claims a reward of the season pass. The backend accepts each claim only once.
static JsonObject WriteClaim(const std::string& season, int32_t index, const char* type, const MetaSimulation& sim) {
    return {{"zidor_pass_event_id", season},
            {"qzid", std::to_string(sim.Player()->QzID())},
            {"index", index},
            {"type", type}};
}

static const ServerActionRow cPurchaseActions[] = {
    HandledBy(&Acknowledge),
    HandledBy(&ReportPassPoints),
    DependsOn("zidor_pass_activate",
              [](const ZidorPassActivateEvent& event) {
                  return JsonObject{{"zidor_pass_event_id", event.EventId}, {"end_time", event.EndTime}};
              }),
    DependsOn("claim_zidor_pass_reward",
              [](const ClaimZidorPassMileStoneRewardEvent& event, MetaSimulation& sim) {
                  return WriteClaim(event.EventId, event.TierIndex, event.IsGolden ? "Gold" : "Free", sim);
              }),
    DependsOn("claim_zidor_pass_reward",
              [](const ClaimBonusBankRewardEvent& event, MetaSimulation& sim) {
                  return WriteClaim(event.EventId, event.TierBonusBankIndex, "BonusBank", sim);
              }),
};

std::span<const ServerActionRow> PurchaseActions() { return cPurchaseActions; }

} // namespace Brackwen::Server
