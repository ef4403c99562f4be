#pragma once
// An operand of an operator. Constants and members of the context object are read directly, without evaluating a node.
#include "expressions/nodes/Expression.h"
#include "runtime/types/Members.h"

namespace Qz::Express {

class Operand {
public:
    // Sets the operand to the result of `node`, converted to `type`. Returns false if there is no conversion.
    bool TrySetNode(const Ref<Expression>& node, const Type& type);

    const Expression* Node() const noexcept { return _node.Get(); }

    template<class T> T Get(const Context& context) const {
        T value;
        if (_source == Source::Constant) {
            std::memcpy(&value, _constant, sizeof value);
        } else if (_source == Source::Node) {
            _node->Compute(context, &value);
        } else {
            void* object = const_cast<void*>(context.Self());
            if (!object) [[unlikely]]
                RaiseNullReference();
            if (_source == Source::Getter)
                _getter->compute(_getter->function, object, &value);
            else
                std::memcpy(&value, static_cast<const std::byte*>(object) + _offset, sizeof value);
        }
        return value;
    }

private:
    enum class Source : uint8_t { Node, Constant, Field, Getter };

    Ref<Expression> _node; // the given node, wrapped in a conversion if necessary
    Source _source = Source::Node;
    uint32_t _offset = 0;
    union {
        const Method* _getter;
        alignas(8) std::byte _constant[24];
    };
};

} // namespace Qz::Express
