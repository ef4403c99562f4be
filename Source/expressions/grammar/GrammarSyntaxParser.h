#pragma once
// Parses the text of an expression into a tree. Syntax.h describes the syntax.
//
//     Ref<Compiler> compiler = CreateExpressCompiler(protoLiterals, registry, enums);
//     auto price = compiler->Generate<IShopContext, int32_t>("base * (1 + level)");
#include "expressions/Compiler.h"
#include "expressions/EnumRegistry.h"

namespace Brackwen::Sim::QzExpressCompiler {

struct SyntaxNode;

// Creates literals for content objects that expressions refer to by path.
class IDelayedProtoLiteralFactory {
public:
    virtual ~IDelayedProtoLiteralFactory() = default;
    virtual bool TryResolveDelayedProtoLiteral(const std::string& protoPath,
                                               Qz::Ref<Qz::Express::IDelayedLiteralProvider>& provider) = 0;
};

class GrammarSyntaxParser final : public Qz::Express::SyntaxParser {
public:
    GrammarSyntaxParser(Qz::Ref<IDelayedProtoLiteralFactory> protoLiteralFactory,
                        Qz::Ref<Qz::Express::EnumRegistry> enumRegistry)
        : _protoLiteralFactory(std::move(protoLiteralFactory)), _enumRegistry(std::move(enumRegistry)) {}

    Qz::Ref<Qz::Express::Expression> Parse(Qz::Express::Diagnostics& diagnostics, std::string_view source) override;

private:
    Qz::Ref<IDelayedProtoLiteralFactory> _protoLiteralFactory;
    Qz::Ref<Qz::Express::EnumRegistry> _enumRegistry;
    int32_t _depth = 0; // number of nested Parse calls, for expressions within strings
};

Qz::Ref<Qz::Express::Compiler>
CreateExpressCompiler(Qz::Ref<IDelayedProtoLiteralFactory> protoLiteralFactory,
                      Qz::Ref<Qz::Express::InspectionTableRegistry> inspectionTableRegistry,
                      Qz::Ref<Qz::Express::EnumRegistry> enumRegistry);

} // namespace Brackwen::Sim::QzExpressCompiler
