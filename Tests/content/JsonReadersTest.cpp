#include "content/JsonReaders.h"

#include "content/JsonReading.h"
#include "core/utilities/QzColor.h"
#include "core/vectors/Vector3.h"

#include <gtest/gtest.h>

namespace Qz::DeferredSim {
namespace {

using Core::QzColor;
using Core::Math::FixedPointNumber;
using Core::Math::Vector3;

template<class T> bool Read(std::string_view json, T& result) {
    const JsonValue value = JsonValue::Parse(json);
    return JsonNode(value, "path").GetValue(result);
}

TEST(JsonReaders, ReadColorsInAllTheirForms) {
    const QzColor half(1, 0.5, 0, 1), sheer(1, 0.5, 0, 0.25);
    const std::pair<const char*, std::optional<QzColor>> cases[] = {
        {R"("red")", QzColor::red},
        {R"x("RGBA(1, 0.5, 0)")x", half},
        {R"x(" RGBA ( 1,0.5,0 , 0.25 ) ")x", sheer},
        {R"({"R": 1, "G": 0.5, "B": 0})", half},
        {R"({"R": 1, "G": 0.5, "B": 0, "A": "0.25"})", sheer},
        {R"({"R": 1, "G": 0.5, "B": 0, "X": 1})", {}},
        {R"x("RGBA(1, 2)")x", {}},
        {"3", {}},
    };
    for (const auto& [json, expected] : cases) {
        QzColor color = QzColor::cyan;
        EXPECT_EQ(Read(json, color), expected.has_value()) << json;
        EXPECT_EQ(color, expected.value_or(QzColor::cyan)) << json;
    }
}

TEST(JsonReaders, ReadVectorsOrLeaveThemUnchanged) {
    using Vector = Vector3<FixedPointNumber>;
    const Vector expected(FixedPointNumber(1), FixedPointNumber(-2), FixedPointNumber::OneHalf);
    for (const char* json : {R"x("(1, -2, 0.5)")x", "[1, \"-2\", 0.5]", R"({"X": 1, "Y": -2, "Z": 0.5, "W": 0})"}) {
        Vector vector;
        EXPECT_TRUE(Read(json, vector)) << json;
        EXPECT_EQ(vector, expected) << json;
    }
    for (const char* json : {R"x("(1, 2)")x", "[1, 2, 3, 4]", "[1, 2, {}]", R"({"X": 1, "Y": 2})", "null"}) {
        Vector vector = expected;
        EXPECT_FALSE(Read(json, vector)) << json;
        EXPECT_EQ(vector, expected) << json;
    }
}

// An empty list or object has no unused children, so it must be reported itself.
TEST(JsonReaders, ReportEmptyListsAndObjectsInPlaceOfPlainValues) {
    const JsonValue json =
        JsonValue::Parse(R"({"level": [], "color": {}, "levels": [], "prices": [1, {}], "shares": {"gold": []}})");
    JsonReading reading;
    const JsonNode root(json, "room", &reading);
    int32_t level = 0;
    QzColor color;
    std::vector<int32_t> levels, prices;
    Dictionary<std::string, int32_t> shares;
    EXPECT_FALSE(root.GetValue("level", level) || root.GetValue("color", color) || root.GetValue("prices", prices));
    EXPECT_TRUE(root.GetValue("levels", levels) && root.GetValue("shares", shares));
    try {
        reading.RequireAllUsed(root);
        FAIL() << "Nothing was reported.";
    } catch (const InvalidOperationException& failure) {
        EXPECT_EQ(failure.Message(), "Some JSON data was not used:\nroom.level: it isn't a whole number\n"
                                     "room.color: it isn't a color such as red or #ff8000\n"
                                     "room.prices[1]: it isn't a whole number\n"
                                     "room.shares.gold: it isn't a whole number\n");
    }
    // Another form of the same value is accepted.
    EXPECT_TRUE(root.GetValue("level", levels) && root.GetChild("color").IsEmpty());
    root.GetChild("prices").GetChild(1);
    root.GetChild("shares").GetChild("gold");
    EXPECT_NO_THROW(reading.RequireAllUsed(root));
}

} // namespace
} // namespace Qz::DeferredSim
