#include "content/JsonReaders.h"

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

} // namespace
} // namespace Qz::DeferredSim
