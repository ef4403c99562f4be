#include "game/store/ProtoDynamicCosts.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimContext.h"
#include "game/MetaWorld.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim::Proto {
namespace DynamicCostsTest {

using testing::HasSubstr;

struct Offer final : Object {
    int32_t Price = 10;
    static void Describe(DescriptionOf<Offer>& type) { type.Field("Price", &Offer::Price); }
};

class Basket final : public MetaSimContext {
public:
    explicit Basket(Ref<MetaSimulation> sim = {}) : MetaSimContext(std::move(sim)) {
        for (int32_t id : {MetaTest::IDs::Resources::Chips, MetaTest::IDs::Resources::Diamonds,
                           MetaTest::IDs::Resources::Chips, MetaTest::IDs::Resources::Vouchers})
            if (Sim()) Items.push_back(Sim()->Resources()->At(id));
    }
    static void Describe(DescriptionOf<Basket>& type) {
        type.Base<MetaSimContext>();
        type.Field("Items", &Basket::Items);
        type.Field("Command", &Basket::Command);
    }
    Array<Ref<ISpendable>> Items;
    Ref<Object> Command = New<Offer>(); // expressions see an Offer, as declared by BasketOfOffer()
};
const Type& BasketOfOffer() { return Types::Narrow(TypeOf<Basket>(), "Command", TypeOf<Offer>()); }

struct Sale : ProtoObject {
    Ref<ProtoDynamicCosts> Costs;
    static void Describe(DescriptionOf<Sale>& type) {
        ProtoDescription b(type);
        b.Category("dynamic_cost_test_sales");
        b.Mark(EvaluatedFor{&BasketOfOffer()});
        QZ_KEY(Costs, "costs").Validated();
    }
};

std::string CostsOf(const std::string& costs) {
    Types::Register("BrackwenSim",
                    {&TypeOf<Sale>(), &BasketOfOffer(), &ProtoDynamicCosts::AmountContextFor(BasketOfOffer())});
    const auto compiled = MetaTest::Compile(R"({"resources": {
        "stamina": {"soft_limit": 9, "hard_limit": 9}, "gold": {"soft_limit": 9, "hard_limit": 9},
        "voucher": {"soft_limit": 9, "hard_limit": 9}}, "dynamic_cost_test_sales": {"a": {"costs": )" +
                                            costs + "}}}");
    if (!compiled) return "error";
    // Saves and loads the compiled content, as the game does.
    const auto root = ProtoDataRoot::LoadFromBinary(compiled->SaveToBinary(), New<Express::ContextResolver>());
    const MetaTest::MetaWorld world(root);
    std::string text;
    for (const auto& [spendable, amount] : root->GetByID<Sale>(ProtoIDGen::FromPath("dynamic_cost_test_sales.a"))
                                               ->Costs->GetCosts(New<Basket>(world.NewPlayer(1))))
        text += Format("{0} {1} ", spendable->GetName(), amount);
    return text;
}

TEST(ProtoDynamicCostsTest, AmountMapPricesEachSpendable) {
    const struct {
        const char *costs, *expected;
    } cCases[] = {
        {R"({"spendables": "Items", "amount_map": {"Sim.Resources.Chips": 5, "*": 1}})",
         "stamina 10 gold 1 voucher 1 "},
        {R"({"spendables": "Items", "amount_map": {"*": 1, "Sim.Resources.Chips": "BaseContext.Command.Price"}})",
         "stamina 20 gold 1 voucher 1 "},
        {R"({"spendables": "Items", "amount_map": {"Sim.Resources.Chips": 5}})", "stamina 10 "},
        {R"({"spendables": "Items", "amount_map": {"*": "SpendableIndex"}})", "stamina 2 gold 1 voucher 3 "},
        {R"({})", ""},
    };
    for (const auto& [costs, expected] : cCases) EXPECT_EQ(CostsOf(costs), expected) << costs;

    testing::internal::CaptureStdout();
    EXPECT_EQ(CostsOf(R"({"spendables": "Items"})"), "error");
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("Must provide at least one entry in 'amount_map'"));
}

} // namespace DynamicCostsTest
} // namespace Brackwen::Sim::Proto
