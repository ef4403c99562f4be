#include "expressions/grammar/Syntax.h"

#include "expressions/grammar/Tokens.h"

#include <algorithm>

namespace Brackwen::Sim::QzExpressCompiler {

using namespace Qz;

namespace {

struct Infix {
    std::string_view symbol;
    int32_t precedence;
};
// The first operator that matches is used, so "<=" must precede "<".
constexpr Infix cInfixes[] = {
    {"||", 1}, {"&&", 2}, {"===", 6}, {"!==", 6}, {"==", 6}, {"!=", 6},  {"<<", 8},
    {">>", 8}, {"<=", 7}, {">=", 7},  {"<", 7},   {">", 7},  {"??", 12}, {"|", 3},
    {"^", 4},  {"&", 5},  {"+", 9},   {"-", 9},   {"*", 10}, {"/", 10},  {"%", 10},
};
constexpr int32_t cConditional = 0, cMinus = 9, cNot = 11; // precedences of other operators

class Parser {
public:
    explicit Parser(std::string_view source) : _tokens(source) {}

    SyntaxNode ParseAll() {
        SyntaxNode expression = ParseExpression(cConditional);
        if (!_tokens.IsAtEnd()) _tokens.Fail("expected an operator");
        return expression;
    }

private:
    SyntaxNode Make(SyntaxKind kind, std::string_view text, std::vector<SyntaxNode> children) {
        SyntaxNode node{kind, std::string(text), std::move(children)};
        for (const SyntaxNode& child : node.children) node.depth = std::max(node.depth, child.depth + 1);
        if (node.depth > cMaxSyntaxDepth) _tokens.Fail("the expression is nested too deeply");
        return node;
    }
    template<class... N> SyntaxNode Make(SyntaxKind kind, std::string_view text, N... children) {
        std::vector<SyntaxNode> all;
        (all.push_back(std::move(children)), ...);
        return Make(kind, text, std::move(all));
    }

    // Parses an expression whose operators have at least this precedence.
    SyntaxNode ParseExpression(int32_t precedence) {
        if (++_openExpressions > cMaxSyntaxDepth) _tokens.Fail("the expression is nested too deeply");
        SyntaxNode left = ParseOperand();
        while (const Infix* infix = TakeInfix(precedence))
            left = Make(SyntaxKind::Infix, infix->symbol, std::move(left), ParseExpression(infix->precedence + 1));
        while (precedence == cConditional && _tokens.Take("?")) {
            SyntaxNode ifTrue = ParseExpression(cConditional);
            _tokens.Require(":");
            left =
                Make(SyntaxKind::Ternary, "?", std::move(left), std::move(ifTrue), ParseExpression(cConditional + 1));
        }
        --_openExpressions;
        return left;
    }

    const Infix* TakeInfix(int32_t precedence) {
        for (const Infix& infix : cInfixes)
            if (_tokens.IsNext(infix.symbol))
                return infix.precedence >= precedence && _tokens.Take(infix.symbol) ? &infix : nullptr;
        return nullptr;
    }

    SyntaxNode ParseOperand() {
        if (auto literal = _tokens.TakeLiteral()) return ParseSuffixes(Make(literal->kind, literal->text));
        if (_tokens.Take("-")) return Make(SyntaxKind::Prefix, "-", ParseExpression(cMinus + 1));
        if (_tokens.Take("!")) return Make(SyntaxKind::Prefix, "!", ParseExpression(cNot + 1));
        if (_tokens.Take("[")) return ParseSuffixes(Make(SyntaxKind::Array, {}, ParseList("]")));
        if (_tokens.Take("(")) return ParseSuffixes(Make(SyntaxKind::Parenthesized, {}, ParseList(")")));
        const std::string name = _tokens.TakeName();
        if (name.empty()) _tokens.Fail("expected a value");
        return ParseSuffixes(_tokens.Take("(") ? Make(SyntaxKind::Call, name, ParseList(")"))
                                               : Make(SyntaxKind::Name, name));
    }

    // Parses the member accesses, calls and indexes that follow an operand.
    SyntaxNode ParseSuffixes(SyntaxNode operand) {
        while (true) {
            const bool isNullConditional = _tokens.TakeNullConditional();
            if (_tokens.Take("[")) {
                operand = MakeWithOperand(SyntaxKind::Index, {}, std::move(operand), ParseList("]"));
            } else if (_tokens.Take(".")) {
                const std::string name = _tokens.TakeName();
                if (name.empty()) _tokens.Fail("expected the name of a member");
                operand = _tokens.Take("(")
                              ? MakeWithOperand(SyntaxKind::Invoke, name, std::move(operand), ParseList(")"))
                              : Make(SyntaxKind::Inspect, name, std::move(operand));
            } else {
                return operand;
            }
            operand.isNullConditional = isNullConditional;
        }
    }
    SyntaxNode MakeWithOperand(SyntaxKind kind, std::string_view text, SyntaxNode operand,
                               std::vector<SyntaxNode> others) {
        others.insert(others.begin(), std::move(operand));
        return Make(kind, text, std::move(others));
    }

    std::vector<SyntaxNode> ParseList(std::string_view end) {
        std::vector<SyntaxNode> items;
        if (_tokens.Take(end)) return items;
        do items.push_back(ParseExpression(cConditional));
        while (_tokens.Take(","));
        _tokens.Require(end);
        return items;
    }

    Tokens _tokens;
    int32_t _openExpressions = 0;
};

} // namespace

SyntaxNode ParseSyntax(std::string_view source) { return Parser(source).ParseAll(); }

} // namespace Brackwen::Sim::QzExpressCompiler
