#include "core/utilities/ThreadUtil.h"
#include "toolkit/utilities/Contract.h"
#include "toolkit/utilities/ResourceAdapters.h"
#include "toolkit/utilities/ThreadSafeInstance.h"

#include <thread>

using namespace Qz;
using namespace Qz::Core;

namespace {

TEST(Contract, ThrowsTheRequestedException) {
    EXPECT_NO_THROW(Contract::Requires<FormatException>(true, "{0}", 1));
    EXPECT_THROW(Contract::Requires<FormatException>(false, "{0}", 1), FormatException);
    EXPECT_NO_THROW(Contract::RequiresNotNull(New<SpendableAdapter>(), "token"));
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[] { Contract::ReportFailure(Contract::ContractFailureKind::Invariant, ""); },
         "Invariant contract failure: <no additional info>"},
        {[] { Contract::ReportFailure(Contract::ContractFailureKind::Assume, "{0} of {1}", 2, "3"); },
         "Assume contract failure: 2 of 3"}};
    for (const auto& [fail, message] : cases) try {
            fail();
            FAIL();
        } catch (const InvalidOperationException& failure) {
            EXPECT_EQ(failure.Message(), message);
        }
    try {
        Contract::RequiresNotNull(Ref<Object>(), "target");
        FAIL();
    } catch (const ArgumentNullException& failure) {
        EXPECT_EQ(failure.ParamName(), "target");
    }
}

TEST(ResourceAdapters, CallTheirDelegatesOrReturnDefaults) {
    Ref<SpendableAdapter> spendable = New<SpendableAdapter>();
    EXPECT_EQ(spendable->GetName(), "Unnamed Spendable");
    EXPECT_EQ(spendable->GetProtoId(), -1);
    EXPECT_EQ(spendable->GetAmount(), 0);
    EXPECT_FALSE(spendable->CanSpend(0));
    spendable->Spend(5);
    int32_t coins = 10;
    spendable->GetNameDelegate = [] { return "coins"; };
    spendable->SpendDelegate = [&coins](int32_t amount) { coins -= amount; };
    spendable->CanSpendDelegate = [&coins](int32_t amount) { return amount <= coins; };
    EXPECT_TRUE(spendable->CanSpend(10));
    spendable->Spend(20); // Spend() doesn't check CanSpend()
    EXPECT_EQ(coins, -10);
    EXPECT_EQ(spendable->GetName(), "coins");

    Ref<CreditableAdapter> creditable = New<CreditableAdapter>();
    creditable->GetNameDelegate = [] { return ""; };
    creditable->CreditDelegate = [&coins](int32_t amount) { coins += amount; };
    EXPECT_EQ(creditable->GetName(), "Unnamed Creditable");
    creditable->Credit(15);
    EXPECT_EQ(coins, 5);
}

TEST(ThreadSafeInstance, IsReturnedOnceAndReusedEmpty) {
    ThreadSafeInstance<std::string> text = GetStringBuilder();
    *text += std::string(100, 'x');
    const char* memory = text->data();
    text.Return();
    text.Return();
    ThreadSafeInstance<std::string> again = GetStringBuilder(), other = GetStringBuilder();
    EXPECT_EQ(*again, "");
    again->resize(100);
    EXPECT_EQ(again->data(), memory);
    other->resize(100);
    EXPECT_NE(other->data(), memory);

    EXPECT_FALSE(ThreadSafeCache<Ref<Object>>().Add(nullptr));
    ThreadSafeCache<std::vector<int32_t>>(5).Add({1});
    EXPECT_FALSE(ThreadSafeCache<std::vector<int32_t>>(6).TryTake());
    EXPECT_TRUE(ThreadSafeCache<std::vector<int32_t>>(5).TryTake());
}

TEST(ThreadUtil, TagsOneThreadAtATime) {
    {
        ThreadUtil::ThreadTag tag("x");
        EXPECT_TRUE(ThreadUtil::IsTaggedThreadActive("x"));
        std::thread([] { EXPECT_FALSE(ThreadUtil::IsTaggedThreadActive("x")); }).join();
        EXPECT_FALSE(ThreadUtil::TagThread("x"));
        EXPECT_THROW(ThreadUtil::ThreadTag("x"), InvalidOperationException);
        EXPECT_THROW(ThreadUtil::ThreadTag(""), InvalidOperationException);
        EXPECT_TRUE(ThreadUtil::IsTaggedThreadActive("x")); // the failed attempts haven't removed the tag
    }
    EXPECT_FALSE(ThreadUtil::IsTaggedThreadActive("x"));
    EXPECT_FALSE(ThreadUtil::RemoveTag("x"));
}

} // namespace
