#pragma once
// Splits the text of an expression into tokens. The parser requests the kinds of tokens that may come next: at the
// start of a value, "-1" is a number and "1/2/2021" a date, but after a value, both consist of operators and numbers.
#include "expressions/grammar/Syntax.h"

#include <optional>

namespace Brackwen::Sim::QzExpressCompiler {

class Tokens {
public:
    explicit Tokens(std::string_view source) : _source(source) { SkipBlanks(); }

    bool IsAtEnd() const noexcept { return _at == _source.size(); }
    bool IsNext(std::string_view symbol) const noexcept { return Rest().starts_with(symbol); }
    bool Take(std::string_view symbol); // returns false if the symbol isn't next
    void Require(std::string_view symbol);
    // Takes the "?" of a null-conditional "?." or "?[".
    bool TakeNullConditional();
    std::string TakeName(); // empty if no name is next

    struct Literal {
        SyntaxKind kind;
        std::string text;
    };
    std::optional<Literal> TakeLiteral();

    [[noreturn]] void Fail(std::string_view problem) const;

private:
    std::string_view Rest() const noexcept { return _source.substr(_at); }
    void SkipBlanks() noexcept;
    std::string_view Advance(size_t length) noexcept; // also skips whitespace after the token
    Literal TakeString(char quote);
    char32_t TakeEscape();
    char32_t TakeCharacterCode(size_t maxDigits, int32_t base);

    std::string_view _source;
    size_t _at = 0;
};

} // namespace Brackwen::Sim::QzExpressCompiler
