#pragma once
// The types of a shop in four successive builds. All are described in the namespace Shop, so the serializer treats them
// as versions of the same types.
#include "runtime/collections/Dictionary.h"
#include "runtime/types/Array.h"
#include "serialization/Markup.h"

template<class T> void DescribeShop(Qz::DescriptionOf<T>& type) {
    type.Namespace("Shop").Mark(Qz::Serialization::SerializedType());
    if constexpr (std::derived_from<T, Qz::Object>) type.template Constructor<>();
    if constexpr (requires { typename T::Base; }) type.template Base<typename T::Base>();
}
#define SHOP(TYPE, ...)                                                                                                \
    static void Describe(::Qz::DescriptionOf<TYPE>& type) {                                                            \
        using Self = TYPE;                                                                                             \
        DescribeShop(type);                                                                                            \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
#define SHOP_ENUMERATION(TYPE, ...)                                                                                    \
    inline void Describe(::Qz::DescriptionOf<TYPE>& type) {                                                            \
        using Self = TYPE;                                                                                             \
        type.Namespace("Shop");                                                                                        \
        if (sizeof(TYPE) == 1) type.Flags();                                                                           \
        QZ_EACH(QZ_ENUMERATOR, __VA_ARGS__)                                                                            \
    }

namespace First {

using namespace Qz;

enum class Metal { Tin, Gold, Iron };
SHOP_ENUMERATION(Metal, Tin, Gold, Iron)
enum class Marks : uint8_t { Scratched = 1, Signed = 2, Wet = 4 };
SHOP_ENUMERATION(Marks, Scratched, Signed, Wet)

struct Coin {
    int32_t worth = 0;
    Metal metal{};
    SHOP(Coin, worth, metal)
};
template<class T> struct Shelf {
    T first{};
    std::vector<T> others;
    std::optional<T> gift;
    SHOP(Shelf, first, others, gift)
};
struct Pouch : Object {
    std::string color;
    WeakRef<Object> owner;
    SHOP(Pouch, color, owner)
};
struct Person : Object {
    int32_t id = 0;
    SHOP(Person, id)
};
struct Merchant : Person {
    using Base = Person;
    int32_t id = 0, level = 0, lost = 0;
    Marks marks{};
    std::vector<Coin> coins;
    Dictionary<std::string, int32_t> prices;
    Dictionary<Metal, int32_t> stock;
    Ref<Pouch> pouch;
    Ref<Object> spare;
    Shelf<Coin> shelf;
    std::optional<Coin> best;
    SHOP(Merchant, id, level, lost, marks, coins, prices, stock, pouch, spare, shelf, best)
};

} // namespace First

namespace Second {

using namespace Qz;
using First::Marks, First::Person, First::Pouch, First::Shelf;

enum class Metal { Gold, Tin, Iron };
SHOP_ENUMERATION(Metal, Gold, Tin, Iron)

struct Coin {
    int32_t worth = 0;
    Metal metal{};
    bool isFake = true;
    SHOP(Coin, worth, metal, isFake)
};
struct Merchant : Person {
    using Base = Person;
    int32_t id = 0, mood = 7;
    int64_t level = 0;
    Marks marks{};
    std::vector<Coin> coins;
    Dictionary<std::string, int32_t> prices;
    Dictionary<Metal, int32_t> stock;
    Ref<Pouch> pouch;
    Ref<Object> spare;
    Shelf<Coin> shelf;
    std::optional<Coin> best;
    SHOP(Merchant, id, level, mood, marks, coins, prices, stock, pouch, spare, shelf, best)
};

} // namespace Second

namespace Third {

using namespace Qz;
using First::Person, First::Pouch, First::Shelf, Second::Coin, Second::Metal;

enum class Marks : uint8_t { Signed = 1, Scratched = 4 };
SHOP_ENUMERATION(Marks, Signed, Scratched)

struct Merchant : Person {
    using Base = Person;
    int32_t id = 0, mood = 8, lost = 3;
    int64_t level = 0;
    Marks marks{};
    std::vector<Coin> coins;
    Dictionary<std::string, int32_t> prices;
    Dictionary<Metal, int32_t> stock;
    Ref<Pouch> pouch;
    Ref<Object> spare;
    Shelf<Coin> shelf;
    std::optional<Coin> best;
    SHOP(Merchant, id, level, mood, lost, marks, coins, prices, stock, pouch, spare, shelf, best)
};

} // namespace Third

namespace Shop {

using namespace Qz;
using First::Person;

enum class Metal { Silver, Gold, Tin };
SHOP_ENUMERATION(Metal, Silver, Gold, Tin)
enum class Marks : uint8_t { New = 1, Scratched = 2, Signed = 4 };
SHOP_ENUMERATION(Marks, New, Scratched, Signed)

struct Coin {
    double worth = 0;
    Metal metal{};
    bool isFake = false;
    SHOP(Coin, worth, metal, isFake)
};
template<class T> struct Shelf {
    T first{}, last{};
    Array<T> others;
    std::optional<T> gift;
    SHOP(Shelf, first, last, others, gift)
};
struct Bag : Object { // called Pouch in the earlier builds
    std::string color;
    WeakRef<Object> owner;
    int32_t size = 5;
    SHOP(Bag, color, owner, size)
};
struct Merchant : Person {
    using Base = Person;
    int32_t id = 0, mood = 0, lost = 0, added = 9;
    int64_t level = 0;
    Marks marks{};
    std::vector<Coin> coins;
    Dictionary<std::string, int64_t> prices;
    Dictionary<Metal, int32_t> stock;
    Ref<Bag> pouch;
    WeakRef<Object> spare;
    Shelf<Coin> shelf;
    std::optional<Coin> best;
    SHOP(Merchant, id, level, mood, lost, added, marks, coins, prices, stock, pouch, spare, shelf, best)
};

} // namespace Shop
