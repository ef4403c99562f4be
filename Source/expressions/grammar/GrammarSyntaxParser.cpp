#include "expressions/grammar/GrammarSyntaxParser.h"

#include "core/localization/LocalizedString.h"
#include "expressions/grammar/Literals.h"
#include "expressions/grammar/Syntax.h"
#include "expressions/nodes/ArrayExpression.h"
#include "expressions/nodes/IndexExpression.h"
#include "expressions/nodes/InspectExpression.h"
#include "expressions/nodes/InvokeExpression.h"
#include "expressions/nodes/StringExpression.h"
#include "expressions/nodes/TernaryExpression.h"
#include "expressions/operators/BinaryOperator.h"
#include "expressions/operators/UnaryOperator.h"

namespace Brackwen::Sim::QzExpressCompiler {

using namespace Qz;
using namespace Qz::Express;
using Core::LocalizedString;

namespace {

using MakeBinary = Ref<Expression> (*)(Ref<Expression>, Ref<Expression>);
template<class T> Ref<Expression> Make(Ref<Expression> left, Ref<Expression> right) {
    return New<T>(std::move(left), std::move(right));
}
constexpr std::pair<std::string_view, MakeBinary> cBinaryOperators[] = {
    {"+", &Make<OperatorAdd>},
    {"-", &Make<OperatorSubtract>},
    {"*", &Make<OperatorMultiply>},
    {"/", &Make<OperatorDivide>},
    {"%", &Make<OperatorModulus>},
    {"==", &Make<OperatorEqual>},
    {"!=", &Make<OperatorNotEqual>},
    {"<", &Make<OperatorLessThan>},
    {"<=", &Make<OperatorLessThanOrEqual>},
    {">", &Make<OperatorGreaterThan>},
    {">=", &Make<OperatorGreaterThanOrEqual>},
    {"&&", &Make<OperatorLogicalAnd>},
    {"||", &Make<OperatorLogicalOr>},
    {"??", &Make<OperatorNullCoalesce>},
};

// Converts a syntax tree to an expression tree. Reports an error and returns null for invalid nodes.
struct Converter {
    GrammarSyntaxParser& parser;
    Diagnostics& diagnostics;
    IDelayedProtoLiteralFactory* protoLiterals;
    const EnumRegistry* enums;

    Ref<Expression> Convert(const SyntaxNode& node) {
        switch (node.kind) {
        case SyntaxKind::Null: return New<LiteralExpression<Value>>();
        case SyntaxKind::True: return New<LiteralExpression<bool>>(true);
        case SyntaxKind::False: return New<LiteralExpression<bool>>(false);
        case SyntaxKind::Number: return MakeNumber(diagnostics, node.text);
        case SyntaxKind::TimeSpan: return MakeTimeSpan(diagnostics, node.text);
        case SyntaxKind::DateTime: return MakeDateTime(diagnostics, node.text);
        case SyntaxKind::Color: diagnostics.LogError("Unexpected literal parse node type: {0}", "color"); return {};
        case SyntaxKind::ProtoLiteral: return ConvertProto(node.text);
        case SyntaxKind::EnumLiteral: return ConvertEnum(node.text);
        case SyntaxKind::String: return ConvertText(node.text);
        case SyntaxKind::LocString: return ConvertLocalizedText(node.text);
        case SyntaxKind::Name: return New<InspectExpression>(node.text);
        case SyntaxKind::Array: return New<ArrayExpression>(ConvertFrom(node, 0));
        case SyntaxKind::Parenthesized: return ConvertParenthesized(node);
        case SyntaxKind::Infix: return ConvertInfix(node);
        case SyntaxKind::Prefix: {
            Ref<Expression> operand = Convert(node.children[0]);
            if (node.text == "!") return New<OperatorLogicalNot>(std::move(operand));
            return New<OperatorNegation>(std::move(operand));
        }
        case SyntaxKind::Ternary: {
            Expressions parts = ConvertFrom(node, 0);
            return New<TernaryExpression>(parts[0], parts[1], parts[2]);
        }
        case SyntaxKind::Inspect:
            return New<InspectExpression>(Convert(node.children[0]), node.text, node.isNullConditional);
        case SyntaxKind::Index: {
            if (node.children.size() < 2) throw InvalidOperationException("An index is missing between [ and ].");
            Ref<Expression> operand = Convert(node.children[0]);
            return New<IndexExpression>(std::move(operand), Convert(node.children[1]), node.isNullConditional);
        }
        case SyntaxKind::Invoke: {
            Ref<Expression> operand = Convert(node.children[0]);
            return New<InvokeExpression>(std::move(operand), node.text, ConvertFrom(node, 1), node.isNullConditional);
        }
        case SyntaxKind::Call: return New<InvokeExpression>(nullptr, node.text, ConvertFrom(node, 0), false);
        }
        return {};
    }

    Expressions ConvertFrom(const SyntaxNode& node, size_t first) {
        Expressions converted;
        for (size_t i = first; i < node.children.size(); ++i) converted.push_back(Convert(node.children[i]));
        return converted;
    }

