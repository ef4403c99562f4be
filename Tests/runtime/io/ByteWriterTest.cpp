#include "runtime/Exception.h"
#include "runtime/io/ByteReader.h"

#include "Precompiled.h"

namespace Qz {
namespace {

using Bytes = std::vector<uint8_t>;

TEST(ByteWriter, WritesLittleEndianAndPatches) {
    enum class Suit : uint16_t { Clubs = 0x0102 };
    ByteWriter writer;
    writer.Write<int32_t>(0);
    writer.Write<Suit>(Suit::Clubs);
    writer.Write<bool>(true);
    writer.Write<int64_t>(-2);
    writer.Write<float>(1.5f);
    writer.WriteText("h\xC3\xA9");
    writer.Patch<int32_t>(0, 0x0A0B0C0D);
    EXPECT_EQ(Bytes(writer.Bytes().begin(), writer.Bytes().end()),
              (Bytes{0x0D, 0x0C, 0x0B, 0x0A, 0x02, 0x01, 1,    0xFE, 0xFF, 0xFF, 0xFF, 0xFF,
                     0xFF, 0xFF, 0xFF, 0,    0,    0xC0, 0x3F, 3,    'h',  0xC3, 0xA9}));
    EXPECT_THROW(writer.Patch<int32_t>(writer.Position() - 3, 1), ArgumentOutOfRangeException);

    Bytes bytes = writer.TakeBytes();
    ByteReader reader(bytes);
    EXPECT_EQ(reader.Read<int32_t>(), 0x0A0B0C0D);
    EXPECT_EQ(reader.Read<Suit>(), Suit::Clubs);
    EXPECT_TRUE(reader.Read<bool>());
    EXPECT_EQ(reader.Read<int64_t>(), -2);
    EXPECT_EQ(reader.Read<float>(), 1.5f);
    EXPECT_EQ(reader.ReadText(), "h\xC3\xA9");
    EXPECT_EQ(reader.Remaining(), 0u);
}

TEST(ByteWriter, WritesNumbersInSevenBitGroups) {
    for (uint64_t value :
         {uint64_t{0}, uint64_t{127}, uint64_t{128}, uint64_t{200}, uint64_t{UINT32_MAX}, UINT64_MAX}) {
        ByteWriter writer;
        writer.Write7Bit(value);
        EXPECT_EQ(ByteReader(writer.Bytes()).Read7Bit64(), value);
        if (value <= UINT32_MAX) {
            EXPECT_EQ(ByteReader(writer.Bytes()).Read7Bit32(), value);
        }
    }
    ByteWriter writer;
    writer.Write7Bit(200);
    EXPECT_THAT(writer.Bytes(), testing::ElementsAre(0xC8, 0x01));
}

TEST(ByteReader, ThrowsIfBytesAreInvalidOrMissing) {
    struct Case {
        Bytes bytes;
        bool isFormat; // true: expects a FormatException; false: an EndOfStreamException
    };
    for (const Case& broken :
         {Case{{0x80, 0x80, 0x80, 0x80, 0x80, 0x01}, true}, Case{{0xFF, 0xFF, 0xFF, 0xFF, 0x1F}, true},
          Case{{0x80, 0x80}, false}, Case{{0xFF, 0xFF, 0xFF, 0xFF, 0x0F, 'a'}, false}, Case{{3, 'a', 'b'}, false},
          Case{{}, false}}) {
        ByteReader reader(broken.bytes);
        if (broken.isFormat)
            EXPECT_THROW(reader.ReadText(), FormatException);
        else
            EXPECT_THROW(reader.ReadText(), EndOfStreamException);
        EXPECT_EQ(reader.Position(), 0u);
    }
    Bytes three{1, 2, 3};
    ByteReader reader(three);
    EXPECT_THROW(reader.Read<int32_t>(), EndOfStreamException);
    EXPECT_THROW(reader.ReadBytes(SIZE_MAX), EndOfStreamException);
    EXPECT_THROW(reader.MoveTo(4), EndOfStreamException);
    reader.MoveTo(2);
    EXPECT_EQ(reader.Read<uint8_t>(), 3);
}

} // namespace
} // namespace Qz
