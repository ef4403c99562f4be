#pragma once
// Reads an element by index or key: `cards[0]`, `stats['wins']`, `quests?[3]`. Supports arrays, lists, dictionaries,
// JSON data and types with an indexer.
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

enum class IndexExpressionType : int32_t { IndexArray = 0, IndexDictionary = 1, IndexList = 2, IndexMethod = 3 };
void Describe(DescriptionOf<IndexExpressionType>& type);

class IndexExpression final : public Expression {
public:
    IndexExpression() = default;
    IndexExpression(Ref<Expression> root, Ref<Expression> key, bool nullConditional)
        : _root(std::move(root)), _key(std::move(key)), _nullConditional(nullConditional) {}
    static void Describe(DescriptionOf<IndexExpression>& type);

    ValueView EvaluateView(const Context& context, Value& scratch) const override;
    Ref<Expression> CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) override;

private:
    void Bind(Binding& binding) override;
    bool TryDetermineType(Diagnostics* diagnostics);
    bool ConvertKey(const Type& type); // converts `_key` to `type`; false if that isn't possible
    ValueView FindElement(const ValueView& root, const ValueView& key, Value& scratch) const;

    Ref<Expression> _root;
    Ref<Expression> _key;
    bool _nullConditional = false;
    IndexExpressionType _type = IndexExpressionType::IndexArray;

    Ref<Expression> _convertedKey;
    const Storage* _element = nullptr; // how an element is stored; null for JSON data
    const Property* _indexer = nullptr;
};

} // namespace Qz::Express
