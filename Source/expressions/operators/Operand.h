#pragma once
// One side of an operator, as the operator reads it: constants and plain fields of the context without asking a node.
#include "expressions/nodes/Expression.h"

namespace Qz::Express {

class Operand {
public:
    // Reads `node` as a `type`. False if it can't be made one.
    bool Use(const Ref<Expression>& node, const Type& type);

    const Expression* Node() const noexcept { return _node.Get(); }

    template<class T> T Get(const ValueView& context) const {
        T value;
        if (_source == Source::Constant) {
            std::memcpy(&value, _constant, sizeof value);
        } else if (_source == Source::Field) {
            const auto* object = static_cast<const std::byte*>(context.Address());
            if (!object) [[unlikely]]
                RaiseNullReference();
            std::memcpy(&value, object + _offset, sizeof value);
        } else {
            _node->Compute(context, &value);
        }
        return value;
    }

private:
    enum class Source : uint8_t { Node, Constant, Field };

    Ref<Expression> _node; // with a conversion around it if need be
    Source _source = Source::Node;
    uint32_t _offset = 0;
    alignas(8) std::byte _constant[24];
};

} // namespace Qz::Express
