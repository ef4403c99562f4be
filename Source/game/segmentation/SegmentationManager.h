#pragma once
// Determines a player's offers and configuration values. The rules are trees that the server provides for new players.
//
//     {"new_players": {"id": "new", "version": 3, "tactics": [ … ], "segmentation": {
//         "type": "level", "children": [{"value": {"lte": "10"}, "tactics": [
//             {"type": "always", "enabled": true, "group": "points", "priority": 1,
//              "fields": {"start_datetime": 1614556800000, "end_datetime": 1617235200000, "offers": ["double_points"]}}]},
//                                       {"value": {"lte": "Infinity"}, "segmentation": { … }}]}}}
//
//     sim->SegmentationManager()->EvaluateSegmentationTrees();
//     sim->SegmentationManager()->GetIntValue("points", 1);
//
// The evaluation starts at the root of each tree. At each field, it continues in the first bucket that matches the
// player's value. Of all tactics on this path, only the one with the highest priority in each group applies. The names
// refer to the content in ProtoSegmentation.h.
#include "game/MetaSimObject.h"
#include "game/commands/SimCommand.h"
#include "game/segmentation/ProtoSegmentation.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Sim::Meta {

struct SegmentationTreeEvaluatedEvent {};

class SegmentationManager final : public MetaSimObject {
public:
    static void Describe(DescriptionOf<SegmentationManager>& type);

    void BuildSegmentationTrees(const JsonObject& trees);
    void EvaluateSegmentationTrees();
    void Reset(); // removes the trees and all values

    // These getters return `defaultValue` if no offer sets the value, or if the value has a different type.
    int32_t GetIntValue(const std::string& name, int32_t defaultValue) const;
    FixedPointNumber GetFixedValue(const std::string& name, FixedPointNumber defaultValue) const;
    bool GetBoolValue(const std::string& name, bool defaultValue) const;
    std::string GetStringValue(const std::string& name, const std::string& defaultValue) const;

private:
    Ref<SegmentationManager> Values() { return RefTo(this); } // for content: "Values.GetIntValue('bonus', 3)"
    Ref<ProtoSegmentationOffer> FindValue(const std::string& name, SegmentationOfferType type) const;

    std::string _segmentationTrees; // JSON from the server
    Dictionary<std::string, ProtoRef<ProtoSegmentationOffer>> _values;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class EvaluateSegmentationTreesCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<EvaluateSegmentationTreesCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

enum class UserAttributeType : int32_t { ChipSpend, DailyCards, DailyDaubs, RollingOffers, IapPurchase, PlayerLevel };
void Describe(DescriptionOf<UserAttributeType>& type);

struct UpdateUserAttributeEvent { // forwarded to the backend by the server
    UserAttributeType Type = UserAttributeType::ChipSpend;
    Qz::Value Value;
};

class SendUserAttributeCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<SendUserAttributeCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    UserAttributeType Type = UserAttributeType::ChipSpend;
    Qz::Value Value; // a number, or a Dictionary<std::string, Value> with several fields
};

} // namespace Brackwen::Sim::Meta::Commands
