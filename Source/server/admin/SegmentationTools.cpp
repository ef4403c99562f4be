#include "server/admin/SegmentationTools.h"

#include "game/HardCodedProtoIDs.h"
#include "game/segmentation/ProtoSegmentation.h"
#include "server/admin/AdminForm.h"

namespace Brackwen::Server {

namespace IDs = HardCodedProtoIDs;

static constexpr int32_t cOffersOfRotation = 6;

static std::string_view ConvertSegmentationFieldType(SegmentationFieldType type) {
    switch (type) {
    case SegmentationFieldType::Number: return "number";
    case SegmentationFieldType::Mod: return "mod";
    case SegmentationFieldType::Boolean: return "boolean";
    case SegmentationFieldType::Set: return "set-any";
    }
    return "null";
}

// Returns a text such as "30m,2h,1d", the format of intervals in segmentation trees.
static std::string TextOfInterval(TimeSpan interval) {
    return Format("{0}m,{1}h,{2}d", interval.Minutes(), interval.Hours(), interval.Days());
}

static JsonObject FieldsOf(const ProtoSegmentationTactic& tactic, const JsonObject& anyOffer) {
    JsonObject fields{
        {"timed", JsonObject{{"type", "boolean"}, {"name", "timed"}, {"default_value", false}}},
        {"start_datetime", JsonObject{{"type", "datetime"}, {"name", "Start Time"}, {"is_start", true}}},
        {"end_datetime", JsonObject{{"type", "datetime"}, {"name", "End Time"}, {"is_end", true}}},
        {"purchase_limit",
         JsonObject{{"name", "Purchase Limit"}, {"type", "number"}, {"purchase_limit_value", tactic.PurchaseLimit}}},
    };
    if (tactic.Type == SegmentationTacticType::Configurable && tactic.Threshold)
        fields.Set("threshold", JsonObject{{"name", tactic.Threshold->FriendlyName},
                                           {"type", ConvertSegmentationFieldType(tactic.Threshold->Type)},
                                           {"threshold_value", tactic.Threshold->ThresholdValue}});
    if (tactic.Type != SegmentationTacticType::RotationSchedule) {
        fields.Set("offers", anyOffer);
        return fields;
    }
    const TimeSpan interval = tactic.Interval ? tactic.Interval->IntervalTime : TimeSpan();
    fields.Set("interval",
               JsonObject{{"name", "Interval"}, {"type", "timespan"}, {"interval_value", TextOfInterval(interval)}});
    for (int32_t i = 0; i < cOffersOfRotation; ++i) fields.Set(Format("offer{0}", i), anyOffer);
    return fields;
}

JsonObject DescribeSegmentation(IProtoResolver& content) {
    using namespace Proto;
    std::vector<AdminForm::Option> offers;
    for (const auto& offer : *content.GetByID<ProtoCollection<ProtoSegmentationOffer>>(IDs::SegmentationOffers))
        offers.push_back({std::string(offer->ProtoName()), std::string(offer->ProtoName())});
    const JsonObject anyOffer{{"type", "select"}, {"options", AdminForm::OptionsOf(offers)}};

    JsonObject fields, tactics;
    for (const auto& field : *content.GetByID<ProtoCollection<ProtoSegmentationField>>(IDs::SegmentationFields))
        fields.Set(field->ProtoName(), JsonObject{{"id", field->ProtoName()},
                                                  {"name", field->FriendlyName},
                                                  {"type", ConvertSegmentationFieldType(field->Type)}});
    for (const auto& tactic : *content.GetByID<ProtoCollection<ProtoSegmentationTactic>>(IDs::SegmentationTactics))
        if (tactic)
            tactics.Set(tactic->ProtoName(), JsonObject{{"id", tactic->ProtoName()},
                                                        {"name", tactic->FriendlyName},
                                                        {"fields", FieldsOf(*tactic, anyOffer)}});
    return {{"tactics", tactics}, {"fields", fields}};
}

} // namespace Brackwen::Server
