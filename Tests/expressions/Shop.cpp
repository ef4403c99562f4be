#include "expressions/Shop.h"

#include "expressions/ExpressionTypes.h"
#include "expressions/grammar/GrammarSyntaxParser.h"
#include "runtime/types/Types.h"
#include "serialization/Markup.h"

namespace Game {

QZ_ENUMERATION(Mood, Calm, Angry)

void Hat::Describe(DescriptionOf<Hat>& type) {
    type.Constructor<>();
    type.Field("Name", &Hat::Name);
    type.Field("Price", &Hat::Price);
    type.Field("Place", &Hat::Place);
    type.Field("Inner", &Hat::Inner);
    type.Method("Cost", &Hat::Cost);
    type.Property("Letters", &Hat::Letter);
}

void Describe(DescriptionOf<INamed>& type) { type.Property("Name", &INamed::Name); }

void IShop::Describe(DescriptionOf<IShop>& type) {
    type.Implements<INamed>();
    type.Property("Coins", &IShop::Coins);
    type.Property("Hats", &IShop::Hats);
}

void Shop::Describe(DescriptionOf<Shop>& type) {
    // Shop must be a serialized type, because its name is part of the names of serialized types such as
    // CompiledExpression<Shop, int32_t>.
    type.Implements<IShop>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("coins", &Shop::coins);
    type.Field("hp", &Shop::hp);
    type.Field("level", &Shop::level);
    type.Field("Rate", &Shop::Rate);
    type.Field("Temper", &Shop::Temper);
    type.Field("Limit", &Shop::Limit);
    type.Field("Best", &Shop::Best);
    type.Field("Missing", &Shop::Missing);
    type.Field("Stock", &Shop::Stock);
    type.Field("Names", &Shop::Names);
    type.Field("Ratings", &Shop::Ratings);
    type.Field("Data", &Shop::Data);
    type.Field("Tax", &Shop::Tax);
    type.Field("Mana", &Shop::Mana);
    type.Method("Sum", &Shop::Sum);
    type.Method("Pick", static_cast<std::string (Shop::*)(int64_t) const>(&Shop::Pick));
    type.Method("Pick", static_cast<std::string (Shop::*)(double) const>(&Shop::Pick));
    type.Method("Pick", static_cast<std::string (Shop::*)(const Ref<Object>&) const>(&Shop::Pick));
    type.Method("Twice", &Shop::Twice);
    type.Method("Fail", &Shop::Fail);
    type.Method("CallBack", &Shop::CallBack);
}

Shop::Shop() {
    hats = {New<Hat>("bowler", 10), New<Hat>("beret", 20)};
    Best = hats[1];
    Best->Inner = hats[0];
    Ratings.Add(Best, 9);
    Data.Set("count", 3);
    Data.Set("rate", "0.25");
    Data.Set("inner", JsonObject{{"list", JsonArray{1, "7", 2.5}}});
    Tax = [](int32_t price) { return price / 10; };
    static constexpr Core::Math::EAccumulatorOp cOps[] = {Core::Math::EAccumulatorOp::Add};
    Mana = New<Core::Math::IPoolStat>(0, 100, 40, cOps);
}

Ref<Express::InspectionTableRegistry> MakeRegistry(std::initializer_list<const char*> moreContexts) {
    Express::RegisterExpressionTypes();
    Types::Register("Game", {&TypeOf<Shop>(), &TypeOf<IShop>(), &TypeOf<Mood>()});
    std::vector<Ref<Core::Config::QzConfig>> contexts;
    const auto add = [&](const char* json) { contexts.push_back(Core::Config::QzConfig::CreateFromJson(json)); };
    add(R"({"type": "Qz.Express.GlobalContext.Json"})");
    add(R"({"type": "Qz.Express.GlobalContext.Math"})");
    add(R"({"type": "Qz.Core.Math.VectorExtensions"})");
    for (const char* context : moreContexts) add(context);
    return New<Express::InspectionTableRegistry>(New<Express::ContextResolver>(), contexts);
}

Ref<Express::Compiler> MakeCompiler(const Ref<Express::InspectionTableRegistry>& registry) {
    Ref<Express::EnumRegistry> enums = New<Express::EnumRegistry>();
    const std::string libraries[] = {"Game"};
    enums->Initialize(libraries);
    return Brackwen::Sim::QzExpressCompiler::CreateExpressCompiler(nullptr, registry, enums);
}

} // namespace Game
