#pragma once
// The quantity of an item that a player may buy. It can be infinite.
//
//     ShopStockQuantity left = allowance - ShopStockQuantity(bought);       // never below 0
//     if (!left.IsInfinite()) label->_text = Format("{0} left", left.Amount());
#include "content/Names.h"

#include <compare>
#include <string>

namespace Brackwen::Sim::Store {

class ShopStockQuantity {
public:
    static constexpr int32_t cInfiniteMagicNumber = -1;
    static const ShopStockQuantity Infinite, Zero;

    constexpr ShopStockQuantity() = default;
    explicit constexpr ShopStockQuantity(int32_t amount) : _amount(amount) {}
    static void Describe(DescriptionOf<ShopStockQuantity>& type);

    constexpr bool IsInfinite() const noexcept { return _amount == cInfiniteMagicNumber; }
    int32_t Amount() const; // throws InvalidOperationException if infinite

    // Infinite is greater than any other quantity.
    bool operator==(const ShopStockQuantity&) const = default;
    std::strong_ordering operator<=>(const ShopStockQuantity& other) const;
    ShopStockQuantity operator+(const ShopStockQuantity& other) const;
    ShopStockQuantity operator-(const ShopStockQuantity& other) const;
    std::string ToString() const;

private:
    int32_t _amount = 0;
};

inline constexpr ShopStockQuantity ShopStockQuantity::Infinite{cInfiniteMagicNumber};
inline constexpr ShopStockQuantity ShopStockQuantity::Zero{0};

} // namespace Brackwen::Sim::Store
