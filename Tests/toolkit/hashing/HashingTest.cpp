#include "core/hashing/FNVHasher.h"
#include "toolkit/hashing/KnuthHash.h"

#include <gtest/gtest.h>

namespace Qz::Core::Hashing {
namespace {

TEST(FNVHasher, ComputesTheSameHashesAsStoredData) {
    EXPECT_EQ(HashingExt::FNVHash(""), -2128831035);
    EXPECT_EQ(HashingExt::FNVHash("abc"), -1801009963);
    EXPECT_EQ(FNVHasher::Create().Combine(1).Hash(), 1251341186);
    EXPECT_EQ(FNVHasher::Create().Combine(1).Combine(2).Hash(), 1396319868);
    EXPECT_EQ(HashingUtils::Combine(1, 2), 1396319868);
}

TEST(FNVHasher, HashesListsElementByElement) {
    const int32_t ofNumbers = FNVHasher::Create().Combine(1).Combine(-1).Hash();
    EXPECT_EQ(HashingUtils::Combine(std::vector<int32_t>{1, -1}), ofNumbers);
    // Numbers are hashed as big-endian bytes.
    EXPECT_EQ(HashingUtils::Combine(std::vector<uint8_t>{0, 0, 0, 1, 255, 255, 255, 255}), ofNumbers);
    EXPECT_EQ(HashingUtils::Combine(std::vector<std::optional<int32_t>>{1, std::nullopt}),
              HashingUtils::Combine(true, false));
}

TEST(FNVHasher, HashesTextByItsUtf16Units) {
    const std::vector<std::string> texts{"a", "b"};
    EXPECT_EQ(HashingUtils::Combine(texts), HashingUtils::Combine(HashingExt::FNVHash("a"), HashingExt::FNVHash("b")))
        << "the hash is the same in every process";
    EXPECT_EQ(HashingExt::FNVHash("é😀"), FNVHasher::Create().Combine(0xE9).Combine(0xD83D).Combine(0xDE00).Hash());
}

TEST(KnuthHash, ComputesTheSameHashesAsStoredData) {
    EXPECT_EQ(KnuthHash::Hash64(""), 3074457345618258791u);
    EXPECT_EQ(KnuthHash::Hash64("abc"), 5237964368772089671u);
    EXPECT_EQ(KnuthHash::Hash32("abc"), 2463643591u);
}

} // namespace
} // namespace Qz::Core::Hashing
