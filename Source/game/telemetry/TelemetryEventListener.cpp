#include "game/telemetry/TelemetryEventListener.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureEvents.h"
#include "game/adventures/AdventurePoint.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/liveevents/BonusRoundReport.h"
#include "game/loot/LootContainers.h"
#include "game/loot/LootEvents.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/player/Player.h"
#include "game/player/SocialMediaData.h"
#include "game/quests/QuestBase.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/QuestKinds.h"
#include "game/resources/Payments.h"
#include "game/resources/ProtoCosts.h"
#include "game/resources/Resource.h"
#include "game/store/IAPCommands.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/DebugEvent.h"
#include "game/telemetry/StoreTelemetry.h"
#include "runtime/text/Strings.h"

#include <algorithm>

namespace Brackwen::Sim::Meta {

static const SetSourceSinkFieldsEvent cNoSource{.Name = "None", .TransactionId = "-95"};

void TelemetryEventListener::Emit(TelemetryType type, JsonObject fields) const {
    BrackwenTelemetry::Emit(_sim.TelemetryReceiver(), type, std::move(fields));
}

void TelemetryEventListener::EmitDelta(std::string_view action, JsonObject fields,
                                       const Dictionary<std::string, std::string>& extraData) const {
    fields.Set("player_action", action);
    fields.Set("source_sink_01", _current.Cat01.empty() && _command ? _command->ProtoName() : _current.Cat01);
    fields.Set("source_sink_02", _current.Cat02);
    fields.Set("source_sink_name", _current.Name);
    fields.Set("source_sink_instance", _current.Instance);
    fields.Set("transaction_id", _current.TransactionId.empty() ? cNoSource.TransactionId : _current.TransactionId);
    fields.Set("milestone_number", _current.MilestoneIndex + 1);
    fields.Set("segment", _current.SegmentName);
    fields.Set("event_cat03", _current.EventCat03);
    for (const char* key : {"source_sink_01", "source_sink_02", "source_sink_name", "player_action", "event_id"})
        if (const std::string* value = extraData.Find(key)) fields.Set(key, *value);
    BrackwenTelemetry::Emit(_sim.TelemetryReceiver(), TelemetryType::ItemDelta, std::move(fields), _sim.Now());
}

// Returns the quest's type for the statistics. This is the class of the quest, except for quests that count events,
// because they all have the same class.
static std::string KindOf(const Ref<ProtoQuest>& quest) {
    if (!quest) return "";
    const auto counting = quest.As<ProtoQuestEventBased>();
    return std::string(counting ? counting->Kind().NameInStatistics : quest->GetType().Name());
}

static JsonObject QuestFields(const Quests::QuestBase& quest, std::string_view action) {
    const auto proto = quest.Proto();
    const double progress = static_cast<float>(quest.Progress()) / static_cast<float>(quest.Goal());
    return {{"player_action", action},
            {"quest_type_01", proto ? TextOf(proto->Category) : ""},
            {"quest_type_02", KindOf(proto)},
            {"quest_id", proto ? proto->ProtoID() : 0}, // used by TelemetryChain.cpp to look up the quest's segment
            {"quest_instance", static_cast<int32_t>(quest.InstanceID().RawEncodedID())},
            {"quest_name", proto ? proto->ProtoName() : ""},
            {"progression", progress >= 0 ? std::min(progress, 99.0) : 0}, // a goal of 0 results in infinity or NaN
            {"quest_ongoing", quest.Progress()},
            {"target", quest.Goal()}};
}

static JsonObject PurchaseFields(std::string_view transactionId, std::string_view product, std::string_view storeItem,
                                 FixedPointNumber price, const IAP::PurchaseFigures& figures) {
    return {{"transaction_id", transactionId},
            {"product_id", product},
            {"proto_name", storeItem},
            {"source", figures.Source},
            {"price", price.ToDouble()},
            {"purchase_segment_id", figures.SegmentId},
            {"purchase_formula_value", figures.MaxOfLastPurchaseAndAVGFormula.ToDouble()},
            {"monetization_segment", ""}};
}

static JsonValue StoreTransactionIn(const std::string& additionalData) {
    const JsonValue data = additionalData.empty() ? JsonValue() : JsonValue::Parse(additionalData);
    const JsonValue& apple = data["apple_transaction_id"];
    return apple.IsNull() ? data["google_transaction_id"] : apple;
}

// Some social networks send the full name as the first name.
static void SplitName(std::string& firstName, std::string& lastName) {
    firstName = Trim(firstName);
    lastName = Trim(lastName);
    const size_t space = firstName.rfind(' ');
    if (!lastName.empty() || space == std::string::npos) return;
    lastName = firstName.substr(space + 1);
    firstName = Trim(firstName.substr(0, space));
}

void TelemetryEventListener::Listen() {
    _current = _previous = cNoSource;
    const auto on = [this](Core::EventHandler handler) {
        _subscriber.SubscribeGlobal(_sim.EventDispatcher(), std::move(handler));
    };

    on([this](const SetSourceSinkFieldsEvent& event) {
        if (event.Push) _previous = _current;
        _current = event;
    });
    on([this](const PopSourceSinkFieldsEvent&) { _current = std::exchange(_previous, cNoSource); });
    on([this](const SimCommandStartEvent& event) { _command = event.Rules; });
    on([this](const ResetSourceSinkFieldEvent&) {
        _current = _previous = cNoSource;
        _command = nullptr;
    });

    on([this](const ResourceGrantedEvent& event) {
        if (event.IsSendAnalytic)
            EmitDelta("collect",
                      {{"category", "currency"},
                       {"unit_name", event.Proto->ProtoName()},
                       {"unit_id", event.Proto.ProtoID()},
                       {"unit_instance", 0},
                       {"amount", event.Amount},
                       {"unclaimedAmount", event.UnclaimedAmount},
                       {"balance", event.Balance}},
                      event.ExtraData);
    });
    on([this](const LootContainerGrantedEvent& event) {
        EmitDelta("collect", {{"category", "items"},
                              {"unit_name", event.Proto->ProtoName()},
                              {"unit_id", event.Proto.ProtoID()},
                              {"unit_instance", 0},
                              {"amount", event.Amount},
                              {"unclaimedAmount", event.UnclaimedAmount},
                              {"balance", event.Balance}});
    });
    const auto onCosts = [this](std::string_view action, const PayCostEvent& event) {
        for (const SpendableAndAmount& cost : event.Costs)
            if (cost.Spendable.As<Resource>())
                EmitDelta(action, {{"category", "currency"},
                                   {"unit_name", cost.Spendable->GetName()},
                                   {"unit_id", cost.Spendable->GetProtoId()},
                                   {"unit_instance", 0},
                                   {"amount", cost.Amount},
                                   {"balance", cost.Spendable->GetAmount()},
                                   {"time_passed", event.TimePassed},
                                   {"time_remaining", event.TimeRemaining}});
    };
    on([onCosts](const PayCostEvent& event) { onCosts("spend", event); });
    on([onCosts](const RefundCostEvent& event) { onCosts("collect", {event.Costs}); });
    on([this](const ExcessLootGrantedEvent& event) {
        for (const GeneratedLoot& loot : event.ExcessLoot)
            Emit(TelemetryType::ExcessLootGranted, {{"source_item", event.SourceProto->ProtoName()},
                                                    {"source_amount", event.SourceAmount},
                                                    {"type", TextOf(loot.Type)},
                                                    {"proto", loot.Proto ? loot.Proto->ProtoName() : ""},
                                                    {"amount", loot.HasAmount() ? loot.WholeAmount() : 0}});
    });

    on([this](const AdventurePointStarsUpdatedEvent& event) {
        Emit(TelemetryType::CasinoRankChanged,
             {{"casino_name", event.Point->Proto()->FriendlyName}, {"casino_stars", event.Point->Stars}});
    });
    on([this](const QuestStartEvent& event) { Emit(TelemetryType::QuestAction, QuestFields(*event.Quest, "start")); });
    on([this](const QuestUpdateProgressEvent& event) {
        Emit(TelemetryType::QuestAction, QuestFields(*event.Quest, event.Complete ? "complete" : "progress"));
    });

    on([this](const IAP::ReserveIAPEvent& event) {
        Emit(TelemetryType::IAPStart, PurchaseFields(std::to_string(event.TransactionId), event.IAP, event.StoreItem,
                                                     event.Price, event.Figures));
    });
    on([this](const IAP::UnReserveIAPEvent& event) {
        JsonObject fields =
            PurchaseFields(event.TransactionId, event.IAP, event.StoreItem, FixedPointNumber::Zero, event.Figures);
        fields.Set("success", event.Success);
        fields.Set("canceled", event.Canceled);
        Emit(TelemetryType::IAPEnd, std::move(fields));
    });
    on([this](const IAP::AcknowledgePurchaseEvent& event) {
        JsonObject fields =
            PurchaseFields(event.TransactionId, event.ProductId, event.StoreItem, event.Price, event.Figures);
        fields.Set("success", true);
        fields.Set("store_trans_id", StoreTransactionIn(event.AdditionalData));
        fields.Set("almost_out_of_chips", event.AlmostOutOfChips ? 1 : 0);
        Emit(TelemetryType::IAPEnd, std::move(fields));
    });
    const auto onPassReward = [this](const std::string& season, std::string prize) {
        StoreTelemetry::ReportPass(_sim, TelemetryType::ClaimedPassReward,
                                   {{"prize_id", std::move(prize)}, {"player_action", "collect"}}, season);
    };
    on([onPassReward](const ClaimZidorPassMileStoneRewardEvent& event) {
        onPassReward(event.EventId,
                     Format("milestone_{0}_{1}", event.TierIndex + 1, event.IsGolden ? "golden" : "normal"));
    });
    on([onPassReward](const ClaimBonusBankRewardEvent& event) {
        onPassReward(event.EventId, Format("tier_{0}", event.TierBonusBankIndex));
    });

    on([this](const BonusRoundGameEvent& event) {
        for (const BonusGameEventParam& item : event.Items)
            Emit(TelemetryType::BonusGame, {{"milestone_index", item.MilestoneIndex},
                                            {"item_sum", item.ItemSum},
                                            {"item_target", item.ItemTarget},
                                            {"item_added", item.ItemAdded},
                                            {"item_next_collection_sum", item.ItemNextCollectionSum},
                                            {"progression", item.Progression},
                                            {"segment", item.Segment},
                                            {"chips_added", item.ChipAdded},
                                            {"chips_sum", item.ChipSum},
                                            {"season_id", item.SeasonId},
                                            {"item_index", item.ItemIndex},
                                            {"recompletion_index", item.RecompletionIndex},
                                            {"bonus_game_type", "reveal_item_collection"}});
    });
    on([this](const DebugEvent& event) {
        const int64_t player = event.QZID < 0 ? _sim.Player()->QzID() : event.QZID;
        Emit(TelemetryType::DebugLog, {{"message", event.Message}, {"qzid", std::to_string(player)}});
    });

    on([this](const CapturePlayerSocialMediaDataEvent& event) {
        std::string firstName = event.FirstName, lastName = event.LastName;
        SplitName(firstName, lastName);
        Emit(TelemetryType::Social, {{"provider_name", event.ProviderName},
                                     {"provider_id", event.ProviderId},
                                     {"qzid", event.QZID},
                                     {"first_name", firstName},
                                     {"last_name", lastName},
                                     {"email", event.EMail},
                                     {"player_action", event.PlayerAction}});
    });
}

} // namespace Brackwen::Sim::Meta
