// Tests the results of expressions. They are evaluated after compilation, and again in another process that loads the
// compiled expressions and uses German number formats.
#include "core/localization/LocalizedString.h"
#include "expressions/Shop.h"
#include "runtime/io/Files.h"
#include "runtime/text/Culture.h"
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
    const char* result; // the result's type and text
};

constexpr Case cShopCases[] = {
    {"coins + hp * 3 > 100", "Boolean True"},
    {"-coins + 1", "Int32 -89"},
    {"Sum(coins, level)", "Int32 290"},
    {"level + level", "Int32 400"},
    {"Rate * coins", "FixedPointNumber 45"},
    {"5 / 0 + 7 % 0", "Int32 7"},
    {"Rate / 0", "FixedPointNumber 0"},
    {"50% + 2.5", "FixedPointNumber 3"},
    {"Mana - 15 > 20 && Mana != 41", "Boolean True"},
    {"'a' + Mana", "String a40"},
    {"'a' + Rate + '{Rate}'", "String a0.50.5"},
    {"Temper == @e{Mood.Angry}", "Boolean True"},
    {"Temper == @e{Mood.Calm}", "Boolean False"},
    {"hp > 3 || Fail() > 0", "Boolean True"},
    {"hp < 3 && Fail() > 0", "Boolean False"},
    {"hp > 3 ? 1 : 2l", "Int64 1"},
    {"(hp > 3 ? 1 : 2l) + 1l", "Int64 2"},
    {"Best.Name + ': ' + Best.Price", "String beret: 20"},
    {"Best.Place.y * 2 + Best.Place.z", "FixedPointNumber 7"},
    {"Best.Place.Normal().x", "FixedPointNumber 0.267261241562665"},
    {"Best.Place?.Normal().x", "FixedPointNumber 0.267261241562665"},
    {"Missing?.Price", "Int32 0"},
    {"Missing?.Name ?? 'none'", "String none"},
    {"Best?.Inner?.Name", "String bowler"},
    {"Best?.Inner?.Inner?.Place.z", "FixedPointNumber 0"},
    {"Best.Inner?.Cost(2) + Missing?.Cost(Fail())", "Int32 20"},
    {"Missing?.Name == null && Pick(Missing) == 'object'", "Boolean True"},
    {"Missing == null && Best != null", "Boolean True"},
    {"(Missing ?? Best).Name", "String beret"},
    {"Limit == null", "Boolean True"},
    {"Name", "String Top Hats"},
    {"Name.Length + Hats.Count", "Int32 10"},
    {"Hats[hp - 4].Name", "String beret"},
    {"Stock['bowler'] + 1", "Int32 4"},
    {"Names[hp + 2]", "String seven"},
    {"Names[8]", ""},
    {"Hats[hp > 3].Name", "String beret"},
    {"Best[2] + Missing?[2]", "String r"},
    {"Ratings[Best]", "Int32 9"},
    {"Data['count']", "Int64 3"},
    {"Pick(5)", "String long 5"},
    {"Pick(5f)", "String double 5"},
    {"Pick(Best)", "String object"},
    {"Twice(21)", "Int32 42"},
    {"Tax(coins)", "Int32 9"},
    {"Math.Max(coins, hp) + Math.Clamp(7l, 1f, 5)", "Single 95"},
    {"Math.Max(9007199254740993l, 1)", "Int64 9007199254740993"},
    {"Qz.Express.GlobalContext.Math.Round(2.5)", "FixedPointNumber 3"},
    {"Math.Round(2.5ff)", "Double 2"},
    {"Json.AsLong(Data, 'count')", "Int64 3"},
    {"Json.AsLong(Data, 'none') == null", "Boolean True"},
    {"Json.AsString(Data, 'none') ?? Name", "String Top Hats"},
    {"Json.AsNumber(Data, 'rate')", "FixedPointNumber 0.25"},
    {"Json.AsArrayOfLongs(Data, ['inner', 'list'])[1]", "Int64 7"},
    {"Json.Stringify([1, 2l, 3])", "String [1,2,3]"},
    {"'{hp} of {{coins}} {Best.Name}'", "String 5 of {coins} beret"},
    {"^{hp} left^", "LocalizedString 5 left"},
    {"90s + :30", "TimeSpan 00:02:00"},
    {"(12/24/2021 08:00 pm - 12/24/2021).TotalHours", "Double 20"},
    {"12/24/2021.Day + 12/24/2021.DayOfWeek", "Int32 29"},
    {"'a' + null + true", "String aTrue"},
    {"(hp > 3 ? [1, 2] : [3])[1]", "Int32 2"},
    {"[Missing, Best][1].Name + [level, level][0]", "String beret200"},
    {"[Limit, 2l][0] + 1", "Int64 1"},
    {"[true, false, true][hp % 3]", "Boolean True"},
    {"!(hp == 5)", "Boolean False"},
};

