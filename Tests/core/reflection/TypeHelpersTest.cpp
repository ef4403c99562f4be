#include "core/reflection/TypeHelpers.h"
#include "core/reflection/GenericMethods.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/types/Array.h"
#include "runtime/types/Types.h"

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::TypeExtensions;

namespace Bazaar {

struct Coins {
    int32_t count = 0;
    static void Describe(DescriptionOf<Coins>& type) {
        type.Field("count", &Coins::count);
        type.Implicit([](int32_t number) { return Coins{number}; });
        type.Explicit([](Coins coins) { return std::to_string(coins.count); });
    }
};

class Goods : public Object {
public:
    static void Describe(DescriptionOf<Goods>& type) {
        type.Implicit([](const Ref<Goods>&) { return Coins{7}; });
        type.Implicit([](const Ref<Goods>&) { return 7.5; });
    }
};
class Fruit : public Goods {
public:
    static void Describe(DescriptionOf<Fruit>& type) { type.Base<Goods>(); }
};

template<class T> struct IStock {
    virtual ~IStock() = default;
    virtual T First() const = 0;
};
template<class T> class Shelf : public Object, public IStock<T> {
public:
    explicit Shelf(T item) : _item(std::move(item)) {}
    T First() const override { return _item; }
    static void Describe(DescriptionOf<Shelf>& type) { type.template Implements<IStock<T>>(); }

private:
    T _item;
};
class FruitShelf : public Shelf<Ref<Fruit>> {
public:
    using Shelf::Shelf;
    static void Describe(DescriptionOf<FruitShelf>& type) { type.Base<Shelf<Ref<Fruit>>>(); }
};

class Market : public Object {
public:
    std::string Pay(Coins coins, int64_t times) { return std::to_string(coins.count * times); }
    static std::string Take(const Ref<Object>&) { return "object"; }
    static std::string TakeGoods(const Ref<Goods>&) { return "goods"; }
    static std::string TakeNumber(double) { return "double"; }
    static std::string TakeWhole(int64_t) { return "whole"; }

    static void Describe(DescriptionOf<Market>& type) {
        type.Method("Pay", &Market::Pay).Defaults({int64_t{1}});
        type.Method("Take", &Market::Take);
        type.Method("Take", &Market::TakeGoods);
        type.Method("Take", &Market::TakeNumber);
        type.Method("Take", &Market::TakeWhole);
        type.Method("Mix", [](int32_t, int64_t) {});
        type.Method("Mix", [](int64_t, int32_t) {});
        type.Method("Split", [](int32_t&) {});

        auto shelf = [](const Value& shelf) { return shelf; };
        auto both = [](const Value& first, const Value&) { return first; };
        type.Method("First", shelf).Generic<Param<0>(Ref<Shelf<Param<0>>>)>().Mark(ExtensionMethod{});
        type.Method("Second", shelf).Generic<Param<0>(Ref<IStock<Param<0>>>)>();
        type.Method("All", shelf).Generic<std::vector<Param<0>>(Ref<IStock<Param<0>>>)>();
        type.Method("Find", both).Generic<Param<0>(std::vector<Param<0>>, Param<0>)>();
        type.Method("Order", both).Generic<int32_t(Param<0>, int64_t)>();
        type.Method("Order", both).Generic<bool(Param<0>, int32_t)>();
        type.Method("Weigh", [](const Ref<Fruit>&) { return true; });
        type.Method("Weigh", [](const Ref<Goods>&) { return 1; }).Mark(ExtensionMethod{});
    }
};

} // namespace Bazaar
using namespace Bazaar;

TEST(TypeHelpers, DistinguishImplicitAndExplicitConversions) {
    struct Case {
        const Type& source;
        const Type& result;
        bool isImplicit;
        bool isPossible;
    } cases[] = {
        {TypeOf<int32_t>(), TypeOf<int64_t>(), true, true},     {TypeOf<int64_t>(), TypeOf<int32_t>(), false, true},
        {TypeOf<char16_t>(), TypeOf<uint16_t>(), true, true},   {TypeOf<int8_t>(), TypeOf<uint16_t>(), false, true},
        {TypeOf<uint64_t>(), TypeOf<float>(), true, true},      {TypeOf<double>(), TypeOf<float>(), false, true},
        {TypeOf<bool>(), TypeOf<int32_t>(), false, true},       {TypeOf<Fruit>(), TypeOf<Goods>(), true, true},
        {TypeOf<Goods>(), TypeOf<Fruit>(), false, false},       {TypeOf<int32_t>(), TypeOf<Object>(), true, true},
        {TypeOf<int32_t>(), TypeOf<Coins>(), true, true},       // conversion declared by Coins
        {TypeOf<Goods>(), TypeOf<Coins>(), true, true},         // conversion declared by Goods
        {TypeOf<Goods>(), TypeOf<double>(), true, true},        // another conversion declared by Goods
        {TypeOf<Coins>(), TypeOf<std::string>(), false, true},  //
        {TypeOf<std::string>(), TypeOf<Coins>(), false, false}, //
    };
    for (const Case& c : cases) {
        const std::string what = c.source.FullName() + " to " + c.result.FullName();
        EXPECT_EQ(TypeHelpers::CanConvertTo(&c.source, &c.result), c.isImplicit) << what;
        EXPECT_EQ(TypeHelpers::CanConvertTo(&c.source, &c.result, ReturnTypeMatch::Exact, true), c.isPossible) << what;
    }
    EXPECT_FALSE(TypeHelpers::CanConvertTo(nullptr, &TypeOf<Object>()));
    EXPECT_FALSE(TypeHelpers::CanConvertTo(&TypeOf<Goods>(), &TypeOf<Param<0>>(), ReturnTypeMatch::Assignable));

    EXPECT_TRUE(TypeHelpers::IsAssignableFrom(TypeOf<std::string>(), Value()));
    EXPECT_FALSE(TypeHelpers::IsAssignableFrom(TypeOf<int32_t>(), Value()));
    EXPECT_TRUE(TypeHelpers::IsAssignableFromNull(StorageOf<std::optional<int32_t>>::cStorage));
}

