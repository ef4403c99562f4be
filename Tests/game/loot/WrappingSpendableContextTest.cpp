#include "game/loot/WrappingSpendableContext.h"

#include "expressions/Compiler.h"
#include "expressions/grammar/GrammarSyntaxParser.h"
#include "expressions/members/InspectionTableRegistry.h"

#include <gtest/gtest.h>

namespace Brackwen::Sim::Proto {
namespace SpendableContextTest {

struct Buyer : Object {
    int32_t Level = 3;
    static void Describe(DescriptionOf<Buyer>& type) { type.Field("Level", &Buyer::Level); }
};

struct Purse : Object, ISpendable {
    std::string GetName() const override { return "purse"; }
    int32_t GetProtoId() const override { return 1; }
    int32_t GetAmount() const override { return 5; }
    bool CanSpend(int32_t) const override { return true; }
    void Spend(int32_t) override {}
};

TEST(WrappingSpendableContextTest, PoolResetsContextsBeforeReuse) {
    using Context = WrappingSpendableContext<Buyer>;
    const auto registry = New<Express::InspectionTableRegistry>();
    const auto compiler = QzExpressCompiler::CreateExpressCompiler(nullptr, registry, nullptr);
    const auto amount = compiler->Generate<Context, int32_t>("BaseContext.Level * SpendableIndex");
    const auto purse = New<Purse>();
    const Context* first = nullptr;
    {
        auto context = Context::ContextPool().Rent();
        first = (*context).Get();
        context->BaseContext = New<Buyer>();
        context->AllSpendables = {New<Purse>(), purse};
        EXPECT_EQ(amount->Evaluate(*context), 0);
        context->SpendableIndex = 1;
        EXPECT_EQ(amount->Evaluate(*context), 3);
        EXPECT_EQ(context->Spendable(), purse);
    }
    auto context = Context::ContextPool().Rent();
    EXPECT_EQ((*context).Get(), first);
    EXPECT_FALSE(context->BaseContext);
    EXPECT_THROW(context->Spendable(), IndexOutOfRangeException);
}

} // namespace SpendableContextTest
} // namespace Brackwen::Sim::Proto
