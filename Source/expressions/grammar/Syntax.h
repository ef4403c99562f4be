#pragma once
// The syntax of expressions. ParseSyntax turns a string into a tree; GrammarSyntaxParser.h gives its nodes a meaning.
//
//     hp * 3 > 100 && !isDead             numbers, names, operators
//     player?.Name ?? names[0] + '!'      members, elements, strings; "?" accepts null before it
//     Math.Max(a, 2.5)                    calls
//     isOpen ? 'open' : 'closed'          conditionals
//     'Hello {player.Name}!'              strings with expressions in them; translated if in ^carets^, not quotes
//     90s, 1:30, 12/24/2021 08:00, 5%     durations, dates with times, percentages
//     @p{rooms.london}, @e{Door.Open}     content, and values of enumerations
//
// The operators that bind tightest come first. Those on one line are evaluated from left to right:
//
//     .  ?.  []  ?[]  ()
//     ??
//     !
//     *  /  %
//     +  -                                also the sign
//     <<  >>
//     <  <=  >  >=
//     ==  !=  ===  !==
//     &, then ^, then |, then &&, then ||
//     ? :                                 a second conditional after the colon needs parentheses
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
    Array,         // all children are elements
    Parenthesized, // child: the expression inside; none or several are an error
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

// Throws a FormatException that says what is wrong and where.
SyntaxNode ParseSyntax(std::string_view source);

constexpr int32_t cMaxSyntaxDepth = 200;

} // namespace Brackwen::Sim::QzExpressCompiler