// Expressions that read an interface. The offsets of its members differ between the classes that implement it.
constexpr Case cInterfaceCases[] = {
    {"Name + (Coins * 2 + Hats.Count)", "String Top Hats182"},
    {"Hats[1]?.Inner?.Inner?.Price", "Int32 0"},
    {"Hats[0].Place.Normal().y * 0 + Math.Max(Coins, 5)", "FixedPointNumber 90"},
    {"'{Name}: {Coins > 5 ? ^open^ : ^closed^}'", "String Top Hats: open"},
};

std::string TypeAndTextOf(const Value& value) {
    return value.IsEmpty() ? "" : std::string(value.GetType().Name()) + " " + value.ToString();
}

template<class TContext> using Compiled = std::vector<Ref<CompiledExpression<TContext, Value>>>;

// A content file: the expressions, and the table of members to which they refer by index.
struct Content {
    Ref<InspectionTableRegistry> registry;
    Compiled<Shop> ofShop;
    Compiled<IShop> ofInterface;

    static void Describe(DescriptionOf<Content>& type);
};
QZ_SERIALIZED_RECORD(Content, registry, ofShop, ofInterface)

template<class TContext>
void CompileAll(std::span<const Case> cases, Compiler& compiler, Compiled<TContext>& expressions) {
    for (const Case& each : cases) {
        compiler.Diagnostics().ClearErrors();
        expressions.push_back(compiler.Generate<TContext, Value>(each.text));
        EXPECT_THAT(compiler.Diagnostics().Errors(), testing::IsEmpty()) << each.text;
    }
}

template<class TContext> void ExpectResults(std::span<const Case> cases, const Compiled<TContext>& expressions) {
    const Ref<TContext> shop = New<Shop>();
    ASSERT_EQ(expressions.size(), cases.size());
    for (size_t i = 0; i < cases.size(); ++i) {
        SCOPED_TRACE(cases[i].text);
        EXPECT_NO_THROW(EXPECT_EQ(TypeAndTextOf(expressions[i]->Evaluate(shop)), cases[i].result));
    }
}
void ExpectResults(const Content& content) {
    ExpectResults<Shop>(cShopCases, content.ofShop);
    ExpectResults<IShop>(cInterfaceCases, content.ofInterface);
}

void ExpectResultsOfFile(const char* path) {
    MakeRegistry(); // only called because it registers the types by name
    Types::Register({&TypeOf<Content>()});
    for (const char* text : {"{0} left", "open", "closed"}) // registers the texts, as if the game had loaded them
        Core::LocalizedString::CreateFromRaw(text);
    NewExpressions loaded;
    const auto content = SerializationUtil::DeserializeFromBase64<Content>(ReadTextFile(path), true);
    content.registry->SetContextResolver(New<ContextResolver>());
    for (const Ref<ICompiledExpression>& expression : loaded.Take()) {
        EXPECT_FALSE(expression->Compiled());
        expression->PostDeserializeRoot(*content.registry);
    }
    const CultureScope german(FindCulture("de-DE"));
    ExpectResults(content);
}

// Evaluates all expressions here, and again in a second process of this program.
TEST(Expression, EvaluatesTheSameInAnotherProcess) {
    constexpr const char* cContentFile = "QZ_EXPRESSIONS_FILE";
    if (const char* path = std::getenv(cContentFile)) return ExpectResultsOfFile(path);

    Content content{MakeRegistry()};
    const Ref<Compiler> compiler = MakeCompiler(content.registry);
    CompileAll<Shop>(cShopCases, *compiler, content.ofShop);
    CompileAll<IShop>(cInterfaceCases, *compiler, content.ofInterface);
    ExpectResults(content);

    content.registry->PrepareToSerialize();
    const std::string path = testing::TempDir() + "qz_expressions." + std::to_string(::getpid());
    std::ofstream(path) << SerializationUtil::SerializeToBase64(content);
    ::setenv(cContentFile, path.c_str(), 1);
    const std::string command = "/proc/" + std::to_string(::getpid()) +
                                "/exe --gtest_brief=1 --gtest_filter=Expression.EvaluatesTheSameInAnotherProcess";
    EXPECT_EQ(std::system(command.c_str()), 0);
    ::unsetenv(cContentFile);
    std::remove(path.c_str());
}

} // namespace
