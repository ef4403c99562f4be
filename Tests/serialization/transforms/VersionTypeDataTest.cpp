#include "serialization/transforms/VersionTypeData.h"

#include "RecordedVersion.h"
#include "Shop.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/time/DateTime.h"
#include "serialization/SerializationException.h"
#include "serialization/transforms/BuiltinData.h"

using namespace Qz;
using namespace Qz::Serialization;
using Core::Math::FixedPointNumber;
using Core::Math::Vector2;
using Core::Math::Vector3;

TEST(BuiltinData, ReadsBackExactly) {
    const std::pair<Value, const char*> cases[] = {
        {true, "true"},
        {uint64_t{UINT64_MAX}, "18446744073709551615"},
        {u'A', "65"},
        {0.1f, nullptr},
        {std::numeric_limits<double>::infinity(), nullptr},
        {Decimal::Parse("1.50"), "\"1.50\""},
        {FixedPointNumber::CreateRaw(1), "\"0.000000000931322574615478515625\""},
        {"text", "\"text\""},
        {TimeSpan::FromMinutes(-90), "\"-01:30:00\""},
        {TimeSpan{937845000000 + 5}, "\"1.02:03:04.5000005\""},
        {DateTime(637504311671234567, DateTimeKind::Utc), "\"2021-03-04 05:06:07.1234567Z\""},
        {Vector2<int32_t>{3, 4}, "[3,4]"},
        {Vector3<FixedPointNumber>{FixedPointNumber::OneHalf, FixedPointNumber(1), FixedPointNumber(-2)},
         "[\"0.5\",\"1\",\"-2\"]"},
    };
    for (const auto& [value, text] : cases) {
        const std::string written = BuiltinData::Write(value).ToJson();
        if (text) EXPECT_EQ(written, text);
        EXPECT_EQ(BuiltinData::Read(value.GetType(), JsonValue::Parse(written)), value) << written;
    }
    EXPECT_THROW(BuiltinData::Read(TypeOf<FixedPointNumber>(), "abc"), FormatException);
    EXPECT_THROW(BuiltinData::Read(TypeOf<Vector2<int32_t>>(), JsonArray{1}), IndexOutOfRangeException);
    EXPECT_THROW(BuiltinData::Read(TypeOf<int32_t>(), "5"), InvalidCastException);
}

namespace Shop {

struct Keeper : Object {
    static void Describe(DescriptionOf<Keeper>& type);
    Ref<Keeper> Self() { return RefTo(this); } // omitted from `cKeeper`, because it refers to the object itself
    void SetSelf(const Ref<Keeper>&) {}

    std::vector<Coin> coins{{}, {2.5, Metal::Gold, true}};
    std::optional<int32_t> limit = 0;
    Value anything = 0;
    Metal metal = Metal::Tin;
    std::string name;
    Ref<Object> nobody;
    int32_t number = 0;
    Ref<Bag> bag = New<Bag>();
};
void Keeper::Describe(DescriptionOf<Keeper>& type) {
    using Self = Keeper;
    DescribeShop(type);
    type.Property("Self", &Keeper::Self, &Keeper::SetSelf).Mark(SerializedProperty());
    QZ_EACH(QZ_SERIALIZED_FIELD, coins, limit, anything, metal, name, nobody, number, bag)
}

} // namespace Shop

static JsonValue WriteType(const TypeVersionInfo& version) { return version.VersionName(); }
static const TypeVersionInfo& ReadType(const JsonValue& type, const std::string&) {
    for (const TypeRecord* record : TypeRegistry::All())
        if (record->current && record->current->VersionName() == type.As<std::string>()) return *record->current;
    throw KeyNotFoundException(type.As<std::string>());
}

// The content of a new Keeper. Members with the default value of their type are omitted, and so are references to the
// object itself.
constexpr const char* cKeeper = R"({
    "type": "Shop.Keeper",
    "members": {
        "0": {"type": "Shop.Metal", "value": 2},
        "2": {"type": "System.Int32", "value": 0},
        "3": {
            "type": "Shop.Bag",
            "members": {"0": {"type": "System.Int32", "value": 5}, "1": {"type": "System.String", "value": ""}}
        },
        "4": {
            "type": "System.Collections.Generic.List`1<Shop.Coin>",
            "elements": [null, {
                "type": "Shop.Coin",
                "members": {
                    "0": {"type": "System.Boolean", "value": true},
                    "1": {"type": "Shop.Metal", "value": 1},
                    "2": {"type": "System.Double", "value": 2.5}
                }
            }]
        },
        "5": {"type": "System.Int32", "value": 0},
        "6": {"type": "System.String", "value": ""}
    }
})";

TEST(VersionTypeData, DescribesTheContentOfANewObject) {
    const TypeVersionInfo& version = VersionOf<Shop::Keeper>();
    const JsonValue data = JsonValue::Parse(cKeeper);
    EXPECT_EQ(VersionTypeData::Of(version)->ToJson(WriteType), data);

    SerializationContext context;
    auto tree = std::make_shared<ValueTree>(context);
    auto read = VersionTypeData::FromJson(data, version, "data", ReadType);
    auto keeper = read->Restore(*tree, version).GetValue().As<Ref<Shop::Keeper>>();
    EXPECT_EQ(VersionTypeData::Capture(version, keeper)->ToJson(WriteType), data);
    EXPECT_EQ(VersionTypeData::Capture(version, {}), nullptr);
}

TEST(VersionTypeData, RejectsDataThatDoesNotFitTheVersion) {
    const TypeVersionInfo& version = VersionOf<Shop::Bag>();
    const std::pair<const char*, const char*> cases[] = {
        {R"(null)", "data bad data"},
        {R"({"type": "Shop.Bag", "members": {}})", "data.members cannot be null or empty"},
        {R"({"type": "Shop.Bag", "members": {"3": null}})", "data.members.3 isn't a member of Shop.Bag"},
        {R"({"type": "Shop.Bag", "members": {"1": null}})", "data.members.1 bad data"},
        {R"({"type": "Shop.Bag", "elements": [null]})", "data.elements Shop.Bag is not a collection type"},
        {R"({"type": "Shop.Bag", "value": 5})", "data a value of a type that isn't builtin"},
    };
    for (const auto& [data, message] : cases) {
        try {
            VersionTypeData::FromJson(JsonValue::Parse(data), version, "data", ReadType);
            ADD_FAILURE() << message;
        } catch (const SerializationDataException& failure) {
            EXPECT_EQ(failure.Message(), version.FormatError(message));
        }
    }
}

TEST(VersionTypeData, ChangeTypesChangesAllNamesOfTypes) {
    const JsonValue data = JsonValue::Parse(cKeeper);
    std::vector<std::string> paths;
    auto change = [&](std::string_view from, std::string_view to) {
        return [&paths, from, to](const JsonValue& type, const std::string& path) -> JsonValue {
            paths.push_back(path);
            std::string text = type.As<std::string>();
            text.replace(text.find(from), from.size(), to);
            return text;
        };
    };
    const JsonValue changed = VersionTypeData::ChangeTypes(data, "data", change("S", "s"));
    EXPECT_EQ(changed["members"]["4"]["elements"].As<JsonArray>()[1]["type"], JsonValue("shop.Coin"));
    EXPECT_EQ(paths.size(), 13);
    EXPECT_THAT(paths, testing::Contains("data.members.4.elements[1].members.0.type"));
    EXPECT_EQ(VersionTypeData::ChangeTypes(changed, "data", change("s", "S")), data);
}
