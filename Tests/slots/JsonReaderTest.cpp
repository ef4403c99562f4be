#include "slots/config/JsonReader.h"

#include "runtime/types/Describe.h"
#include "slots/FaultLog.h"
#include "slots/strategies/Words.h"

#include <gtest/gtest.h>

namespace ZodaDerira2::Testing {
namespace {

struct Lamp {
    static void Describe(DescriptionOf<Lamp>& type);
    Vec3 Place{7, 7, 7}, Corner;
    std::string Mood;
    Dictionary<std::string, float> Speeds;
    Dictionary<std::string, Words> Sounds;
};
QZ_RECORD(Lamp, Place, Corner, Mood, Speeds, Sounds)

TEST(JsonReaderTest, ReadsSingleValuesFromLists) {
    const FaultLog faults;
    Lamp lamp;
    JsonReader().Read(Place::Of(lamp), JsonValue::Parse(R"({
        "Place": "0,-20", "Corner": ["1.5,-2,3", "4,4,4"], "Mood": ["calm"],
        "Speeds": {"slow": [0.5], "two": [1, 2], "fast": 3}, "Sounds": {"on": ["click", "hum"]}})")
                                           .As<JsonObject>());
    EXPECT_TRUE((lamp.Place == Vec3{0, -20, 0}));
    EXPECT_TRUE((lamp.Corner == Vec3{1.5f, -2, 3}));
    EXPECT_EQ(lamp.Mood, "calm");
    EXPECT_EQ(lamp.Speeds, (Dictionary<std::string, float>{{"slow", 0.5f}, {"fast", 3.0f}}));
    EXPECT_EQ(lamp.Sounds.At("on"), (Words{"click", "hum"}));
    constexpr const char* cRest =
        "] -- Getting dictionary of [System.Single] -- [System.Collections.Generic.List`1<System.Single>]\n";
    EXPECT_EQ(faults.All(), std::string("[1") + cRest + "[2" + cRest);
}

} // namespace
} // namespace ZodaDerira2::Testing
