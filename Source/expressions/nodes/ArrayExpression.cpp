#include "expressions/nodes/ArrayExpression.h"

#include "expressions/Conversions.h"
#include "runtime/types/Types.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;
using Core::TypeExtensions::TypeConversion;

void ArrayExpression::Describe(DescriptionOf<ArrayExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_expressions", &ArrayExpression::_expressions).Mark(SerializedField());
}

Ref<Expression> ArrayExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    CompileChildren(_expressions, compilation);
    DetermineResultType();
    return CheckResultType(compilation, expectedType);
}

void ArrayExpression::Bind(Binding& binding) {
    BindChildren(_expressions, binding);
    DetermineResultType();
}

// Returns the type to which every element can be converted implicitly, or null if there is none.
static const Type* FindCommonType(const Expressions& expressions) {
    const Type* common = nullptr;
    for (const Ref<Expression>& expression : expressions) {
        const Type* type = expression ? expression->ResultType() : nullptr;
        if (!type) return nullptr;
        if (!common || !CanConvertTo(*type, *common)) common = type;
    }
    const bool fitsAll = std::ranges::all_of(expressions, [&](const Ref<Expression>& expression) {
        return CanConvertTo(*expression->ResultType(), *common);
    });
    return fitsAll ? common : nullptr;
}

void ArrayExpression::DetermineResultType() {
    if (_expressions.empty()) throw InvalidOperationException("An array without elements has no type.");
    // If no array type is registered for the elements, the array holds them as Values.
    const Type* element = FindCommonType(_expressions);
    const Type* array = element ? Types::FindArray(*element) : nullptr;
    _resultType = array ? array : &TypeOf<Array<Value>>();
    _elementType = element ? element : &TypeOf<Object>();
    _conversions.clear();
    for (const Ref<Expression>& expression : _expressions)
        _conversions.push_back(element ? FindCast(*expression->ResultType(), *element) : TypeConversion());
}

ValueView ArrayExpression::EvaluateView(const Context& context, Value& scratch) const {
    if (!_resultType) RaiseUnbound(context, {});
    const ElementAccess& access = *_resultType->ValueStorage()->elements;
    const bool isBits = !access.first; // an Array<bool> stores bits, and these have no addresses
    Value array = _resultType->NewSized(isBits ? 0 : static_cast<int32_t>(_expressions.size()));
    void* address = Place(array).Address();
    for (size_t i = 0; i < _expressions.size(); ++i) {
        Value element = _expressions[i]->Evaluate(context);
        if (!element.IsEmpty()) element = _conversions[i].Convert(element); // null elements keep their default value
        if (isBits) {
            bool bit = !element.IsEmpty() && element.As<bool>();
            access.add(address, &bit, nullptr);
        } else if (!element.IsEmpty()) {
            access.element->write(static_cast<std::byte*>(access.first(address)) + i * access.element->size, element);
        }
    }
    scratch = std::move(array);
    return scratch;
}

} // namespace Qz::Express
