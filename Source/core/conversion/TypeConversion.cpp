#include "core/conversion/TypeConversion.h"

namespace Qz::Core::TypeExtensions {

void TypeConversion::CheckSource(const ValueView& value) const {
    if (source->IsHeldByRef() && value.IsEmpty()) return; // the operator decides what null converts to
    const Type& type = value.GetType();
    if (!type.IsA(*source) && type.UnderlyingType() != source) RaiseWrongType(type, *source);
}

Value TypeConversion::Convert(const ValueView& value) const {
    if (!number && !conversionOperator) return Value(value);
    CheckSource(value);
    if (!number) return conversionOperator->Convert(Value(value));
    alignas(16) std::byte converted[3 * 16]; // fits the largest result, a vector of three Decimals
    ConvertNumbers(value.Address(), converted);
    return Value(ValueView(*result, converted));
}

void TypeConversion::ConvertByOperator(const void* from, void* to) const {
    auto* converted = static_cast<std::byte*>(to);
    for (int32_t i = 0; i < components; ++i, converted += number->resultSize) {
        const Value component = components == 1 ? Value(from ? ValueView(*source, from) : ValueView())
                                                : source->Fields()[static_cast<size_t>(i)].Read({*source, from});
        number->convert(ValueView(conversionOperator->Convert(component)).Address(), converted);
    }
}

} // namespace Qz::Core::TypeExtensions
