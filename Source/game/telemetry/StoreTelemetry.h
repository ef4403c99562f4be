#pragma once
// Records of what the client shows for sale: shop items, offers, and the season pass.
//
//     StoreTelemetry::ReportStoreItem(*sim, {.Item = item, .PanelId = "chips", .ViewTime = shown, .Source = "hud"});
//     StoreTelemetry::ReportOfferItem(*sim, {…}, *offer, {PopupEntryType::AutoPopup, EnumTriggerType::PostLogin});
//     StoreTelemetry::ReportPass(*sim, TelemetryType::ImpressionPassPopup, {{"source", "lobby"}, {"screen", "pass"}});
//     StoreTelemetry::ReportRollingOfferItem(*sim, {.EventId = …, .CurrentIndex = 2, .MaxIndex = 9});
//
// The items of a panel are reported when it closes, each by itself.
#include "game/offers/OfferTrigger.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/TimeSpan.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Sim::Store {
class ShopItem;
}

namespace Brackwen::Sim::StoreTelemetry {

// How an offer came to be on the screen.
enum class PopupEntryType : int32_t { AutoPopup, PlayerInitiated, Banner, HUDIcon, Other };
void Describe(DescriptionOf<PopupEntryType>& type);

struct Impression {
    Ref<Store::ShopItem> Item; // may be null
    std::string PanelId;
    TimeSpan ViewTime;
    int32_t PurchasedQty = 0; // during that time
    std::string Source, MonetizationSegment;
    std::string PopupEvent; // the event that brought up an offer of the season pass
};
struct Entry {
    PopupEntryType Type = PopupEntryType::Other;
    std::optional<EnumTriggerType> Trigger;
};

void ReportStoreItem(MetaSimulation& sim, const Impression& impression);
void ReportOfferItem(MetaSimulation& sim, const Impression& impression, const TacticalOffer& offer, const Entry& entry);

// Between the seasons, this only writes a line to the log. `fields` come before those of the pass. If an event's name
// is given, its season is reported instead of the current one.
void ReportPass(const MetaSimulation& sim, TelemetryType type, JsonObject fields = {}, const std::string& eventID = "");

struct RollingOfferItem {
    std::string Segment, EventId;
    int32_t CurrentIndex = 0, MaxIndex = 0;
    std::string CurrentIndexType, CurrentIndexSaleMark;
    double Progress = 0;
    std::optional<int32_t> SeasonsCompleted; // empty: unknown
    std::optional<bool> LastSeasonCompleted;
    bool PurchasedCurrentSeason = false;
};
void ReportRollingOfferItem(const MetaSimulation& sim, const RollingOfferItem& item);

} // namespace Brackwen::Sim::StoreTelemetry
