#pragma once
// The context of a cost whose amount depends on the spendable that the player pays with. It adds the spendable to the
// cost's usual context.
//
//     auto context = WrappingSpendableContext<IShopContext>::ContextPool().Rent();
//     context->BaseContext = shop;
//     context->AllSpendables = spendables;
//     context->SpendableIndex = 0;
//     int32_t amount = expression->Evaluate(*context);             // "BaseContext.Level * (SpendableIndex + 1)"
#include "content/Names.h"
#include "core/scratch/SimplePool.h"
#include "core/utilities/ISpendable.h"
#include "runtime/types/Array.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim::Proto {

template<class TContext> class WrappingSpendableContext final : public Object {
public:
    using Pool = SimplePool<Ref<WrappingSpendableContext>>;

    static void Describe(DescriptionOf<WrappingSpendableContext>& type) {
        using Self = WrappingSpendableContext;
        type.Mark(Serialization::SerializedType());
        QZ_EACH(QZ_RECORD_FIELD, AllSpendables, SpendableIndex, BaseContext)
        type.Property("Spendable", &Self::Spendable);
    }

    // Contexts that were returned to the pool keep their SpendableIndex, so always set it after Rent().
    static Pool& ContextPool() {
        static Pool pool([] { return New<WrappingSpendableContext>(); }, {},
                         [](const Ref<WrappingSpendableContext>& context) {
                             context->AllSpendables.clear();
                             context->BaseContext = nullptr;
                         });
        return pool;
    }

    Ref<ISpendable> Spendable() const {
        const auto index = static_cast<size_t>(SpendableIndex);
        if (index >= AllSpendables.size()) throw IndexOutOfRangeException();
        return AllSpendables[index];
    }

    Array<Ref<ISpendable>> AllSpendables;
    int32_t SpendableIndex = 0; // the index of the spendable whose amount is evaluated
    Ref<TContext> BaseContext;
};

} // namespace Brackwen::Sim::Proto
