#include "game/segmentation/ProtoSegmentation.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Proto {

QZ_ENUMERATION(SegmentationFieldType, Number, Mod, Boolean, Set)
QZ_ENUMERATION(SegmentationTacticType, RotationSchedule, RotationPurchase, Contextual, Configurable)
QZ_ENUMERATION(SegmentationOfferType, TacticalOffer, ScriptValueInt, ScriptValueFixed, ScriptValueBoolean,
               ScriptValueString)

CONTENT(ProtoSegmentationField, Category("segmentation_fields"), KEY(FriendlyName, "friendly_name"), KEY(Type, "type"),
        KEY(FieldPath, "field_path").Required("field_path is required to be set"))

void ProtoSegmentationTactic::ThresholdRule::Describe(DescriptionOf<ThresholdRule>& type) {
    type.Inside<ProtoSegmentationTactic>();
    ProtoDescription b(type);
    KEY(FriendlyName, "friendly_name");
    KEY(Type, "type");
    KEY(FieldPath, "field_path").Required();
    KEY(ThresholdValue, "threshold_value");
}

void ProtoSegmentationTactic::RotationRule::Describe(DescriptionOf<RotationRule>& type) {
    type.Inside<ProtoSegmentationTactic>();
    ProtoDescription b(type);
    KEY(IntervalTime, "interval_value");
}

CONTENT(ProtoSegmentationTactic, Category("segmentation_tactics"), KEY(FriendlyName, "friendly_name"),
        KEY(Type, "type"), KEY(Expression, "expression").Required("expression is required to be set"),
        KEY(Threshold, "threshold").Validated(), KEY(Interval, "interval"), KEY(Loop, "loop"),
        KEY(RotationTimeInterval, "rotation_time_interval"), KEY(PurchaseLimit, "purchase_limit"), KEY(Timed, "timed"))

CONTENT(ProtoSegmentationOffer, Category("segmentation_offers"), KEY(Type, "type"),
        KEY(TacticalOffer, "tactical_offer").Resolved(), KEY(ScriptValueName, "script_value_name"),
        KEY(IntValue, "int_value"), KEY(FixedValue, "fixed_value"), KEY(BooleanValue, "bool_value"),
        KEY(StringValue, "string_value"))

void ProtoSegmentationOffer::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (ScriptValueName.empty()) services.RecordError("script_value_name is required to be set");
    if (Type == SegmentationOfferType::TacticalOffer && !TacticalOffer.HasValue())
        services.RecordError("Must have a tactical_offer defined if type is TacticalOffer");
}

CONTENT(ProtoSegmentAttribute, Instance("segment_attributes"), KEY(attributes, "attributes"))

} // namespace Brackwen::Sim::Proto