    Ref<Expression> ConvertParenthesized(const SyntaxNode& node) {
        if (node.children.size() != 1) diagnostics.LogError("Only single expressions supported in parentheses");
        return node.children.empty() ? nullptr : Convert(node.children[0]);
    }

    Ref<Expression> ConvertInfix(const SyntaxNode& node) {
        Ref<Expression> left = Convert(node.children[0]);
        Ref<Expression> right = Convert(node.children[1]);
        for (const auto& [symbol, make] : cBinaryOperators)
            if (symbol == node.text) return make(std::move(left), std::move(right));
        diagnostics.LogError("'{0}' is an invalid binary operator", node.text);
        return {};
    }

    Ref<Expression> ConvertProto(const std::string& path) {
        Ref<IDelayedLiteralProvider> provider;
        if (!protoLiterals || !protoLiterals->TryResolveDelayedProtoLiteral(path, provider))
            diagnostics.LogError("Invalid proto literal path '{0}'", path);
        return New<DelayedLiteralExpression>(std::move(provider));
    }

    Ref<Expression> ConvertEnum(const std::string& text) {
        const size_t dot = text.rfind('.');
        if (dot == std::string::npos) {
            diagnostics.LogError("Invalid enum syntax: {0}", text);
            return {};
        }
        const Type* type = nullptr;
        const Value value = enums ? enums->GetEnumValue(text.substr(0, dot), text.substr(dot + 1), type) : Value();
        if (!value.IsEmpty()) return MakeInteger(diagnostics, value, *type);
        diagnostics.LogError("Couldn't find enum: {0}", text);
        return {};
    }

    // A string with embedded expressions in braces. `plain` is the string without the expressions. In `format`, each
    // expression is replaced by a placeholder, such as "{0}", and all other braces are doubled.
    struct Template {
        std::string plain;
        std::string format;
        Expressions arguments;
    };
    std::optional<Template> ParseTemplate(const std::string& text) {
        Template result;
        int32_t depth = 0;
        size_t start = 0;
        for (size_t i = 0; i < text.size(); ++i) {
            const char c = text[i];
            const bool isBrace = c == '{' || c == '}';
            if (isBrace && i + 1 < text.size() && text[i + 1] == c) {
                if (depth == 0) {
                    result.plain += c;
                    result.format.append(2, c);
                }
                ++i;
            } else if (c == '{') {
                if (depth++ == 0) start = i + 1;
            } else if (c == '}') {
                if (--depth > 0) continue;
                if (depth < 0) break;
                Ref<Expression> argument = parser.Parse(diagnostics, std::string_view(text).substr(start, i - start));
                if (!argument) return {};
                result.format += Format("{{{0}}}", result.arguments.size());
                result.arguments.push_back(std::move(argument));
            } else if (depth == 0) {
                result.plain += c;
                result.format += c;
            }
        }
        if (depth == 0) return result;
        diagnostics.LogError("String error - Unmatched braches: {0}", text);
        return {};
    }

    Ref<Expression> ConvertText(const std::string& text) {
        std::optional<Template> parts = ParseTemplate(text);
        if (parts && !parts->arguments.empty())
            return New<StringExpression>(std::move(parts->format), std::move(parts->arguments));
        return New<LiteralExpression<std::string>>(parts ? std::move(parts->plain) : std::string());
    }

    Ref<Expression> ConvertLocalizedText(const std::string& text) {
        std::optional<Template> parts = ParseTemplate(text);
        if (parts && !parts->arguments.empty())
            return New<LocalizedStringExpression>(LocalizedString::CreateFromRaw(parts->format),
                                                  std::move(parts->arguments));
        return New<LiteralExpression<Ref<LocalizedString>>>(parts ? LocalizedString::CreateFromRaw(parts->plain)
                                                                  : LocalizedString::Empty());
    }
};

struct DepthScope {
    int32_t& depth;
    explicit DepthScope(int32_t& counter) : depth(counter) { ++depth; }
    ~DepthScope() { --depth; }
};

} // namespace

Ref<Expression> GrammarSyntaxParser::Parse(Diagnostics& diagnostics, std::string_view source) {
    const DepthScope scope(_depth);
    diagnostics.PushSourceContext(source);
    Ref<Expression> root;
    try {
        constexpr int32_t cMaxNestedTexts = 4;
        if (_depth > cMaxNestedTexts) throw FormatException("Texts with expressions are nested too deeply.");
        const SyntaxNode syntax = ParseSyntax(source);
        root = Converter{*this, diagnostics, _protoLiteralFactory.Get(), _enumRegistry.Get()}.Convert(syntax);
    } catch (const FormatException& problem) {
        diagnostics.LogError("{0}", problem);
    } catch (...) {
        diagnostics.LogException(std::current_exception());
    }
    diagnostics.PopContext();
    return root;
}

Ref<Compiler> CreateExpressCompiler(Ref<IDelayedProtoLiteralFactory> protoLiteralFactory,
                                    Ref<InspectionTableRegistry> inspectionTableRegistry,
                                    Ref<EnumRegistry> enumRegistry) {
    return New<Compiler>(New<GrammarSyntaxParser>(std::move(protoLiteralFactory), std::move(enumRegistry)),
                         std::move(inspectionTableRegistry));
}

} // namespace Brackwen::Sim::QzExpressCompiler
