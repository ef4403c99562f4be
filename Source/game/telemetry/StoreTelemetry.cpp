#include "game/telemetry/StoreTelemetry.h"

#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/store/IAPPersistence.h"
#include "game/store/ShopItem.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "runtime/text/TimeText.h"

#include <algorithm>

namespace Brackwen::Sim::StoreTelemetry {

QZ_ENUMERATION(PopupEntryType, AutoPopup, PlayerInitiated, Banner, HUDIcon, Other)

// The backend only accepts durations of less than a day.
static std::string TextOfViewTime(TimeSpan time) {
    return TextOf(std::clamp(time, TimeSpan::Zero, TimeSpan::FromDays(1) - TimeSpan::FromSeconds(1)));
}

static void Report(MetaSimulation& sim, const Impression& impression, JsonObject record) {
    const Ref<Store::ShopItem>& item = impression.Item;
    const Ref<IAPPersistence> purchases = sim.IAPPersistence();
    record.Set("store_id", item ? item->UniqueID() : "");
    record.Set("panel_id", impression.PanelId);
    record.Set("view_time", TextOfViewTime(impression.ViewTime));
    record.Set("price", item ? item->IAPPrice().ToDouble() : 0.0);
    record.Set("purchased_qty", impression.PurchasedQty);
    record.Set("purchased_product_id", item && impression.PurchasedQty > 0 ? item->IAPProductName() : "");
    record.Set("purchase_formula_value", purchases->MaxOfAVGAndLastPurchase(sim.GetAVGPurchaseFormula()).ToDouble());
    record.Set("source", impression.Source);
    record.Set("monetization_segment", impression.MonetizationSegment);
    if (item && sim.ZidorPass()->IsGoldenPassOffer(item->UniqueID())) {
        record.Set("cat2", "");
        record.Set("cat3", "battle_pass");
        record.Set("purchased_qty", sim.ZidorPass()->PassPurchaseQuantity());
        record.Set("panel_id", nullptr);
        record.Set("auto_popup_trigger", impression.PopupEvent);
    }
    BrackwenTelemetry::Emit(sim.TelemetryReceiver(), TelemetryType::StoreOrOfferImpression, std::move(record));
}

void ReportStoreItem(MetaSimulation& sim, const Impression& impression) {
    const Ref<Store::ShopItem>& item = impression.Item;
    const Ref<TacticalOffer> offer =
        item ? sim.TacticalOfferManager()->GetActiveTacticalOfferFromShopItem(item->UniqueID()) : nullptr;
    Report(sim, impression,
           {{"cat2", "store"},
            {"offer_proto", item ? item->Proto()->ProtoName() : ""},
            {"offer_item_count", -1},
            {"offer_type", ""},
            {"auto_popup_trigger", ""},
            {"purchase_segment_id", offer ? offer->Proto()->segmentedId : 0}});
}

void ReportOfferItem(MetaSimulation& sim, const Impression& impression, const TacticalOffer& offer,
                     const Entry& entry) {
    const Ref<ProtoTacticalOffer> proto = offer.Proto();
    Report(sim, impression,
           {{"cat2", "offer"},
            {"offer_proto", proto ? proto->ProtoName() : ""},
            {"offer_item_count", proto ? proto->Items.size() : 0},
            {"offer_type", TextOf(entry.Type)},
            {"auto_popup_trigger", entry.Trigger ? TextOf(*entry.Trigger) : ""},
            {"purchase_segment_id", proto ? proto->segmentedId : 0}});
}

void ReportPass(const MetaSimulation& sim, TelemetryType type, JsonObject fields, const std::string& eventID) {
    const ZidorPassMetaData& season = *sim.ZidorPass();
    const auto pass = eventID.empty() ? season.GetTelemetryEventData() : season.GetTelemetryEventData(eventID);
    if (!pass) return QzLogger::LogError("Telemetry null", "zidorPassTelemetryEventData == null");
    fields.Set("pass_season", pass->PassSeason);
    fields.Set("pass_user_segment", pass->PassUserSegment);
    fields.Set("premium", pass->IsPremium ? 1 : 0);
    fields.Set("pass_purchased_ts", pass->PassPurchaseTimestamp);
    fields.Set("current_pass_level", pass->CurrentPassLevel);
    fields.Set("next_level_goal", pass->NextLevelGoal);
    fields.Set("current_progression", pass->CurrentProgress);
    fields.Set("is_extra_milestone", pass->IsExtraMilestone ? 1 : 0);
    BrackwenTelemetry::Emit(sim.TelemetryReceiver(), type, std::move(fields));
}

void ReportRollingOfferItem(const MetaSimulation& sim, const RollingOfferItem& item) {
    const auto textOrNull = [](bool isKnown, std::string text) { return isKnown ? std::move(text) : "null"; };
    BrackwenTelemetry::Emit(
        sim.TelemetryReceiver(), TelemetryType::CollectRollingOfferItem,
        {{"segment", item.Segment},
         {"event_id", item.EventId},
         {"current_index", item.CurrentIndex},
         {"current_index_type", item.CurrentIndexType},
         {"progress", item.Progress},
         {"max_index", item.MaxIndex},
         {"seasons_completed",
          textOrNull(item.SeasonsCompleted.has_value(), std::to_string(item.SeasonsCompleted.value_or(0)))},
         {"last_season_completed", textOrNull(item.LastSeasonCompleted.has_value(),
                                              item.LastSeasonCompleted.value_or(false) ? "true" : "false")},
         {"purchased_current_season", item.PurchasedCurrentSeason},
         {"current_index_sale_mark", item.CurrentIndexSaleMark}});
}

} // namespace Brackwen::Sim::StoreTelemetry
