#pragma once
// Interfaces of balances from which costs can be paid, and to which rewards can be credited.
//
//     if (coins.CanSpend(price)) coins.Spend(price);      // Spend doesn't check the balance
#include <cstdint>
#include <string>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::Core {

class ISpendable {
public:
    virtual ~ISpendable() = default;
    static void Describe(DescriptionOf<ISpendable>& type);
    virtual std::string GetName() const = 0;
    virtual int32_t GetProtoId() const = 0;
    virtual int32_t GetAmount() const = 0;
    virtual bool CanSpend(int32_t amount) const = 0;
    virtual void Spend(int32_t amount) = 0;
};

class ICreditable {
public:
    virtual ~ICreditable() = default;
    static void Describe(DescriptionOf<ICreditable>& type);
    virtual std::string GetName() const = 0;
    virtual void Credit(int32_t amount) = 0;
};

} // namespace Qz::Core