TEST(Methods, AreFoundByArgumentTypesAndConvertArguments) {
    auto take = [](const Type& given) {
        const Type* arguments[] = {&given};
        return FindMethod(TypeOf<Market>(), "Take", arguments);
    };
    const std::pair<const Type&, Value> cases[] = {{TypeOf<Fruit>(), "goods"},
                                                   {TypeOf<Shelf<int32_t>>(), "object"},
                                                   {TypeOf<int32_t>(), "whole"},
                                                   {TypeOf<float>(), "double"}};
    for (const auto& [given, expected] : cases)
        EXPECT_EQ(InvokeWith(*take(given), {}, given.IsHeldByRef() ? Value() : given.Zero()), expected);
    const Type* numbers[] = {&TypeOf<int32_t>(), &TypeOf<int32_t>()};
    const Method* mix = TypeOf<Market>().FindMethod("Mix");
    EXPECT_EQ(FindMethod(TypeOf<Market>(), "Mix", numbers), mix); // the first of two equally good matches
    EXPECT_EQ(FindConcreteMethod(TypeOf<Market>(), "Mix", numbers).method, mix);
    EXPECT_EQ(FindMethod(TypeOf<Market>(), "Split", {numbers, 1}), nullptr); // Split takes its argument by reference

    // Arguments are converted by an operator of the parameter's type or of their own type, or to a wider number type.
    Value market = New<Market>();
    const Method* pay = TypeOf<Market>().FindMethod("Pay");
    EXPECT_EQ(InvokeWith(*pay, market, 5), Value("5"));
    EXPECT_EQ(InvokeWith(*pay, market, New<Goods>(), 2), Value("14"));
    EXPECT_THROW(InvokeWith(*pay, market, "5"), InvalidCastException);

    EXPECT_EQ((QzGetMethod<std::string(Coins, int64_t)>(TypeOf<Market>(), "Pay")), pay);
    EXPECT_EQ((QzGetMethod<std::string(Coins, int32_t)>(TypeOf<Market>(), "Pay")), nullptr);
}

TEST(GenericMethods, DeduceTheirTypesFromTheArguments) {
    Types::Register({&TypeOf<FruitShelf>(), &TypeOf<std::vector<Ref<Fruit>>>()});
    const Type& list = TypeOf<std::vector<int32_t>>();
    struct Case {
        const char* name;
        std::vector<const Type*> arguments;
        const Type* result;
    } cases[] = {
        {"First", {&TypeOf<Shelf<int32_t>>()}, &TypeOf<int32_t>()},
        {"First", {&TypeOf<FruitShelf>()}, &TypeOf<Fruit>()},  // deduced from the base class
        {"Second", {&TypeOf<FruitShelf>()}, &TypeOf<Fruit>()}, // deduced from an interface of the base class
        {"All", {&TypeOf<FruitShelf>()}, &TypeOf<std::vector<Ref<Fruit>>>()},
        {"First", {&TypeOf<Fruit>()}, nullptr},
        {"Find", {&list, &TypeOf<int32_t>()}, &TypeOf<int32_t>()},
        {"Find", {&list, &TypeOf<std::string>()}, nullptr},
        {"Order", {&TypeOf<Fruit>(), &TypeOf<int32_t>()}, &TypeOf<bool>()},    // exact match
        {"Order", {&TypeOf<Fruit>(), &TypeOf<int16_t>()}, &TypeOf<int32_t>()}, // first overload that accepts int16_t
        {"Pay", {&TypeOf<Coins>(), &TypeOf<int64_t>()}, nullptr},              // not generic
    };
    for (const Case& c : cases)
        EXPECT_EQ(GetGenericMethod(TypeOf<Market>(), c.name, c.arguments).result, c.result) << c.name;
    EXPECT_EQ(FindConcreteMethod(TypeOf<Market>(), "First", cases[1].arguments).result, &TypeOf<Fruit>());

    const Type& market = TypeOf<Market>();
    EXPECT_EQ(GetExtensionsMethod(TypeOf<FruitShelf>(), market, "First").result, &TypeOf<Fruit>());
    EXPECT_EQ(GetExtensionsMethod(TypeOf<Fruit>(), market, "Weigh").result, &TypeOf<int32_t>());
    EXPECT_EQ(GetExtensionsMethod(TypeOf<FruitShelf>(), market, "Second").method, nullptr); // not an ExtensionMethod
}
