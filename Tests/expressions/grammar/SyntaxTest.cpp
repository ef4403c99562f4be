#include "expressions/grammar/Syntax.h"

#include "runtime/text/Strings.h"

#include <gtest/gtest.h>

namespace Brackwen::Sim::QzExpressCompiler {
namespace {

// Formats a syntax tree as an S-expression, such as "(+ a b)".
std::string Show(const SyntaxNode& node) {
    static constexpr const char* cKinds[] = {"null", "true", "false", "",  "span", "date",   "color",
                                             "p",    "e",    "text",  "^", "",     "array",  "()",
                                             "",     "",     "?:",    ".", "[]",   "invoke", "call"};
    std::vector<std::string> parts{cKinds[static_cast<size_t>(node.kind)]};
    if (node.kind == SyntaxKind::Ternary)
        return "(?: " + Show(node.children[0]) + " " + Show(node.children[1]) + " " + Show(node.children[2]) + ")";
    if (node.isNullConditional) parts[0] = "?" + parts[0];
    if (!node.text.empty()) parts.push_back(node.text);
    for (const SyntaxNode& child : node.children) parts.push_back(Show(child));
    if (parts[0].empty()) parts.erase(parts.begin());
    return parts.size() == 1 ? parts[0] : "(" + Qz::Join(parts, " ") + ")";
}

struct Case {
    const char* text;
    const char* tree;
};

TEST(ExpressionSyntax, GroupsOperandsByPrecedence) {
    constexpr Case cCases[] = {
        {"a ?? b + c", "(+ (?? a b) c)"},
        {"a || b && c", "(|| a (&& b c))"},
        {"a - b - c", "(- (- a b) c)"},
        {"!a == b", "(== (! a) b)"},
        {"-a * b + c", "(+ (- (* a b)) c)"},
        {"a * -b + c", "(+ (* a (- b)) c)"},
        {"-a[0].b", "(- (. b ([] a 0)))"},
        {"a + b[0]", "(+ a ([] b 0))"},
        {"f(x, -1)[0]", "([] (call f x -1) 0)"},
        {"a.f().true", "(. true (invoke f a))"},
        {"a && b?.c?[0]", "(&& a (?[] (?. c b) 0))"},
        {"a + b ? c : d == e", "(?: (+ a b) c (== d e))"},
        {"a ? b : c ? d : e", "(?: (?: a b c) d e)"},
        {"a ? [b] : c", "(?: a (array b) c)"},
        {"a===b<<c", "(=== a (<< b c))"},
    };
    for (const Case& each : cCases) EXPECT_EQ(Show(ParseSyntax(each.text)), each.tree) << each.text;
}

TEST(ExpressionSyntax, DistinguishesLiteralsFromOperators) {
    constexpr Case cCases[] = {
        {"x-1", "(- x 1)"},
        {"x - -1", "(- x -1)"},
        {"1/2/2020", "(date 1/2/2020)"},
        {"12/24/21 08:00:30 PM", "(date 12/24/21 08:00:30 PM)"},
        {"x/2/2020", "(/ (/ x 2) 2020)"},
        {"1:30 + :30.5", "(+ (span 1:30) (span :30.5))"},
        {"1:2:3:4", "(span 1:2:3:4)"},
        {"90s % 1.5ff", "(% 90s 1.5ff)"},
        {"1.Name", "(. Name 1)"},
        {"@true", "true"},
        {"trueish", "trueish"},
        {"@p{ rooms.abc }", "(p rooms.abc)"},
        {"#FF0000", "(color #FF0000)"},
        {R"('it\'s\t\u00e9\uD83D\uDE00\x41\101')", "(text it's\t\u00e9\U0001F600AA)"},
        {"^a {b}^", "(^ a {b})"},
        {"[]", "array"},
    };
    for (const Case& each : cCases) EXPECT_EQ(Show(ParseSyntax(each.text)), each.tree) << each.text;
}

TEST(ExpressionSyntax, ErrorsNameTheirPosition) {
    const std::string deep = std::string(100'000, '(') + "1", wide = "1" + [] {
        std::string sum;
        for (int i = 0; i < 100'000; ++i) sum += "+1";
        return sum;
    }();
    const Case cCases[] = {
        {"", "Column 1, at the end: expected a value."},
        {"coins +", "Column 8, at the end: expected a value."},
        {"coins hp", "Column 7, at 'hp': expected an operator."},
        {"f(1, 2", "Column 7, at the end: expected ')'."},
        {"a.5", "Column 3, at '5': expected the name of a member."},
        {"c ? 1:30", "Column 9, at the end: expected ':'."},
        {"3x", "Column 1, at '3': '3x' isn't a number."},
        {"hp >\n  'abc", "Line 2, column 7, at the end: the text lacks its closing '."},
        {R"('\q')", "Column 3, at 'q': there is no escape '\\q'."},
        {deep.c_str(), "Column 201, at '(': the expression is nested too deeply."},
        {wide.c_str(), "Column 402, at '+': the expression is nested too deeply."},
    };
    for (const Case& each : cCases) {
        try {
            ParseSyntax(each.text);
            ADD_FAILURE() << each.text;
        } catch (const Qz::FormatException& failure) {
            EXPECT_EQ(failure.Message(), each.tree);
        }
    }
}

} // namespace
} // namespace Brackwen::Sim::QzExpressCompiler
