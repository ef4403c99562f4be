#pragma once
// The fields, tactics and offers that segmentation trees (SegmentationManager.h) refer to by name.
//
//     "segmentation_fields": {"level": {"type": "Number", "field_path": "Sim.Player.Level"}},
//     "segmentation_tactics": {"always": {"type": "Contextual", "expression": true}},
//     "segmentation_offers": {"double_points": {"type": "ScriptValueInt", "script_value_name": "points", "int_value": 2}}
#include "game/MetaSimContext.h"
#include "game/offers/ProtoTacticalOffer.h"

namespace Brackwen::Sim::Proto {

// Determines how a value is assigned to a bucket. Number: by upper limit. Mod: by upper limit of the remainder after
// division. Boolean: by equality. Set: not supported yet.
enum class SegmentationFieldType : int32_t { Number, Mod, Boolean, Set };
void Describe(DescriptionOf<SegmentationFieldType>& type);

class ProtoSegmentationField final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSegmentationField>& type);

    std::string FriendlyName;
    SegmentationFieldType Type = SegmentationFieldType::Number;
    Ref<Express::CompiledExpression<MetaSimContext, Value>> FieldPath;
};

enum class SegmentationTacticType : int32_t { RotationSchedule, RotationPurchase, Contextual, Configurable };
void Describe(DescriptionOf<SegmentationTacticType>& type);

class ProtoSegmentationTactic final : public ProtoObject {
public:
    class ThresholdRule final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<ThresholdRule>& type);

        std::string FriendlyName;
        SegmentationFieldType Type = SegmentationFieldType::Number;
        Ref<Express::CompiledExpression<MetaSimContext, FixedPointNumber>> FieldPath;
        int32_t ThresholdValue = 0;
    };

    class RotationRule final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<RotationRule>& type);

        TimeSpan IntervalTime;
    };

    static void Describe(DescriptionOf<ProtoSegmentationTactic>& type);

    std::string FriendlyName;
    SegmentationTacticType Type = SegmentationTacticType::RotationSchedule;
    Ref<Express::CompiledExpression<MetaSimContext, bool>> Expression;
    Ref<ThresholdRule> Threshold; // for Configurable: requires a FieldPath above 0 and below ThresholdValue
    bool Loop = false;            // whether a rotation restarts after its last offer
    // Only used by the server's tools.
    Ref<RotationRule> Interval; // for rotations
    int32_t RotationTimeInterval = 0, PurchaseLimit = 0;
    bool Timed = false;
};

enum class SegmentationOfferType : int32_t {
    TacticalOffer,
    ScriptValueInt,
    ScriptValueFixed,
    ScriptValueBoolean,
    ScriptValueString,
};
void Describe(DescriptionOf<SegmentationOfferType>& type);

// An offer, or a named value that configures other features.
class ProtoSegmentationOffer final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSegmentationOffer>& type);
    void Validate(IValidationServices& services) override;

    SegmentationOfferType Type = SegmentationOfferType::TacticalOffer;
    ProtoRef<ProtoTacticalOffer> TacticalOffer;
    std::string ScriptValueName;
    int32_t IntValue = 0;
    FixedPointNumber FixedValue;
    bool BooleanValue = false;
    std::string StringValue;
};

// The player attributes that the client reports to the server. They determine the player's segment.
class ProtoSegmentAttribute final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSegmentAttribute>& type);

    Array<std::string> attributes;
};

} // namespace Brackwen::Sim::Proto
