#include "expressions/Diagnostics.h"

#include "expressions/Shop.h"

using namespace Game;
using namespace Qz::Express;

namespace {

TEST(Diagnostics, NameTheTextsThatAreBeingParsed) {
    Diagnostics diagnostics;
    diagnostics.PushSourceContext("'a {b + c}'");
    diagnostics.PushSourceContext("b + c");
    diagnostics.LogError("{0} is odd", 7);
    diagnostics.PopContext();
    diagnostics.PopContext();
    diagnostics.LogException(std::make_exception_ptr(InvalidOperationException("no {braces}")));
    EXPECT_THAT(diagnostics.Errors(), testing::ElementsAre("7 is odd\nWhile parsing: b + c\nWhile parsing: 'a {b + c}'",
                                                           "Exception: no {braces}"));
    EXPECT_THROW(diagnostics.PopContext(), InvalidOperationException);
    EXPECT_THROW(diagnostics.LogError("{"), FormatException);
    diagnostics.ClearErrors();
    EXPECT_FALSE(diagnostics.HasErrors());
}

struct Case {
    const char* text;
    const char* errors; // one per line
};

TEST(Expression, InvalidExpressionsAreReported) {
    constexpr Case cCases[] = {
        {"coins +", "Column 8, at the end: expected a value."},
        {"'a {hp +} b'", "Column 5, at the end: expected a value."},
        {"nope", "Unable to resolve path 'nope' in global contexts"},
        {"Qz.Nope", "Unable to resolve path 'Qz.Nope' in global contexts"},
        {"Qz.Express", "Incomplete global context path 'Qz.Express' does not resolve to an instance"},
        {"Best.Size", "Invalid field or property 'Size' for type 'Game.Hat'"},
        {"_coins", "Unable to resolve path '_coins' in global contexts"},
        {"Sum('a')", "Method Sum does not exist in the context with parameters: String"},
        {"Best.Twice(1)", "Method Twice does not exist in the context with parameters: Int32"},
        {"5 > 'a'", "Operator '>' can't be applied to operands of type 'Int32' and 'String'"},
        {"5 + 'a'", "Operator '+' can't be applied to operands of type 'Int32' and 'String'"},
        {"Rate + 1f", "Operator '+' can't be applied to operands of type 'FixedPointNumber' and 'Single'"},
        {"Mana && true", "Operator '&&' can't be applied to operands of type 'IPoolStat' and 'Boolean'"},
        {"hp ?? 5", "Operator '?"
                    "?' can't be applied to operands of type 'Int32' and 'Int32'"},
        {"-'a'", "Operator '-' can't be applied to operand of type 'String'"},
        {"Hats['a']", "List index is wrong type: System.String"},
        {"Stock[5]", "Dictionary index is wrong type. Expected: System.String but was supplied with: System.Int32"},
        {"Rate[5]", "Index used on incorrect type: Qz.Core.Math.FixedPointNumber"},
        {"hp ? 1 : 2", "Expression type mismatch. Expected: System.Boolean actual: System.Int32"},
        {"true ? 'a' : 2", "Each branch of a ternary expression must evaluate to a common type. True branch: "
                           "System.String, false branch: System.Int32\nExpression type not defined"},
        {"(1, 2)", "Only single expressions supported in parentheses"},
        {"hp | 1", "'|' is an invalid binary operator"},
        {"#FF0000", "Unexpected literal parse node type: color"},
        {"@e{Mood}", "Invalid enum syntax: Mood"},
        {"@e{Mood.Sad}", "Couldn't find enum: Mood.Sad"},
        {"13/24/2021", "Invalid date format: 13/24/2021"},
        {"'a {hp'", "String error - Unmatched braches: a {hp"},
        {"[]", "Exception: An array without elements has no type."},
    };
    const Ref<Compiler> compiler = MakeCompiler(MakeRegistry());
    Diagnostics& diagnostics = compiler->Diagnostics();
    for (const Case& each : cCases) {
        diagnostics.ClearErrors();
        try {
            compiler->Generate<Shop, Value>(each.text);
        } catch (...) {
            diagnostics.LogException(std::current_exception());
        }
        std::string errors;
        for (const std::string& error : diagnostics.Errors())
            errors += (errors.empty() ? "" : "\n") + error.substr(0, error.find("\nWhile parsing"));
        EXPECT_EQ(errors, each.errors) << each.text;
    }
}

} // namespace
