#pragma once
// Adapters that implement ISpendable and ICreditable with functions, for resources whose class doesn't implement them.
//
//     Ref<SpendableAdapter> tickets = New<SpendableAdapter>();
//     tickets->CanSpendDelegate = [drawer](int32_t amount) { return drawer->Tickets() >= amount; };
//     tickets->SpendDelegate = [drawer](int32_t amount) { drawer->Take(amount); };
//
// All of the functions are optional: without them, an adapter has an amount of 0 and does nothing.
#include "core/utilities/ISpendable.h"
#include "runtime/objects/Ref.h"

#include <functional>

namespace Qz::Core {

class SpendableAdapter : public Object, public ISpendable {
public:
    std::string GetName() const override;
    int32_t GetProtoId() const override { return GetProtoIdDelegate ? GetProtoIdDelegate() : -1; }
    int32_t GetAmount() const override { return GetAmountDelegate ? GetAmountDelegate() : 0; }
    bool CanSpend(int32_t amount) const override { return CanSpendDelegate && CanSpendDelegate(amount); }
    void Spend(int32_t amount) override {
        if (SpendDelegate) SpendDelegate(amount);
    }

    std::function<std::string()> GetNameDelegate;
    std::function<int32_t()> GetProtoIdDelegate;
    std::function<int32_t()> GetAmountDelegate;
    std::function<bool(int32_t)> CanSpendDelegate;
    std::function<void(int32_t)> SpendDelegate;
};

class CreditableAdapter : public Object, public ICreditable {
public:
    std::string GetName() const override;
    void Credit(int32_t amount) override {
        if (CreditDelegate) CreditDelegate(amount);
    }

    std::function<std::string()> GetNameDelegate;
    std::function<void(int32_t)> CreditDelegate;
};

} // namespace Qz::Core
