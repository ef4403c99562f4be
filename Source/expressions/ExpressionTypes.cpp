#include "expressions/ExpressionTypes.h"

#include "expressions/functions/JsonFunctions.h"
#include "expressions/functions/Math.h"
#include "expressions/functions/VectorExtensions.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "expressions/nodes/ArrayExpression.h"
#include "expressions/nodes/CastOperator.h"
#include "expressions/nodes/ContextExpressions.h"
#include "expressions/nodes/IndexExpression.h"
#include "expressions/nodes/InspectExpression.h"
#include "expressions/nodes/InvokeExpression.h"
#include "expressions/nodes/LiteralExpression.h"
#include "expressions/nodes/StringExpression.h"
#include "expressions/nodes/TernaryExpression.h"
#include "expressions/operators/BinaryOperator.h"
#include "expressions/operators/UnaryOperator.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Types.h"

namespace Qz::Express {

namespace {

using Core::Math::FixedPointNumber;

template<class... T> void Register() { Types::Register({&TypeOf<T>()...}); }

template<class... T> void RegisterLiterals() { Register<LiteralExpression<T>...>(); }

} // namespace

void RegisterExpressionTypes() {
    Register<InspectionTableRegistry, ContextExpression, GlobalContextExpression, StaticContextExpression,
             InspectExpression, IndexExpression, InvokeExpression, CastOperator, DelayedLiteralExpression,
             ArrayExpression, StringExpression, LocalizedStringExpression, TernaryExpression, OperatorNegation,
             OperatorLogicalNot>();
    Register<OperatorAdd, OperatorSubtract, OperatorMultiply, OperatorDivide, OperatorModulus, OperatorEqual,
             OperatorNotEqual, OperatorLessThan, OperatorLessThanOrEqual, OperatorGreaterThan,
             OperatorGreaterThanOrEqual, OperatorLogicalAnd, OperatorLogicalOr, OperatorNullCoalesce>();
    RegisterLiterals<bool, uint8_t, int8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t, float, double,
                     FixedPointNumber, TimeSpan, DateTime, std::string, Ref<Core::LocalizedString>, Value>();
    // The possible types of arrays in expressions.
    Register<Array<bool>, Array<int32_t>, Array<int64_t>, Array<float>, Array<double>, Array<FixedPointNumber>,
             Array<TimeSpan>, Array<DateTime>, Array<std::string>, Array<Ref<Core::LocalizedString>>, Array<Value>>();
    Register<GlobalContext::JsonFunctions, GlobalContext::Math, Core::Math::VectorExtensions>();
}

} // namespace Qz::Express
