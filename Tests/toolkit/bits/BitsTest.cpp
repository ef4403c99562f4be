#include "Outcomes.h"
#include "toolkit/bits/BitFields.h"
#include "toolkit/bits/BitIndexField.h"
#include "toolkit/bits/BitVector.h"
#include "toolkit/bits/Flags.h"

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Bitwise;
using Collections::BitVector32;
using Collections::BitVector64;
using testing::ElementsAre;

TEST(Bits, ComputesMasksAndBitCounts) {
    const std::pair<int32_t, uint32_t> masks[]{{0, 0xFFFFFFFF},  {1, 1},           {8, 0xFF},
                                               {31, 0x7FFFFFFF}, {32, 0xFFFFFFFF}, {33, 1}};
    for (auto [count, mask] : masks) EXPECT_EQ(Bits::BitCountToMask<uint32_t>(count), mask) << count;

    struct {
        uint32_t maxValue;
        int32_t bits;
        uint32_t flags;
    } sizes[]{{0, 32, 0x7FFFFFFF}, {1, 1, 0xFFFFFFFF}, {2, 1, 0x1}, {3, 2, 0x3}, {4, 2, 0x7}, {9, 4, 0xFF}};
    for (auto [maxValue, bits, flags] : sizes) {
        EXPECT_EQ(Bits::GetMaxEnumBits(maxValue), bits) << maxValue;
        EXPECT_EQ(Bits::GetBitmaskFlags(maxValue), flags) << maxValue;
    }
    EXPECT_EQ(Bits::GetMaxEnumBits(uint64_t{0}), 64);
    EXPECT_EQ(Bits::GetNoneableEncodingTraits(3u).bitMask, 0x3u);
    EXPECT_EQ(Bits::GetNoneableEncodingTraits(4u).bitCount, 3);
    EXPECT_EQ(Bits::IndexOfHighestBitSet(0u), 0);
    EXPECT_EQ(Bits::IndexOfHighestBitSet(0x100000000ull), 32);
}

TEST(Bits, ComputesVectorMasksInBothByteOrders) {
    using enum Bits::EndianFormat;
    EXPECT_EQ(Bits::VectorElementBitMask<uint8_t>(9, LittleEndian), 0x02);
    EXPECT_EQ(Bits::VectorElementBitMask<uint8_t>(9, BigEndian), 0x40);
    EXPECT_EQ(Bits::VectorElementBitMask<uint16_t>(-1, LittleEndian), 0);
    EXPECT_EQ(Bits::VectorElementBitMask<uint32_t>(-1, LittleEndian), 0x80000000);
    EXPECT_EQ(Bits::VectorElementBitMask<uint64_t>(-1, BigEndian), 1u);
    EXPECT_EQ(Bits::VectorElementSectionBitMask<uint8_t>(3, LittleEndian), 0xF8);
    EXPECT_EQ(Bits::VectorElementSectionBitMask<uint8_t>(3, BigEndian), 0x1F);
    EXPECT_EQ(Bits::VectorElementSectionBitMask<uint8_t>(8, BigEndian), 0);
    EXPECT_EQ(Bits::VectorElementSectionBitMask<uint32_t>(32, LittleEndian), 0xFFFFFFFF);
    EXPECT_EQ(Bits::VectorBitCursor<uint64_t>(-1), (Bits::VectorCursor{-1, 63}));
    EXPECT_EQ(Bits::VectorLength<uint64_t>(0), 0);
    EXPECT_EQ(Bits::VectorLength<uint64_t>(65), 2);

    const uint8_t buffer[]{0, 1, 2, 3, 4};
    EXPECT_EQ(Bits::VectorElementFromBuffer<uint32_t>(buffer, 1), 0x04030201u);
    EXPECT_EQ(Bits::VectorElementFromBuffer<uint8_t>(buffer, 4), 4);
    EXPECT_THROW(Bits::VectorElementFromBuffer<uint32_t>(buffer, 2), IndexOutOfRangeException);
    EXPECT_THROW(Bits::VectorElementFromBuffer<uint64_t>(buffer, 0), IndexOutOfRangeException);
}

