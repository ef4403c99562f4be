#include "game/store/ShopStockQuantity.h"

#include "runtime/Exception.h"
#include "runtime/text/Format.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim::Store {

void ShopStockQuantity::Describe(DescriptionOf<ShopStockQuantity>& type) {
    using Self = ShopStockQuantity;
    type.Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, _amount)
    type.Property("IsInfinite", &Self::IsInfinite);
    type.Property("Amount", &Self::Amount);
}

int32_t ShopStockQuantity::Amount() const {
    if (IsInfinite()) throw InvalidOperationException("Attempt to read infinite allowance count");
    return _amount;
}

std::strong_ordering ShopStockQuantity::operator<=>(const ShopStockQuantity& other) const {
    if (IsInfinite() || other.IsInfinite()) return IsInfinite() <=> other.IsInfinite();
    return _amount <=> other._amount;
}

ShopStockQuantity ShopStockQuantity::operator+(const ShopStockQuantity& other) const {
    if (IsInfinite() || other.IsInfinite()) return Infinite;
    return ShopStockQuantity(static_cast<int32_t>(std::min<int64_t>(int64_t{_amount} + other._amount, INT32_MAX)));
}

ShopStockQuantity ShopStockQuantity::operator-(const ShopStockQuantity& other) const {
    if (IsInfinite() || other.IsInfinite()) return Infinite;
    return ShopStockQuantity(std::max(0, _amount - other._amount));
}

std::string ShopStockQuantity::ToString() const {
    return IsInfinite() ? "ShopStockQuantity:∞" : Format("ShopStockQuantity:{0}", _amount);
}

} // namespace Brackwen::Sim::Store
