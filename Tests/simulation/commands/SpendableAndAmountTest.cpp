#include "simulation/commands/FailureHandlers.h"

using namespace Qz;
using namespace Qz::DeferredSim;

namespace {

class Purse : public Object, public Core::ISpendable {
public:
    explicit Purse(int32_t amount_) : amount(amount_) {}
    std::string GetName() const override { return "purse"; }
    int32_t GetProtoId() const override { return 1; }
    int32_t GetAmount() const override { return amount; }
    bool CanSpend(int32_t price) const override {
        checkedPrices.push_back(price);
        return price <= amount;
    }
    void Spend(int32_t price) override { amount -= price; }
    std::string ToString() const override { return "purse"; }
    int32_t amount;
    mutable std::vector<int32_t> checkedPrices;
};
class Bank : public Purse, public Core::ICreditable {
public:
    using Purse::Purse;
    std::string GetName() const override { return "bank"; }
    void Credit(int32_t refund) override { amount += refund; }
};

using Costs = std::vector<SpendableAndAmount>;

} // namespace

TEST(Costs, AreSummedPerSpendable) {
    const auto a = New<Purse>(0), b = New<Purse>(0), c = New<Purse>(0);
    Costs costs{{a, 5}, {b, 1}, {a, 2}, {c, 4}, {b, 3}, {c, INT32_MAX}};
    AggregateSpendableAmounts(costs);
    ASSERT_EQ(costs.size(), 3);
    EXPECT_TRUE(costs[0].Spendable == a && costs[0].Amount == 7);
    EXPECT_TRUE(costs[1].Spendable == b && costs[1].Amount == 4);
    // The sum is clamped, because an overflow to a negative cost would credit the player.
    EXPECT_TRUE(costs[2].Spendable == c && costs[2].Amount == INT32_MAX);
}

TEST(Costs, CanSpendStopsAtTheFirstUnaffordableCost) {
    const auto a = New<Purse>(10), b = New<Purse>(10), c = New<Purse>(10);
    const auto failed = New<DelegatedPreconditionHandler>();
    std::vector<int32_t> unmet;
    failed->FailedCost = [&](const SpendableAndAmount& cost) { unmet.push_back(cost.Amount); };

    EXPECT_TRUE(CanSpend(Costs{{a, 10}}, *failed));
    EXPECT_FALSE(CanSpend(Costs{{a, 5}, {b, -1}, {c, 999}}, *failed));
    EXPECT_FALSE(CanSpend(Costs{{a, 11}, {c, 999}}, *failed));
    EXPECT_THAT(unmet, testing::ElementsAre(-1, 11));
    EXPECT_TRUE(c->checkedPrices.empty());

    a->checkedPrices.clear();
    EXPECT_TRUE(CanSpend(Costs{{a, 3}}, 3));
    EXPECT_TRUE(CanSpend(Costs{{a, 3}}, 0));
    EXPECT_FALSE(CanSpend(Costs{{a, 0x40000000}}, 4)); // 4 * 0x40000000 is clamped instead of overflowing to 0
    EXPECT_THAT(a->checkedPrices, testing::ElementsAre(9, 3, INT32_MAX));
}

TEST(Costs, ArePaidAndRefunded) {
    const auto purse = New<Purse>(10);
    const auto bank = New<Bank>(10);
    const Costs costs{{purse, 4}, {bank, 5}};
    ApplyCosts(costs);
    Refund(costs);
    EXPECT_EQ(purse->amount, 6); // only spendables that implement ICreditable are refunded
    EXPECT_EQ(bank->amount, 10);
    try {
        ApplyCosts(Costs{{bank, 1}, {purse, 7}});
        FAIL();
    } catch (const InvalidOperationException& failure) {
        EXPECT_EQ(failure.Message(), "Unable to meet the cost amount of '7' for spendable 'purse'");
    }
    EXPECT_EQ(bank->amount, 9);
    EXPECT_THROW(ApplyCosts(Costs{{bank, -1}}), InvalidOperationException);
}