TEST(Bits, EncodesAndDecodesFields) {
    EXPECT_EQ(Bits::BitEncode(5, 0xFFu, 4, 0x7), 0xDFu);
    EXPECT_EQ(Bits::BitEncodeFlags(5, 0x20u, 4, 0x7), 0x70u);
    EXPECT_EQ(Bits::BitEncode(1, 0u, 32, 0x1), 1u) << "bit indexes are taken modulo 32";
    EXPECT_EQ(Bits::BitDecodeNoneable(0u, 3, 0x7), -1);

    const BitFieldTraits kind(5), level(3, kind), far(20, 20), wide(40);
    EXPECT_EQ(level.BitIndex(), 5);
    EXPECT_EQ(level.FieldsBitmask(), 0xFFu);
    EXPECT_TRUE(far.Is32Bit());
    EXPECT_EQ(far.FieldsBitmask(), (1ull << 40) - 1);
    EXPECT_EQ(wide.Bitmask(), (1ull << 40) - 1);
    EXPECT_EQ(BitDecode(BitEncode(6, 0xFFFFFFFFu, level), level), 6u);
}

TEST(HandleBitEncoder, DecodesEncodedValues) {
    HandleBitEncoder encoder;
    encoder.Encode(5, 0x7);
    encoder.EncodeNoneable(-1, 0x3);
    encoder.Encode(1, BitFieldTraits(1, 40));
    EXPECT_EQ(encoder.ToString(), "[0000000000000025 @ 6]");

    HandleBitEncoder decoder(encoder.GetHandle64());
    EXPECT_EQ(decoder.Decode(0x7), 5u);
    EXPECT_EQ(decoder.DecodeNoneable(0x3), -1);
    EXPECT_EQ(decoder.Decode(0x1), 1u);

    decoder.VerifyBitIndex(58);
    EXPECT_THROW(decoder.VerifyBitIndex(59), ArgumentOutOfRangeException);
}

TEST(Flags, TestsAndEdits) {
    enum class Mood : uint8_t { None = 0, Glad = 1, Loud = 2, Late = 4 };
    const Mood both = Flags::Add(Mood::Glad, Mood::Late);
    EXPECT_TRUE(Flags::Test(both, Mood::Late));
    EXPECT_TRUE(Flags::Test(both, Mood::None));
    EXPECT_FALSE(Flags::Test(both, Flags::Add(Mood::Late, Mood::Loud)));
    EXPECT_TRUE(Flags::TestAny(both, Flags::Add(Mood::Late, Mood::Loud)));
    EXPECT_FALSE(Flags::TestAny(both, Mood::None));
    EXPECT_EQ(Flags::Modify(false, both, Mood::Late), Mood::Glad);
    EXPECT_EQ(Flags::Toggle(0x0F, 0x11), 0x1E);
    EXPECT_TRUE(Flags::Test(int8_t{-1}, 0x40));
}

TEST(BitIndexField, HoldsSmallNumbers) {
    const BitIndexField field = BitIndexField().Set(31).Set(0).Set(5).Set(7).Clear(7);
    EXPECT_THAT(Listed(field), ElementsAre(0, 5, 31));
    EXPECT_EQ(field.Count(), 3);
    EXPECT_TRUE(field.IsSet(5));
    EXPECT_THAT(Listed(BitIndexField()), ElementsAre());
    EXPECT_EQ(field, 0x80000021u);
}

TEST(BitVector, EditsRangesAndFindsBits) {
    BitVector32 vector;
    vector.SetBits(3, 2);
    EXPECT_EQ(vector.Data(), 0x18u);
    EXPECT_FALSE(vector.TestBits(5, 27));
    vector.ToggleBits(0, 32);
    EXPECT_THAT(Listed(vector.ClearBitIndices()), ElementsAre(3, 4));
    vector.ClearBits(1, 30);
    EXPECT_THAT(Listed(vector.SetBitIndices()), ElementsAre(0, 31));
    EXPECT_EQ(vector.ToString(), "BitVector32{1" + std::string(30, '0') + "1}");

    EXPECT_EQ(vector.NextSetBitIndex(-1), 0);
    EXPECT_EQ(vector.NextSetBitIndex(0), 31);
    EXPECT_EQ(vector.NextSetBitIndex(31), -1);
    EXPECT_EQ(vector.NextSetBitIndex(INT32_MAX), -1);
    EXPECT_GT(BitVector32(0x80000000), BitVector32(1));
    EXPECT_EQ(BitVector64(0x100000001).GetHashCode(), 0);
}
