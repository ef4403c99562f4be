#include "core/scratch/SimplePool.h"
#include "toolkit/scratch/PooledDictionary.h"

#include "runtime/objects/Ref.h"

#include <atomic>
#include <thread>

using namespace Qz;
using namespace Qz::Core;

namespace {
struct Worker : Object {
    explicit Worker(int number) : number(number) {}
    int number;
    int rented = 0;
    int returned = 0;
};
int sMade = 0;
Ref<Worker> Make() { return New<Worker>(++sMade); }
} // namespace

class SimplePoolOfWorkers : public testing::Test {
protected:
    SimplePoolOfWorkers() { sMade = 0; }
    SimplePool<Ref<Worker>> pool{Make, [](Ref<Worker>& w) { ++w->rented; },
                                 [](Ref<Worker>& w) {
                                     if (++w->returned == 3) throw InvalidOperationException("worn out");
                                 }};
};

TEST_F(SimplePoolOfWorkers, RentsTheLatestReturnedFirst) {
    auto a = pool.Rent(), b = pool.Rent();
    EXPECT_EQ(pool.PoolCount(), 0);
    a.Return();
    a.Return();
    b.Return();
    EXPECT_EQ(pool.PoolCount(), 2) << "the second Return has no effect";
    b = pool.Rent();
    EXPECT_EQ(b->number, 2);
    a = pool.Rent();
    EXPECT_EQ(a->number, 1);
    EXPECT_EQ(a->rented, 2);
    EXPECT_EQ(a->returned, 1);
    a = pool.Rent();
    EXPECT_EQ(a->number, 3);
    EXPECT_EQ(pool.PoolCount(), 1) << "a handle returns its previous worker when it receives another one";
}

TEST_F(SimplePoolOfWorkers, AllocatesAheadWithoutReturnAction) {
    pool.Allocate(3);
    pool.Allocate(-1);
    EXPECT_EQ(pool.PoolCount(), 3);
    EXPECT_EQ(pool.Rent()->returned, 0);
    pool.Clear();
    EXPECT_EQ(pool.Rent()->number, 4);
}

TEST_F(SimplePoolOfWorkers, DropsInstancesWhoseReturnActionThrows) {
    for (int i = 0; i < 2; ++i) pool.Rent().Return();
    EXPECT_THROW(pool.Rent().Return(), InvalidOperationException);
    EXPECT_EQ(pool.PoolCount(), 0);
}

TEST(SimplePool, HandlesMayOutliveThePool) {
    Pooled<Ref<Worker>> worker;
    worker = SimplePool<Ref<Worker>>(Make).Rent();
    EXPECT_TRUE(worker);
    worker.Return();
    EXPECT_FALSE(worker);
}

TEST(SimplePool, NeverLendsOneInstanceToTwoThreads) {
    SimplePool<std::unique_ptr<std::atomic<int>>> pool([] { return std::make_unique<std::atomic<int>>(0); });
    std::atomic<int> shared = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (int j = 0; j < 2000; ++j) {
                auto rented = pool.Rent();
                if (++**rented != 1) ++shared;
                --**rented;
            }
        });
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(shared, 0);
    EXPECT_LE(pool.PoolCount(), 4);
}

TEST(ConcurrentCache, HoldsAnInstanceOnce) {
    ConcurrentCache<Ref<Worker>> cache;
    auto worker = New<Worker>(1);
    EXPECT_TRUE(cache.Add(worker));
    EXPECT_FALSE(cache.Add(worker));
    EXPECT_FALSE(cache.Add(nullptr));
    EXPECT_EQ(cache.TryTake(), worker);
    EXPECT_EQ(cache.TryTake(), std::nullopt);
}

TEST(PooledDictionary, KeepsKeysApart) {
    PooledDictionary<std::string, std::string> texts([](std::string& text) { text.clear(); });
    const auto creator = [] { return std::string("new"); };
    {
        auto text = texts.Request("a", creator);
        EXPECT_EQ(*text, "new");
        *text += " and used";
    }
    EXPECT_EQ(texts.Count("a"), 1);
    EXPECT_EQ(*texts.Request("b", creator), "new");
    EXPECT_EQ(*texts.Request("a", creator), "");

    PooledDictionary<std::string, int> numbers;
    for (int each : {1, 2}) numbers.Add("a", each);
    EXPECT_EQ(numbers.TryTake("a"), 1) << "the oldest is taken first";
}
