#include "game/segmentation/SegmentationWalk.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/config/Json.h"
#include "core/helpers/ValueConversion.h"
#include "core/logging/QzLogger.h"
#include "game/MetaSimulation.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"

#include <algorithm>
#include <utility>

namespace Brackwen::Sim::Meta {

using FieldType = SegmentationFieldType;
using TacticType = SegmentationTacticType;

static constexpr const char* cLogChannel = "SegmentationManager";

static std::string TextAt(const JsonValue& json, const char* key) { return Json::GetValue<std::string>(json, key); }
// Clamps times outside the range of DateTime, such as the end of a tactic that never expires. Otherwise, they would
// throw, and the player couldn't start the game.
static DateTime TimeAt(const JsonValue& json, const char* key) {
    const int64_t first = DateTime::MinValue.ToUnixMilliseconds(), last = DateTime::MaxValue.ToUnixMilliseconds();
    return DateTime::FromUnixMilliseconds(std::clamp(Json::GetValue<int64_t>(json, key), first, last));
}
static std::vector<JsonValue> Elements(const JsonValue& json) {
    const JsonArray* array = json.TryAs<JsonArray>();
    return array ? std::vector<JsonValue>(array->begin(), array->end()) : std::vector<JsonValue>();
}

template<class T> Ref<T> SegmentationWalk::Find(const char* kind, const std::string& name) const {
    Ref<T> proto = _sim.ProtoResolver()->GetOrDefaultByID<T>(
        Proto::ProtoIDGen::FromPath(Format("segmentation_{0}s.{1}", kind, name)));
    if (!proto) QzLogger::LogError(cLogChannel, "No segmentation {0} proto found with name {1}", kind, name);
    return proto;
}

SegmentationWalk::Offers SegmentationWalk::Evaluate(const JsonValue& trees) const {
    Offers offers;
    if (!trees.Is<JsonObject>()) return offers;
    for (const auto& [name, tree] : trees.As<JsonObject>()) {
        Tactics found, best;
        CollectTactics(tree, found);
        for (const JsonValue& tactic : found) {
            const std::string group = TextAt(tactic, "group");
            const auto bestOfGroup = std::ranges::find_if(
                best, [&](const JsonValue& other) { return !group.empty() && TextAt(other, "group") == group; });
            if (bestOfGroup == best.end())
                best.push_back(tactic);
            else if (Json::GetValue<int32_t>(tactic, "priority") > Json::GetValue<int32_t>(*bestOfGroup, "priority"))
                *bestOfGroup = tactic;
        }
        for (const JsonValue& tactic : best) AddOffers(tactic, offers);
    }
    return offers;
}

static std::optional<int64_t> IntegerIn(const Value& value) {
    if (!value.Is<int32_t>() && !value.Is<int64_t>()) return {};
    return ConvertTo<int64_t>(value);
}
// Clamps numbers outside the range of FixedPointNumber.
static FixedPointNumber ToFixedPoint(int64_t number) {
    return FixedPointNumber(std::clamp(number, FixedPointNumber::MinValueToLong, FixedPointNumber::MaxValueToLong));
}
static std::string_view TypeNameOf(const Value& value) { return value.IsEmpty() ? "null" : value.GetType().Name(); }

// Returns 0 if the field has no divisor. In this case, the player's number is used unchanged.
static int64_t DivisorOf(const JsonValue& field) {
    const JsonObject* fields = field["fields"].TryAs<JsonObject>();
    if (!fields)
        QzLogger::LogError(cLogChannel, "No fields child defined for segmentation_field {0}, which was a mod type",
                           TextAt(field, "id"));
    else if (!fields->Contains("mod"))
        QzLogger::LogError(cLogChannel, "No mod field defined for segmentation_field {0}, which was a mod type",
                           TextAt(field, "id"));
    return Json::GetValue<int64_t>(field, {"fields", "mod"});
}

Value SegmentationWalk::ValueOf(const JsonValue& field, const ProtoSegmentationField& proto) const {
    const Value value = proto.FieldPath->Evaluate(_context);
    const std::optional<int64_t> integer = IntegerIn(value);
    if (proto.Type == FieldType::Mod) {
        const int64_t divisor = DivisorOf(field), number = integer.value_or(0);
        if (!integer) QzLogger::LogError(cLogChannel, "Mod value had a type I can't handle: {0}", TypeNameOf(value));
        return ToFixedPoint(divisor ? number % divisor : number);
    }
    if (proto.Type != FieldType::Number) return value;
    if (integer) return ToFixedPoint(*integer);
    if (!value.Is<FixedPointNumber>())
        QzLogger::LogError(cLogChannel, "Couldn't evaluate SegmentationField of type Number with value type {0}",
                           TypeNameOf(value));
    return value;
}

static bool IsWithinLimit(const JsonValue& bucket, FixedPointNumber value) {
    const std::string text = TextAt(bucket, "lte");
    FixedPointNumber limit;
    if (text == "Infinity") return true;
    if (FixedPointNumber::TryParse(text, limit)) return value <= limit;
    QzLogger::LogError(cLogChannel, "'{0}' isn't a limit of a segment", text);
    return false;
}

static bool Fits(const JsonValue& bucket, const Value& value, FieldType type) {
    switch (type) {
    case FieldType::Number:
    case FieldType::Mod: return value.Is<FixedPointNumber>() && IsWithinLimit(bucket, value.As<FixedPointNumber>());
    case FieldType::Boolean: return value.As<bool>() == Json::GetValue<bool>(bucket, "equals");
    case FieldType::Set: return false; // not supported by the trees yet
    }
    return false;
}

void SegmentationWalk::CollectTactics(const JsonValue& node, Tactics& tactics) const {
    for (const JsonValue& tactic : Elements(node["tactics"])) tactics.push_back(tactic);
    const JsonValue& field = node["segmentation"];
    if (!field.Is<JsonObject>()) return;
    const auto proto = Find<ProtoSegmentationField>("field", TextAt(field, "type"));
    if (!proto) return;
    const Value value = ValueOf(field, *proto);
    for (const JsonValue& bucket : Elements(field["children"]))
        if (Fits(bucket["value"], value, proto->Type)) return CollectTactics(bucket, tactics);
}

bool SegmentationWalk::AppliesNow(const JsonValue& tactic, const ProtoSegmentationTactic& proto) const {
    const JsonValue& fields = tactic["fields"];
    const DateTime start = TimeAt(fields, "start_datetime"), end = TimeAt(fields, "end_datetime");
    const DateTime now = _sim.Now().ToDateTime(), installed = _sim.FirstInstallTime;
    if (!Json::GetValue<bool>(tactic, "enabled") || now < start || now >= end) return false;
    if (Json::GetValue<bool>(tactic, "timed") && (installed < start || installed > end)) return false;
    switch (proto.Type) {
    case TacticType::RotationSchedule:
    case TacticType::Contextual: return proto.Expression->Evaluate(_context);
    case TacticType::Configurable: {
        if (!proto.Threshold || proto.Threshold->Type != FieldType::Number) return false;
        const FixedPointNumber value = proto.Threshold->FieldPath->Evaluate(_context);
        return value > FixedPointNumber::Zero && value < FixedPointNumber(proto.Threshold->ThresholdValue);
    }
    case TacticType::RotationPurchase: return false;
    }
    return false;
}

// Adds all offers of the tactic. If the tactic is a rotation with offers in its interval, only adds the current offer.
void SegmentationWalk::AddOffers(const JsonValue& tactic, Offers& offers) const {
    const std::string name = TextAt(tactic, "type");
    const JsonValue& fields = tactic["fields"];
    if (!fields.Is<JsonObject>()) return QzLogger::LogError(cLogChannel, "No fields defined for tactic {0}", name);
    const auto proto = Find<ProtoSegmentationTactic>("tactic", name);
    if (!proto || !AppliesNow(tactic, *proto)) return;
    const auto add = [this](const std::string& offer, Offers& found) {
        if (auto offerProto = Find<ProtoSegmentationOffer>("offer", offer)) found.push_back(std::move(offerProto));
    };
    const JsonValue& interval = fields["interval"];
    Offers rotation;
    for (int32_t i = 0; i < 6 && proto->Type == TacticType::RotationSchedule; ++i)
        if (const std::string offer = TextAt(interval, Format("offer{0}", i).c_str()); !offer.empty())
            add(offer, rotation);
    if (rotation.empty()) {
        for (const JsonValue& offer : Elements(fields["offers"]))
            add(offer.Is<std::string>() ? offer.As<std::string>() : offer.ToJson(), offers);
        if (const std::string* singleOffer = fields["offers"].TryAs<std::string>()) add(*singleOffer, offers);
        return;
    }
    const TimeSpan turnLength = ParseTimeSpan(TextAt(interval, "interval_value"));
    if (turnLength < TimeSpan::FromMinutes(1)) return;
    auto turn =
        static_cast<size_t>((_sim.Now().ToDateTime() - TimeAt(fields, "start_datetime")).ticks / turnLength.ticks);
    if (proto->Loop) turn %= rotation.size();
    if (turn < rotation.size()) offers.push_back(rotation[turn]);
}

TimeSpan SegmentationWalk::ParseTimeSpan(std::string_view text) {
    std::pair<char, double> units[] = {{'m', 1}, {'h', 60}, {'d', 1440}, {'w', 10080}};
    TimeSpan sum;
    for (const std::string_view part : Split(text, ','))
        for (auto& [unit, minutes] : units)
            if (part.ends_with(unit))
                if (const auto count = TryParse<int32_t>(part.substr(0, part.size() - 1)))
                    sum = sum + TimeSpan::FromMinutes(std::exchange(minutes, 0) * *count);
    return sum;
}

} // namespace Brackwen::Sim::Meta
