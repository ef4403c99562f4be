#include "toolkit/containers/SharedBuffer.h"
#include "Outcomes.h"

#include <numeric>
#include <thread>

using namespace Qz;
using namespace Qz::Core::Collections;
using testing::ElementsAre;
using Section = ReferenceRuns::Run;

namespace {

SharedBuffer<uint8_t> Numbers(int32_t count, uint8_t first = 0, bool optimizeMemory = false) {
    return SharedBuffer<uint8_t>::Create(
        count, [&](std::span<uint8_t> bytes) { std::iota(bytes.begin(), bytes.end(), first); }, optimizeMemory);
}

} // namespace

TEST(ReferenceRuns, SplitAndJoin) {
    ReferenceRuns runs(10);
    EXPECT_EQ(runs.Allocate(10), 0);
    runs.AddReferences(2, 5, 1);
    EXPECT_THAT(runs.Runs(), ElementsAre(Section{0, 1}, Section{2, 2}, Section{5, 1}));
    runs.AddReferences(7, 7, 1);
    runs.AddReferences(0, 10, -1);
    EXPECT_THAT(runs.Runs(), ElementsAre(Section{0, 0}, Section{2, 1}, Section{5, 0}));
    runs.AddReferences(3, 8, 1);
    EXPECT_THAT(runs.Runs(), ElementsAre(Section{0, 0}, Section{2, 1}, Section{3, 2}, Section{5, 1}, Section{8, 0}));
    runs.AddReferences(3, 8, -1);
    runs.AddReferences(2, 5, -1);
    EXPECT_THAT(runs.Runs(), ElementsAre(Section{0, 0}));
}

TEST(ReferenceRuns, AllocateInTheShortestFreeRunThatFits) {
    // The free indexes are 0 to 4, 6 to 8, and 12 to 15.
    ReferenceRuns runs(16);
    runs.AddReferences(5, 6, 1);
    runs.AddReferences(9, 12, 1);
    EXPECT_EQ(runs.Allocate(6), ReferenceRuns::cNoFreeRun);
    EXPECT_EQ(runs.Allocate(3), 6);
    EXPECT_EQ(runs.Allocate(3), 12);
    EXPECT_EQ(runs.Allocate(3), 0);
    EXPECT_THAT(runs.Runs(), ElementsAre(Section{0, 1}, Section{3, 0}, Section{5, 1}, Section{15, 0}));
    EXPECT_EQ(runs.Allocate(3), ReferenceRuns::cNoFreeRun);
}

TEST(SharedBuffer, SlicesOutliveTheirBuffer) {
    for (bool optimizeMemory : {false, true}) {
        auto buffer = Numbers(10, 0, optimizeMemory);
        auto slice = buffer.CreateSlice(2, 5).CreateSlice(1, 3);
        buffer.Dispose();
        buffer.Dispose();
        const auto other = Numbers(10, 100, optimizeMemory);
        EXPECT_THAT(Listed(slice), ElementsAre(3, 4, 5));
        EXPECT_EQ(GetEncodedData(slice), "AwQF");
        EXPECT_THROW(slice[3], IndexOutOfRangeException);

        SharedBufferReader reader(std::move(slice));
        EXPECT_EQ(reader.Read<uint16_t>(), 0x0403);
    }
}

TEST(SharedBuffer, ThrowsWhenUsedAfterDispose) {
    auto buffer = Numbers(4);
    const auto messageOf = [](auto act) -> std::string {
        try {
            act();
        } catch (const Exception& e) {
            return e.Message();
        }
        return "";
    };
    const std::string returned = "the collection was returned back to the shared memory pool";
    EXPECT_EQ(messageOf([&] {
                  for (uint8_t each : buffer)
                      if (each == 1) buffer.Dispose();
              }),
              returned);
    EXPECT_EQ(messageOf([&] { buffer.AsSpan(); }), returned);
    EXPECT_EQ(messageOf([&] { buffer.CreateSlice(0, 1); }), "the object has already been disposed");

    auto empty = Numbers(4).CreateSlice(4, 0);
    empty.Dispose();
    EXPECT_THAT(Listed(empty), ElementsAre());
}

TEST(SharedBuffer, NamesTheWrongArgument) {
    const auto buffer = Numbers(4);
    struct {
        int32_t start, count;
        const char* param;
    } wrong[]{{5, 0, "start"}, {-1, 0, "start"}, {0, 5, "count"}, {1, INT32_MAX, "count"}, {0, -1, "count"}};
    for (auto [start, count, param] : wrong) {
        try {
            buffer.CreateSlice(start, count);
            ADD_FAILURE() << start << " " << count;
        } catch (const ArgumentException& e) {
            EXPECT_EQ(e.ParamName(), param);
        }
    }
}

TEST(SharedBuffer, IsAdjacentToOthersAndReusesFreedMemory) {
    const auto first = Numbers(100, 0, true);
    auto second = Numbers(50, 100, true);
    const auto third = Numbers(100, 0, true);
    EXPECT_EQ(second.AsSpan().data(), first.AsSpan().data() + 100);
    const uint8_t* memory = second.AsSpan().data();
    const auto kept = second.CreateSlice(0, 10);
    second.Dispose();
    EXPECT_EQ(Numbers(40, 0, true).AsSpan().data(), memory + 10);
    EXPECT_THROW(SharedBuffer<uint8_t>::Create(
                     40, [](auto) { throw InvalidOperationException(); }, true),
                 InvalidOperationException);
    EXPECT_EQ(Numbers(40, 0, true).AsSpan().data(), memory + 10)
        << "a buffer that couldn't be filled releases its memory";
    EXPECT_EQ(kept[9], 109);
}

TEST(SharedBuffer, ThreadsShareStorage) {
    std::vector<std::thread> threads;
    std::atomic<int> wrong = 0;
    for (uint8_t thread = 0; thread < 4; ++thread)
        threads.emplace_back([&, thread] {
            for (int i = 0; i < 500; ++i) {
                const auto buffer = Numbers(1 + i % 90, thread * 50, true);
                const auto slice = buffer.CreateSlice(i % buffer.Count(), 1);
                if (slice[0] != uint8_t(thread * 50 + i % buffer.Count())) ++wrong;
            }
        });
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(wrong, 0);
}
