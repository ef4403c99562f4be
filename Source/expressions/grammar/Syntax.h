#pragma once
// The syntax of expressions. ParseSyntax parses a string into a syntax tree; GrammarSyntaxParser.h converts that tree
// to an expression.
//
//     hp * 3 > 100 && !isDead             numbers, names, operators
//     player?.Name ?? names[0] + '!'      members, elements, strings; "?." and "?[" accept null before them
//     Math.Max(a, 2.5)                    calls
//     isOpen ? 'open' : 'closed'          conditionals
//     'Hello {player.Name}!'              strings with embedded expressions; in ^carets^, they are translated
//     90s, 1:30, 12/24/2021 08:00, 5%     durations, dates with times, percentages
//     @p{rooms.london}, @e{Door.Open}     content objects, enumerators
//
// Operators in order of precedence, the highest first. Operators on the same line are left-associative:
//
//     .  ?.  []  ?[]  ()
//     ??
//     !
//     *  /  %
//     +  -                                also as a sign
//     <<  >>
//     <  <=  >  >=
//     ==  !=  ===  !==
//     &, then ^, then |, then &&, then ||
//     ? :                                 a nested conditional after the colon needs parentheses
#include "runtime/Exception.h"

#include <string_view>
#include <vector>

namespace Brackwen::Sim::QzExpressCompiler {

enum class SyntaxKind : uint8_t {
    Null,
    True,
    False,
    Number,
    TimeSpan,
    DateTime,
    Color,
    ProtoLiteral,
    EnumLiteral,
    String,
    LocString,
    Name,
    Array,         // children: elements
    Parenthesized, // child: the expression inside; any other number of children is an error
    Infix,         // `text` is the operator; children: left, right
    Prefix,        // `text` is the operator; child: operand
    Ternary,       // children: condition, if true, if false
    Inspect,       // `text` is the member; child: operand
    Index,         // children: operand, keys
    Invoke,        // `text` is the method; children: operand, arguments
    Call,          // `text` is the function; children: arguments
};

struct SyntaxNode {
    SyntaxKind kind;
    std::string text; // as written, but strings are unquoted and unescaped
    std::vector<SyntaxNode> children = {};
    bool isNullConditional = false;
    int32_t depth = 1;
};

// Throws a FormatException that describes the error and its position.
SyntaxNode ParseSyntax(std::string_view source);

constexpr int32_t cMaxSyntaxDepth = 200;

} // namespace Brackwen::Sim::QzExpressCompiler
