#pragma once
// Helpers for the files that define the tables of operations.
#include "expressions/operators/Operand.h"
#include "expressions/operators/Operation.h"

namespace Qz::Express {

template<class F, class L, class R>
void ComputeOperation(const Operand& left, const Operand& right, const Context& context, void* result) {
    const L a = left.Get<L>(context);
    const R b = right.Get<R>(context);
    const auto computed = F()(a, b);
    std::memcpy(result, &computed, sizeof computed);
}

template<class F, class L, class R> constexpr Operation MakeComputed() {
    using Result = std::invoke_result_t<F, const L&, const R&>;
    return {&TypeOf<L>(), &TypeOf<R>(), &TypeOf<Result>(), &ComputeOperation<F, L, R>};
}

const Operation* FindNumberOperation(Operator op, const Type& left, const Type& right);
bool IsNumber(const Type& type);

} // namespace Qz::Express
