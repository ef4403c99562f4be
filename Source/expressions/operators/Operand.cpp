#include "expressions/operators/Operand.h"

#include "expressions/nodes/CastOperator.h"
#include "expressions/nodes/InspectExpression.h"

namespace Qz::Express {

bool Operand::Use(const Ref<Expression>& node, const Type& type) {
    _source = Source::Node;
    _node = CastOperator::TryCast(node, type);
    if (!_node) return false;

    const Storage* storage = type.ValueStorage();
    if (!storage || !storage->isTrivial || storage->size > sizeof _constant || node->IsOptional()) return true;
    if (node->IsLiteral()) {
        _node->Compute({}, _constant);
        _source = Source::Constant;
    } else if (const Ref<InspectExpression> member = _node.As<InspectExpression>()) {
        const int32_t offset = member->OffsetInContext();
        if (offset < 0) return true;
        _offset = static_cast<uint32_t>(offset);
        _source = Source::Field;
    }
    return true;
}

} // namespace Qz::Express
