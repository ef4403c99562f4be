#pragma once
// How expressions are written. ParseSyntax takes a text apart; what the parts mean is up to GrammarSyntaxParser.h.
//
//     hp * 3 > 100 && !isDead             numbers, names, operators
//     player?.Name ?? names[0] + '!'      members, elements, texts; "?" passes over what is missing
//     Math.Max(a, 2.5)                    calls
//     isOpen ? 'open' : 'closed'          one of two
//     'Hello {player.Name}!'              texts with expressions in them; ^between carets^ they are translated
//     90s, 1:30, 12/24/2021 08:00, 5%     spans, points in time, shares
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
//     &, then ^, |, &&, ||
//     ? :                                 so a choice within a choice needs parentheses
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
    Parenthesized, // all children are elements, of which there should be one
    Infix,         // `text` is the operator; left, right
    Prefix,        // `text` is the operator; operand
    Ternary,       // condition, if true, if false
    Inspect,       // `text` is the member; operand
    Index,         // operand, keys
    Invoke,        // `text` is the method; operand, arguments
    Call,          // `text` is the function; arguments
};

struct SyntaxNode {
    SyntaxKind kind;
    std::string text; // as written; a text comes without its quotes and escapes
    std::vector<SyntaxNode> children = {};
    bool isNullConditional = false;
    int32_t depth = 1;
};

// Throws a FormatException that says what is wrong and where.
SyntaxNode ParseSyntax(std::string_view source);

constexpr int32_t cMaxSyntaxDepth = 200;

} // namespace Brackwen::Sim::QzExpressCompiler
