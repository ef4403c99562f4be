#include "toolkit/bits/BitSet.h"
#include "runtime/Exception.h"

using namespace Qz;
using Core::Collections::BitSet;
using testing::ElementsAre;

TEST(BitSet, EditsRangesAcrossWords) {
    struct {
        int32_t start, count, cardinality;
    } ranges[]{{3, 2, 2}, {60, 70, 70}, {0, 200, 200}, {64, 64, 64}, {190, 50, 10}, {-5, 6, 1}, {7, 0, 0}, {250, 3, 0}};
    for (auto [start, count, cardinality] : ranges) {
        BitSet set(200);
        set.ToggleBits(start, count);
        EXPECT_EQ(set.Cardinality(), cardinality) << start;
        EXPECT_EQ(set.TestBits(start, count), cardinality > 0) << start;
        for (int32_t i = 0; i < 200; ++i) ASSERT_EQ(set[i], i >= start && i < start + count) << start << " " << i;
        set.ClearBits(start, count);
        EXPECT_EQ(set, BitSet(200));
    }
}

TEST(BitSet, GrowsWithClearBits) {
    BitSet set(130, true);
    set.SetLength(65);
    EXPECT_EQ(set.Cardinality(), 65);
    set.SetLength(130);
    EXPECT_EQ(set.Cardinality(), 65);
    EXPECT_EQ(set.NextClearBitIndex(0), 65);
    EXPECT_EQ(set.NextSetBitIndex(65), -1);
    EXPECT_EQ(BitSet(70, true).NextClearBitIndex(0), -1) << "the unused bits of the last word aren't part of the set";
    EXPECT_THROW(set.SetLength(-1), ArgumentOutOfRangeException);
}

TEST(BitSet, SearchesIncludeTheGivenIndex) {
    BitSet set(100);
    set.Set(1, true);
    set.Set(70, true);
    set.Set(100, true);
    EXPECT_EQ(set.Cardinality(), 2);
    EXPECT_EQ(set.NextSetBitIndex(1), 1);
    std::vector<int32_t> indices;
    for (int32_t index : set.SetBitIndices()) indices.push_back(index);
    EXPECT_THAT(indices, ElementsAre(1, 70));
    EXPECT_TRUE(set.Toggle(2));
    EXPECT_FALSE(set.Toggle(200));
}

TEST(BitSet, ShorterOperandsDontChangeTheRemainingBits) {
    const BitSet five = BitSet::FromBinaryString("10100");
    const struct {
        const char* name;
        BitSet& (BitSet::*combine)(const BitSet&);
        const char* result;
    } operations[]{{"And", &BitSet::And, "10000111"},
                   {"AndNot", &BitSet::AndNot, "01000111"},
                   {"Or", &BitSet::Or, "11100111"},
                   {"Xor", &BitSet::Xor, "01100111"}};
    for (auto& [name, combine, result] : operations) {
        BitSet set = BitSet::FromBinaryString("11000111");
        EXPECT_EQ((set.*combine)(five).ToBinaryString(), result) << name;
        EXPECT_EQ(set, BitSet::FromBinaryString(result)) << name << " updates the number of set bits";
    }
    EXPECT_EQ(BitSet(10).Or(BitSet(100, true)).Cardinality(), 10);
    EXPECT_EQ(BitSet(70).Not().Cardinality(), 70);
}

TEST(BitSet, Compares) {
    BitSet a(64, true), b(64, true);
    a.Set(63, false);
    b.Set(62, false);
    EXPECT_NE(a, b);
    EXPECT_TRUE(a.BitwiseEquals(b, 62));
    EXPECT_TRUE(BitSet(5, true).IsSubsetOf(a));
    EXPECT_FALSE(BitSet(5).IsSubsetOf(a));
    EXPECT_TRUE(BitSet(5).Overlaps(BitSet(9)));
    EXPECT_FALSE(BitSet(5).Overlaps(BitSet(9, true)));
    EXPECT_FALSE(BitSet(5).OverlapsSansZeros(BitSet(9)));
    EXPECT_EQ(BitSet(10).CompareTo(BitSet(12)), -2);
    EXPECT_EQ(BitSet::FromBinaryString("1110000000").GetHashCode(), 9226);
}

TEST(BitSet, ConvertsBytesInGroupsOfEight) {
    EXPECT_EQ(BitSet::FromBytes(std::vector<uint8_t>{0x80, 0, 0, 0, 0, 0, 0, 0}).NextSetBitIndex(0), 56);
    const std::vector<uint8_t> two{0, 0, 0, 0, 0, 0, 0, 0x80, 1, 2, 3, 4, 5, 6, 7, 8};
    EXPECT_EQ(BitSet::FromBytes(two).ToBytes(), two);
    EXPECT_EQ(BitSet::FromBytes(std::vector<uint8_t>{0x01, 0x80}).ToBinaryString(), "1000000000000001");
}
