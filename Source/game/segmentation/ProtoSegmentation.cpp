#include "game/segmentation/ProtoSegmentation.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(SegmentationFieldType, Number, Mod, Boolean, Set)
QZ_ENUMERATION(SegmentationTacticType, RotationSchedule, RotationPurchase, Contextual, Configurable)
QZ_ENUMERATION(SegmentationOfferType, TacticalOffer, ScriptValueInt, ScriptValueFixed, ScriptValueBoolean,
               ScriptValueString)

QZ_CONTENT(ProtoSegmentationField, Category("segmentation_fields"), QZ_KEY(FriendlyName, "friendly_name"),
           QZ_KEY(Type, "type"), QZ_KEY(FieldPath, "field_path").Required("field_path is required to be set"))

void ProtoSegmentationTactic::ThresholdRule::Describe(DescriptionOf<ThresholdRule>& type) {
    type.Inside<ProtoSegmentationTactic>();
    ProtoDescription b(type);
    QZ_KEY(FriendlyName, "friendly_name");
    QZ_KEY(Type, "type");
    QZ_KEY(FieldPath, "field_path").Required();
    QZ_KEY(ThresholdValue, "threshold_value");
}

void ProtoSegmentationTactic::RotationRule::Describe(DescriptionOf<RotationRule>& type) {
    type.Inside<ProtoSegmentationTactic>();
    ProtoDescription b(type);
    QZ_KEY(IntervalTime, "interval_value");
}

QZ_CONTENT(ProtoSegmentationTactic, Category("segmentation_tactics"), QZ_KEY(FriendlyName, "friendly_name"),
           QZ_KEY(Type, "type"), QZ_KEY(Expression, "expression").Required("expression is required to be set"),
           QZ_KEY(Threshold, "threshold").Validated(), QZ_KEY(Interval, "interval"), QZ_KEY(Loop, "loop"),
           QZ_KEY(RotationTimeInterval, "rotation_time_interval"), QZ_KEY(PurchaseLimit, "purchase_limit"),
           QZ_KEY(Timed, "timed"))

QZ_CONTENT(ProtoSegmentationOffer, Category("segmentation_offers"), QZ_KEY(Type, "type"),
           QZ_KEY(TacticalOffer, "tactical_offer").Resolved(), QZ_KEY(ScriptValueName, "script_value_name"),
           QZ_KEY(IntValue, "int_value"), QZ_KEY(FixedValue, "fixed_value"), QZ_KEY(BooleanValue, "bool_value"),
           QZ_KEY(StringValue, "string_value"))

void ProtoSegmentationOffer::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (ScriptValueName.empty()) services.RecordError("script_value_name is required to be set");
    if (Type == SegmentationOfferType::TacticalOffer && !TacticalOffer.HasValue())
        services.RecordError("Must have a tactical_offer defined if type is TacticalOffer");
}

QZ_CONTENT(ProtoSegmentAttribute, Instance("segment_attributes"), QZ_KEY(attributes, "attributes"))

} // namespace Brackwen::Sim::Proto
