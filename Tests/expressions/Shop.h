#pragma once
// The objects that the expressions in these tests read, and functions that compile such expressions.
#include "core/stats/PoolStat.h"
#include "core/vectors/Vector3.h"
#include "expressions/CompiledExpression.h"
#include "expressions/Compiler.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "runtime/types/Delegate.h"

#include <gmock/gmock.h>

namespace Game {

using namespace Qz;
using Core::Math::FixedPointNumber;

enum class Mood : int32_t { Calm, Angry = 2 };
void Describe(DescriptionOf<Mood>& type);

class Hat : public Object {
public:
    explicit Hat(std::string name = {}, int32_t price = 0) : Name(std::move(name)), Price(price) {}
    static void Describe(DescriptionOf<Hat>& type);
    int32_t Cost(int32_t count) const { return count * Price; }
    std::string Letter(int64_t index) const { return Name.substr(static_cast<size_t>(index), 1); }

    std::string Name;
    int32_t Price;
    Ref<Hat> Inner; // another hat inside this one; may be null
    Core::Math::Vector3<FixedPointNumber> Place{FixedPointNumber(1), FixedPointNumber(2), FixedPointNumber(3)};
};

// Expressions can also read interfaces. IShop is the second base class of Shop, and inherits a property.
struct INamed {
    virtual ~INamed() = default;
    virtual std::string Name() const = 0;
};
struct IShop : INamed {
    virtual int32_t Coins() const = 0;
    virtual const std::vector<Ref<Hat>>& Hats() const = 0;
    static void Describe(DescriptionOf<IShop>& type);
};
void Describe(DescriptionOf<INamed>& type);

class Shop : public Object, public IShop {
public:
    Shop();
    static void Describe(DescriptionOf<Shop>& type);

    std::string Name() const override { return "Top Hats"; }
    int32_t Coins() const override { return coins; }
    const std::vector<Ref<Hat>>& Hats() const override { return hats; }

    int32_t Sum(int32_t a, int32_t b) const { return a + b; }
    std::string Pick(int64_t number) const { return "long " + TextOf(number); }
    std::string Pick(double number) const { return "double " + TextOf(number); }
    std::string Pick(const Ref<Object>&) const { return "object"; }
    static int32_t Twice(int32_t number) { return 2 * number; }
    int32_t CallBack() const { return callBack ? callBack() : 0; }
    int32_t Fail() const { throw InvalidOperationException("closed"); }

    int32_t coins = 90;
    int32_t hp = 5;
    uint8_t level = 200;
    FixedPointNumber Rate = FixedPointNumber::OneHalf;
    Mood Temper = Mood::Angry;
    std::optional<int32_t> Limit;
    std::vector<Ref<Hat>> hats;
    Ref<Hat> Best;
    Ref<Hat> Missing;
    Dictionary<std::string, int32_t> Stock{{"bowler", 3}};
    Dictionary<int64_t, std::string> Names{{7, "seven"}};
    Dictionary<Ref<Hat>, int32_t> Ratings;
    JsonObject Data;
    Delegate<int32_t(int32_t)> Tax;
    Ref<Core::Math::IPoolStat> Mana;
    std::function<int32_t()> callBack;
};

// Returns a registry with the default global contexts and others, given as JSON: {"type": …, "quickPath": …}.
Ref<Express::InspectionTableRegistry> MakeRegistry(std::initializer_list<const char*> moreContexts = {});
Ref<Express::Compiler> MakeCompiler(const Ref<Express::InspectionTableRegistry>& registry);

// Compiles an expression. Errors in `text` fail the test.
template<class TContext, class TResult>
Ref<Express::CompiledExpression<TContext, TResult>> Compile(std::string_view text) {
    const Ref<Express::Compiler> compiler = MakeCompiler(MakeRegistry());
    auto expression = compiler->Generate<TContext, TResult>(text);
    EXPECT_THAT(compiler->Diagnostics().Errors(), testing::IsEmpty()) << text;
    return expression;
}

} // namespace Game
