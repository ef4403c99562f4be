#pragma once
// Compiles expressions in two steps: the source text is parsed when it is read, and the resulting tree is compiled once
// everything that it may refer to exists.
//
//     auto price = compiler.Parse<IShopContext, int32_t>("base * (1 + level)");
//     if (compiler.Diagnostics().HasErrors()) …
//     compiler.Compile(*price);
//
// Compile does nothing if there are errors, so clear them before each expression.
#include "expressions/CompiledExpression.h"

namespace Qz::Express {

class SyntaxParser : public Object {
public:
    // Parses `source` into a tree, without compiling it. Reports errors to the diagnostics, and returns null if there
    // is no tree.
    virtual Ref<Expression> Parse(Diagnostics& diagnostics, std::string_view source) = 0;
};

class Compiler : public Object {
public:
    Compiler(Ref<SyntaxParser> parser, Ref<InspectionTableRegistry> inspectionRegistry);

    Express::Diagnostics& Diagnostics() noexcept { return _diagnostics; }

    template<class TContext, class TResult> Ref<CompiledExpression<TContext, TResult>> Parse(std::string_view source) {
        return New<CompiledExpression<TContext, TResult>>(_parser->Parse(_diagnostics, source));
    }
    // Parses `source` for callers that create the expression themselves and then call SetTree(). Returns null if there
    // is no tree.
    Ref<Expression> ParseTree(std::string_view source) { return _parser->Parse(_diagnostics, source); }
    void Compile(ICompiledExpression& expression);
    template<class TContext, class TResult>
    Ref<CompiledExpression<TContext, TResult>> Generate(std::string_view source) {
        auto expression = Parse<TContext, TResult>(source);
        Compile(*expression);
        return expression;
    }

private:
    Express::Diagnostics _diagnostics;
    Ref<SyntaxParser> _parser;
    Ref<InspectionTableRegistry> _inspectionRegistry;
};

} // namespace Qz::Express
