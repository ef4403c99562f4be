#include "expressions/operators/Operand.h"

#include "expressions/nodes/CastOperator.h"
#include "expressions/nodes/InspectExpression.h"

namespace Qz::Express {

bool Operand::TrySetNode(const Ref<Expression>& node, const Type& type) {
    _source = Source::Node;
    _node = CastOperator::TryCast(node, type);
    if (!_node) return false;

    const Storage* storage = type.ValueStorage();
    if (!storage || !storage->isTrivial || storage->size > sizeof _constant || node->IsOptional()) return true;
    if (node->IsLiteral()) {
        _node->Compute({}, _constant);
        _source = Source::Constant;
    } else if (const Ref<InspectExpression> member = _node.As<InspectExpression>()) {
        if (const int32_t offset = member->OffsetInContext(); offset >= 0) {
            _offset = static_cast<uint32_t>(offset);
            _source = Source::Field;
        } else if (const Method* getter = member->GetterOfContext()) {
            _getter = getter;
            _source = Source::Getter;
        }
    }
    return true;
}

} // namespace Qz::Express
