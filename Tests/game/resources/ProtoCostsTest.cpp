#include "game/resources/ProtoCosts.h"

#include "game/MetaSimContext.h"
#include "game/MetaWorld.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim::Proto {
namespace CostsTest {

using testing::HasSubstr;

struct Offer : ProtoObject {
    Ref<ProtoCosts<MetaSimContext>> Costs;
    Ref<ProtoCredits<MetaSimContext>> Credits;

    static void Describe(DescriptionOf<Offer>& type) {
        ProtoDescription b(type);
        b.Category("cost_test_offers");
        QZ_KEY(Costs, "costs").Validated();
        QZ_KEY(Credits, "credits").Validated();
    }
};

constexpr std::string_view cContent = R"j({
    "resources": {"stamina": {"initial_stack_count": 500, "soft_limit": 400, "hard_limit": 1000},
                  "gold": {"initial_stack_count": 5, "soft_limit": 10, "hard_limit": 200}},
    "cost_test_offers": {
        "small": {"costs": [{"spendable": "Sim.Resources.Chips", "amount": 100},
                            {"spendable": "Sim.Resources.Chips", "amount": "1 / 0", "include_if": "1 > 2"}]},
        "large": {"costs": [{"ref": "@p{cost_test_offers.small}.Costs"},
                            {"spendable": "Sim.Resources[@p{resources.gold}]", "amount": 6},
                            {"spendable": "Sim.Resources.Chips", "amount": 50}],
                  "credits": [{"creditable": "Sim.Resources.Chips", "amount": 10},
                              {"creditable": "Sim.Resources[@p{resources.gold}]", "amount": 3},
                              {"creditable": "Sim.Resources.Chips", "amount": 5}]},
        "endless": {"costs": [{"ref": "@p{cost_test_offers.endless}.Costs"}]},
        "odd": {"costs": [{"spendable": "Sim.Resources.Chips", "amount": -1}],
                "credits": [{"creditable": "Sim.Resources.Chips", "amount": -1}]}}
})j";

struct ProtoCostsTest : testing::Test {
    static void SetUpTestSuite() { Types::Register("BrackwenSim", {&TypeOf<Offer>()}); }

    const Ref<ProtoDataRoot> root = MetaTest::Compile(cContent);
    MetaTest::MetaWorld world{root};
    const Ref<MetaSimContext> context = New<MetaSimContext>(world.NewPlayer(1));

    Ref<Offer> Find(const char* name) const {
        return root->GetByID<Offer>(ProtoIDGen::FromPath(std::string("cost_test_offers.") + name));
    }
};

TEST_F(ProtoCostsTest, AddsUpCostsOfTheSameResourceAcrossLists) {
    const Ref<Offer> large = Find("large");
    const std::vector<SpendableAndAmount> costs = large->Costs->GetCosts(context);
    ASSERT_EQ(costs.size(), 2u);
    EXPECT_EQ(costs[0].Amount, 150);
    EXPECT_EQ(large->Costs->FindFailedCost(context)->Amount, 6); // the player has only 5 diamonds
    EXPECT_TRUE(Find("small")->Costs->CanPay(context));
    EXPECT_FALSE(Find("odd")->Costs->CanPay(context));
    EXPECT_THROW(Find("endless")->Costs->CanPay(context), InvalidOperationException);

    large->Credits->ApplyCredits(context);
    EXPECT_EQ(context->Sim()->Resources()->Chips()->Current(), 515);
    EXPECT_TRUE(large->Costs->CanPay(context));
    EXPECT_THROW(Find("odd")->Credits->ApplyCredits(context), InvalidOperationException);
}

TEST_F(ProtoCostsTest, ReportsInvalidLineItems) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(MetaTest::Compile(R"({"cost_test_offers": {"bad": {
        "costs": [{"amount": 1}, {"ref": "null", "amount": 1}], "credits": [{}, {"ref": "null", "amount": 1}]}}})"));
    const std::string printed = testing::internal::GetCapturedStdout();
    EXPECT_THAT(printed, HasSubstr("Cost line item must define an 'spendable' expression"));
    EXPECT_THAT(printed, HasSubstr("Cost line items that define a 'ref' cost expression can't include"));
    EXPECT_THAT(printed, HasSubstr("Credit line item must define an 'creditable' expression"));
    EXPECT_THAT(printed, HasSubstr("'ref' credit expression can't include a 'creditable' or 'amount' expression."));
    EXPECT_THAT(printed, HasSubstr("Credit line item must define an 'amount' expression"));
}

} // namespace CostsTest
} // namespace Brackwen::Sim::Proto
