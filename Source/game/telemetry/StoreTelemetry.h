#pragma once
// Reports to the telemetry which shop items, offers and season passes the client displays.
//
//     StoreTelemetry::ReportStoreItem(*sim, {.Item = item, .PanelId = "chips", .ViewTime = shown, .Source = "hud"});
//     StoreTelemetry::ReportOfferItem(*sim, {…}, *offer, {PopupEntryType::AutoPopup, EnumTriggerType::PostLogin});
//     StoreTelemetry::ReportPass(*sim, TelemetryType::ImpressionPassPopup, {{"source", "lobby"}, {"screen", "pass"}});
//     StoreTelemetry::ReportRollingOfferItem(*sim, {.EventId = …, .CurrentIndex = 2, .MaxIndex = 9});
//
// When a panel closes, each of its items is reported separately.
#include "game/offers/OfferTrigger.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/TimeSpan.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Sim::Store {
class ShopItem;
}

namespace Brackwen::Sim::StoreTelemetry {

// How an offer was opened.
enum class PopupEntryType : int32_t { AutoPopup, PlayerInitiated, Banner, HUDIcon, Other };
void Describe(DescriptionOf<PopupEntryType>& type);

struct Impression {
    Ref<Store::ShopItem> Item; // may be null
    std::string PanelId;
    TimeSpan ViewTime;
    int32_t PurchasedQty = 0; // during ViewTime
    std::string Source, MonetizationSegment;
    std::string PopupEvent; // the event that opened an offer for the season pass
};
struct Entry {
    PopupEntryType Type = PopupEntryType::Other;
    std::optional<EnumTriggerType> Trigger;
};

void ReportStoreItem(MetaSimulation& sim, const Impression& impression);
void ReportOfferItem(MetaSimulation& sim, const Impression& impression, const TacticalOffer& offer, const Entry& entry);

// Reports the state of the season pass. `fields` are added before those of the pass. If `eventID` is given, its season
// is reported instead of the current one. Between seasons, only an error is logged.
void ReportPass(const MetaSimulation& sim, TelemetryType type, JsonObject fields = {}, const std::string& eventID = "");

struct RollingOfferItem {
    std::string Segment, EventId;
    int32_t CurrentIndex = 0, MaxIndex = 0;
    std::string CurrentIndexType, CurrentIndexSaleMark;
    double Progress = 0;
    std::optional<int32_t> SeasonsCompleted; // empty if unknown
    std::optional<bool> LastSeasonCompleted;
    bool PurchasedCurrentSeason = false;
};
void ReportRollingOfferItem(const MetaSimulation& sim, const RollingOfferItem& item);

} // namespace Brackwen::Sim::StoreTelemetry
