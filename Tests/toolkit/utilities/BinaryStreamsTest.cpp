#include "toolkit/utilities/BinaryStreams.h"

#include <algorithm>

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Serialization;

namespace {

// A stream that returns the bytes written to it, at most three at a time, as a socket might.
class Loop : public IO::Stream {
public:
    bool CanRead() const override { return true; }
    bool CanSeek() const override { return false; }
    bool CanWrite() const override { return true; }
    int64_t Length() const override { return static_cast<int64_t>(bytes.size()); }
    int64_t Position() const override { return position; }
    void SetPosition(int64_t to) override { position = to; }
    void Flush() override {}
    int64_t Seek(int64_t, IO::SeekOrigin) override { throw NotSupportedException(); }
    void SetLength(int64_t length) override { bytes.resize(static_cast<size_t>(length)); }
    size_t Read(std::span<uint8_t> buffer) override {
        const size_t count = std::min({buffer.size(), bytes.size() - static_cast<size_t>(position), size_t{3}});
        std::copy_n(bytes.begin() + position, count, buffer.begin());
        position += static_cast<int64_t>(count);
        largestRequest = std::max(largestRequest, buffer.size());
        return count;
    }
    void Write(std::span<const uint8_t> more) override { bytes.insert(bytes.end(), more.begin(), more.end()); }

    std::vector<uint8_t> bytes;
    int64_t position = 0;
    size_t largestRequest = 0;
};

TEST(BinaryStreams, ReadWrittenValuesBack) {
    const Ref<Loop> loop = New<Loop>();
    const Ref<IO::Stream> stream = New<IO::EncapsulatedStream<Loop>>(loop);
    const std::string longText(300, 'x');
    BinaryWriter writer(stream);
    writer.Write<int16_t>(-2);
    writer.Write<double>(0.5);
    writer.Write(Decimal::Parse("-1.50"));
    writer.WriteText("é");
    EXPECT_TRUE(std::ranges::equal(std::span(loop->bytes).last(3), std::initializer_list<uint8_t>{2, 0xC3, 0xA9}));
    writer.WriteText(longText);
    writer.WriteChars("aé😀b");

    BinaryReader reader(stream);
    EXPECT_EQ(reader.Read<int16_t>(), -2);
    EXPECT_EQ(reader.Read<double>(), 0.5);
    EXPECT_EQ(reader.ReadDecimal().ToString(), "-1.50");
    EXPECT_EQ(reader.ReadText(), "é");
    EXPECT_EQ(reader.ReadText(), longText);
    EXPECT_EQ(reader.ReadChars(4), "aé😀");
    EXPECT_EQ(reader.ReadBytes(9).size(), 1u);
    EXPECT_EQ(reader.ReadChars(9), "");
    EXPECT_THROW(reader.Read<int32_t>(), EndOfStreamException);
}

TEST(BinaryStreams, ReplaceMalformedCharacters) {
    const Ref<Loop> loop = New<Loop>();
    loop->bytes = {3, 'a', 0xFF, 'b', 0xFF};
    BinaryReader reader(loop);
    EXPECT_EQ(reader.ReadText(), "a\uFFFDb");
    EXPECT_EQ(reader.ReadChars(1), "\uFFFD");
}

TEST(BinaryStreams, RejectImpossibleLengths) {
    auto read = [](std::vector<uint8_t> bytes) {
        const Ref<Loop> loop = New<Loop>();
        loop->bytes = std::move(bytes);
        BinaryReader reader(loop);
        try {
            reader.ReadText();
        } catch (const EndOfStreamException&) {
            EXPECT_LT(loop->largestRequest, 10'000u);
            throw;
        }
    };
    EXPECT_THROW(read({0xFF, 0xFF, 0xFF, 0xFF, 0x07, 'a'}), EndOfStreamException); // a length of 2 GB
    EXPECT_THROW(read({0xFF, 0xFF, 0xFF, 0xFF, 0x0F, 'a'}), FormatException);      // a length of -1
    EXPECT_THROW(read({0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0x01}), FormatException);     // a length of more than 32 bits
    EXPECT_THROW(read({0x80}), EndOfStreamException);
}

} // namespace
