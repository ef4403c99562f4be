#pragma once
// One side of an operator. It reads constants and members of the context without evaluating a node.
#include "expressions/nodes/Expression.h"
#include "runtime/types/Members.h"

namespace Qz::Express {

class Operand {
public:
    // Makes `node` the operand, converted to `type`. Returns false if there is no conversion.
    bool Use(const Ref<Expression>& node, const Type& type);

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

    Ref<Expression> _node; // the given node, with a conversion around it if need be
    Source _source = Source::Node;
    uint32_t _offset = 0;
    union {
        const Method* _getter;
        alignas(8) std::byte _constant[24];
    };
};

} // namespace Qz::Express
