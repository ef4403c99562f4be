#include "expressions/Shop.h"
#include "expressions/grammar/GrammarSyntaxParser.h"
#include "expressions/nodes/ContextExpressions.h"
#include "expressions/nodes/InspectExpression.h"
#include "expressions/operators/BinaryOperator.h"
#include "serialization/SerializationUtil.h"

#include <thread>

using namespace Game;
using namespace Qz::Express;
using Serialization::SerializationUtil::DeserializeFromBase64;
using Serialization::SerializationUtil::SerializeToBase64;

namespace {

TEST(CompiledExpression, ConvertsItsResultAndThrowsForNull) {
    const Ref<Shop> shop = New<Shop>();
    EXPECT_EQ((Compile<Shop, int32_t>("Rate * 5")->Evaluate(shop)), 2); // rounded down
    EXPECT_EQ((Compile<Shop, FixedPointNumber>("level")->Evaluate(shop)), 200);
    EXPECT_EQ((Compile<Shop, std::string>("^a {hp}^")->Evaluate(shop)), "a 5");
    EXPECT_EQ((Compile<Shop, Ref<Hat>>("Missing")->Evaluate(shop)), nullptr);

    const auto price = Compile<Shop, int32_t>("Missing.Price");
    int32_t result = 7;
    EXPECT_THROW(price->Evaluate(shop), NullReferenceException);
    EXPECT_FALSE(price->TryEvaluate(shop, result));
    EXPECT_EQ(result, 0);
    EXPECT_EQ(price->EvaluateOrDefault(shop, 9), 9);
    EXPECT_THROW(price->Evaluate(nullptr), NullReferenceException);
    EXPECT_THROW((Compile<Shop, bool>("hp > 3")->Evaluate(nullptr)), NullReferenceException);
}

TEST(CompiledExpression, TryGetLiteralValueNeedsTheExactType) {
    int32_t result = 0;
    const auto five = CompiledExpression<Shop, int32_t>::FromValue(5);
    EXPECT_TRUE(five->Compiled() && five->TryGetLiteralValue(result));
    EXPECT_EQ(five->Evaluate(nullptr), result);
    FixedPointNumber converted;
    EXPECT_FALSE((Compile<Shop, FixedPointNumber>("5")->TryGetLiteralValue(converted)));
}

// IShop is the second base class of Shop and Stall, and inherits a property.
TEST(CompiledExpression, ReadsMembersThroughInterfaces) {
    struct Stall : Object, IShop {
        std::string Name() const override { return "Stall"; }
        int32_t Coins() const override { return 1; }
        const std::vector<Ref<Hat>>& Hats() const override { return hats; }
        std::vector<Ref<Hat>> hats;
    };
    const auto expression = Compile<IShop, std::string>("Name + (Coins * 2 + Hats.Count)");
    const Ref<IShop> shops[] = {New<Shop>(), New<Stall>()};
    for (int32_t i = 0; i < 4; ++i) EXPECT_EQ(expression->Evaluate(shops[i % 2]), i % 2 ? "Stall2" : "Top Hats182");
}

TEST(CompiledExpression, CanBeEvaluatedRecursivelyAndByManyThreads) {
    const auto expression = Compile<Shop, int32_t>("Sum(hp, CallBack()) + Sum(1, hp)");
    const Ref<Shop> shop = New<Shop>();
    shop->callBack = [&] { return --shop->hp > 0 ? expression->Evaluate(shop) : 0; };
    // Each evaluation reads hp, then CallBack() decrements hp and evaluates the expression again. `Sum(1, hp)` is
    // evaluated last, when hp is already 0.
    EXPECT_EQ(expression->Evaluate(shop), 5 + 4 + 3 + 2 + 1 + 5 * 1);

    std::vector<std::thread> threads;
    std::atomic<int32_t> wrong = 0;
    for (int32_t i = 0; i < 4; ++i)
        threads.emplace_back([&, i] {
            const Ref<Shop> own = New<Shop>();
            own->hp = i;
            for (int32_t round = 0; round < 1000; ++round) wrong += expression->Evaluate(own) != 2 * i + 1;
        });
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(wrong, 0);
}

TEST(CompiledExpression, IsCollectedByNewExpressions) {
    NewExpressions made;
    const auto kept = CompiledExpression<Shop, bool>::FromValue(true);
    CompiledExpression<Shop, bool>::FromValue(false);
    EXPECT_THAT(made.Take(), testing::ElementsAre(Ref<ICompiledExpression>(kept)));
}

// A hat that an expression refers to by its path in the content, such as hats.top. All other paths are invalid.
class HatLiteral : public Object, public IDelayedLiteralProvider {
public:
    explicit HatLiteral(std::string path) : path(std::move(path)) {}
    bool IsRuntimeOnly() const override { return true; }
    Value GetValue() const override { return path == "hats.lost" ? Value() : Value(New<Hat>(path, 7)); }
    const Type* ValueType() const override { return path.starts_with("hats.") ? &TypeOf<Hat>() : nullptr; }
    std::string ToString() const override { return path; }
    std::string path;
};
class HatLiterals : public Object, public Brackwen::Sim::QzExpressCompiler::IDelayedProtoLiteralFactory {
public:
    bool TryResolveDelayedProtoLiteral(const std::string& path, Ref<IDelayedLiteralProvider>& provider) override {
        provider = New<HatLiteral>(path);
        return true;
    }
};

TEST(CompiledExpression, CanReferToContentByPath) {
    const Ref<Compiler> compiler =
        Brackwen::Sim::QzExpressCompiler::CreateExpressCompiler(New<HatLiterals>(), MakeRegistry(), nullptr);
    EXPECT_EQ((compiler->Generate<Shop, int32_t>("@p{ hats.top }.Price + 1")->Evaluate(nullptr)), 8);
    EXPECT_EQ((compiler->Generate<Shop, Ref<Hat>>("@p{hats.lost}")->Evaluate(nullptr)), nullptr);
    compiler->Generate<Shop, Ref<Hat>>("@p{coats.red}");
    EXPECT_THAT(compiler->Diagnostics().Errors(), testing::ElementsAre("DelayedLiteral: coats.red literal not valid"));
}

// Serializes and deserializes a value, as if it had been loaded from a content file.
template<class T> T Reload(const T& value) { return DeserializeFromBase64<T>(SerializeToBase64(value), true); }

TEST(StoredExpression, KeepsItsResultWhenAPatchExtendsItsTables) {
    Ref<InspectionTableRegistry> registry = MakeRegistry();
    auto first = MakeCompiler(registry)->Generate<Shop, int32_t>("coins - hp");
    registry->PrepareToSerialize();
    registry = Reload(registry);
    first = Reload(first); // its members aren't bound until the patch has been compiled

    const auto patch = MakeCompiler(registry)->Generate<Shop, int32_t>("level + hp + coins");
    const Ref<Shop> shop = New<Shop>();
    first->PostDeserializeRoot(*registry);
    EXPECT_EQ(first->Evaluate(shop), 85);
    patch->PostDeserializeRoot(*registry);
    EXPECT_EQ(patch->Evaluate(shop), 295);
}

// Binds and evaluates an expression tree that may come from a damaged or outdated file. Returns the result, or the
// exception's message.
std::string ResultOrError(const Ref<Expression>& root, const InspectionTableRegistry& registry) {
    Binding binding(registry, TypeOf<Shop>());
    const Ref<Shop> shop = New<Shop>();
    try {
        root->CompileRuntime(binding);
    } catch (const Exception& failure) {
        return "Refused: " + failure.Message();
    }
    try {
        return root->Evaluate(Context(shop.Get())).ToString();
    } catch (const Exception& failure) {
        return failure.Message();
    }
}

template<class T> void SetField(const Ref<Expression>& node, std::string_view name, T value) {
    node->GetType().FindField(name)->Write(*node, std::move(value));
}

TEST(StoredExpression, RejectsDamagedTreesAndNamesRemovedMembers) {
    const Ref<InspectionTableRegistry> registry = MakeRegistry();
    InspectionTable& table = registry->GetOrCreateTable(TypeOf<Shop>());
    const FoundMember coins = FindMember(TypeOf<Shop>(), "coins");
    table.GetOrAddIndex("coins", coins);
    table.GetOrAddIndex("gems", coins); // a member that the class no longer has

    const auto read = [](int32_t index) {
        Ref<Expression> node = New<InspectExpression>();
        SetField<Ref<Expression>>(node, "_root", New<ContextExpression>());
        SetField(node, "_inspectionPath", InspectionPath{{{index, false}}});
        return node;
    };
    EXPECT_EQ(ResultOrError(read(0), *registry), "90");
    EXPECT_EQ(ResultOrError(read(2), *registry), "Refused: An expression names member 2 of a table of 2.");
    EXPECT_EQ(ResultOrError(read(-1), *registry), "Refused: An expression names member -1 of a table of 2.");
    EXPECT_EQ(ResultOrError(New<OperatorAdd>(read(0), read(1)), *registry), "There is no Game.Shop.gems any more.");
    EXPECT_THAT(ResultOrError(New<OperatorAdd>(read(0), nullptr), *registry), testing::StartsWith("Refused"));

    Ref<Expression> knot = New<OperatorAdd>(read(0));
    SetField(knot, "_rhExpression", knot);
    EXPECT_EQ(ResultOrError(knot, *registry), "Refused: An expression is nested too deeply.");
    SetField(knot, "_rhExpression", Ref<Expression>());
    // The tree isn't deep, but each node contains the node below it twice.
    Ref<Expression> wide = read(0);
    for (int32_t i = 0; i < 40; ++i) wide = New<OperatorAdd>(wide, wide);
    EXPECT_EQ(ResultOrError(wide, *registry), "Refused: An expression has too many parts, or is a part of itself.");
}

} // namespace
