// Texts and what they give. Everything here is also stored, and evaluated again by another process that has compiled
// nothing.
#include "core/localization/LocalizedString.h"
#include "expressions/Shop.h"
#include "runtime/io/Files.h"
#include "runtime/types/Types.h"
#include "serialization/SerializationUtil.h"

#include <cstdlib>
#include <fstream>
#include <unistd.h>

using namespace Game;
using namespace Qz::Express;
using namespace Qz::Serialization;

namespace {

struct Case {
    const char* text;
    const char* result; // its type and text
};

constexpr Case cCases[] = {
    {"coins + hp * 3 > 100", "Boolean True"},
    {"-coins + 1", "Int32 -89"},
    {"Sum(coins, level)", "Int32 290"},
    {"level + level", "Int32 400"},
    {"Rate * coins", "FixedPointNumber 45"},
    {"5 / 0 + 7 % 0", "Int32 7"},
    {"Rate / 0", "FixedPointNumber 0"},
    {"50% + 2.5", "FixedPointNumber 3"},
    {"Mana - 15 > 20 && Mana != 41", "Boolean True"},
    {"Temper == @e{Mood.Angry}", "Boolean True"},
    {"Temper == @e{Mood.Calm}", "Boolean False"},
    {"hp > 3 || Fail() > 0", "Boolean True"},
    {"hp < 3 && Fail() > 0", "Boolean False"},
    {"hp > 3 ? 1 : 2l", "Int64 1"},
    {"(hp > 3 ? 1 : 2l) + 1l", "Int64 2"},
    {"Best.Name + ': ' + Best.Price", "String beret: 20"},
    {"Best.Place.y * 2 + Best.Place.z", "FixedPointNumber 7"},
    {"Best.Place.Normal().x", "FixedPointNumber 0.267261241562665"},
    {"Missing?.Price", "Int32 0"},
    {"Missing?.Name", "String "},
    {"Missing == null && Best != null", "Boolean True"},
    {"(Missing ?? Best).Name", "String beret"},
    {"Limit == null", "Boolean True"},
    {"Name", "String Top Hats"},
    {"Name.Length + Hats.Count", "Int32 10"},
    {"Hats[hp - 4].Name", "String beret"},
    {"Stock['bowler'] + 1", "Int32 4"},
    {"Names[hp + 2]", "String seven"},
    {"Names[8]", ""},
    {"Ratings[Best]", "Int32 9"},
    {"Data['count']", "Int64 3"},
    {"Pick(5)", "String long 5"},
    {"Pick(5f)", "String double 5"},
    {"Pick(Best)", "String object"},
    {"Twice(21)", "Int32 42"},
    {"Tax(coins)", "Int32 9"},
    {"Math.Max(coins, hp) + Math.Clamp(7l, 1f, 5)", "Single 95"},
    {"Qz.Express.GlobalContext.Math.Round(2.5)", "FixedPointNumber 3"},
    {"Math.Round(2.5ff)", "Double 2"},
    {"Json.AsLong(Data, 'count')", "Int64 3"},
    {"Json.AsLong(Data, 'none') == null", "Boolean True"},
    {"Json.AsNumber(Data, 'rate')", "FixedPointNumber 0.25"},
    {"Json.AsArrayOfLongs(Data, ['inner', 'list'])[1]", "Int64 7"},
    {"Json.Stringify([1, 2l, 3])", "String [1,2,3]"},
    {"'{hp} of {{coins}} {Best.Name}'", "String 5 of {coins} beret"},
    {"^{hp} left^", "LocalizedString 5 left"},
    {"90s + :30", "TimeSpan 00:02:00"},
    {"(12/24/2021 08:00 pm - 12/24/2021).TotalHours", "Double 20"},
    {"'a' + null + true", "String aTrue"},
    {"(hp > 3 ? [1, 2] : [3])[1]", "Int32 2"},
    {"!(hp == 5)", "Boolean False"},
};

std::string Tell(const Value& value) {
    return value.IsEmpty() ? "" : std::string(value.GetType().Name()) + " " + value.ToString();
}

using Compiled = CompiledExpression<Shop, Value>;

// What a content file holds: the members that its expressions know by number, and the expressions.
struct Content {
    Ref<InspectionTableRegistry> registry;
    std::vector<Ref<Compiled>> expressions;

    static void Describe(DescriptionOf<Content>& type);
};
QZ_SERIALIZED_RECORD(Content, registry, expressions)

Content CompileAll() {
    Content content{MakeRegistry()};
    const Ref<Compiler> compiler = MakeCompiler(content.registry);
    for (const Case& each : cCases) {
        compiler->Diagnostics().ClearErrors();
        content.expressions.push_back(compiler->Generate<Shop, Value>(each.text));
        EXPECT_THAT(compiler->Diagnostics().Errors(), testing::IsEmpty()) << each.text;
    }
    return content;
}

void ExpectResults(const Content& content) {
    const Ref<Shop> shop = New<Shop>();
    ASSERT_EQ(content.expressions.size(), std::size(cCases));
    for (size_t i = 0; i < std::size(cCases); ++i) {
        SCOPED_TRACE(cCases[i].text);
        EXPECT_NO_THROW(EXPECT_EQ(Tell(content.expressions[i]->Evaluate(shop)), cCases[i].result));
    }
}

TEST(Expression, GivesWhatItSays) { ExpectResults(CompileAll()); }

constexpr const char* cContentFile = "QZ_EXPRESSIONS_FILE";

// Run by the test below, in a process of its own.
TEST(Expression, DISABLED_GivesTheSameAfterLoading) {
    MakeRegistry(); // for the names of the types alone
    Types::Register({&TypeOf<Content>()});
    Core::LocalizedString::CreateFromRaw("{0} left"); // which the table of texts brings along
    auto content = SerializationUtil::DeserializeFromBase64<Content>(ReadTextFile(std::getenv(cContentFile)), true);
    content.registry->SetContextResolver(New<ContextResolver>());
    for (const Ref<Compiled>& expression : content.expressions) {
        EXPECT_FALSE(expression->Compiled());
        expression->PostDeserializeRoot(*content.registry);
    }
    ExpectResults(content);
}

TEST(Expression, GivesTheSameInAnotherProcess) {
    Content content = CompileAll();
    content.registry->PrepareToSerialize();
    const std::string path = testing::TempDir() + "qz_expressions.content";
    std::ofstream(path) << SerializationUtil::SerializeToBase64(content);
    ::setenv(cContentFile, path.c_str(), 1);
    const std::string command = "/proc/" + std::to_string(::getpid()) +
                                "/exe --gtest_also_run_disabled_tests --gtest_brief=1 "
                                "--gtest_filter=Expression.DISABLED_GivesTheSameAfterLoading";
    EXPECT_EQ(std::system(command.c_str()), 0);
}

} // namespace
