#include "serialization/binary/ReadMessage.h"

#include "serialization/GameGraph.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"

using namespace Game;

namespace {

// A stream that returns at most three bytes per call.
class SlowStream : public Core::IO::Stream {
public:
    explicit SlowStream(std::vector<uint8_t> bytes) : _bytes(std::move(bytes)) {}
    static void Describe(DescriptionOf<SlowStream>&) {}

    bool CanRead() const override { return true; }
    bool CanSeek() const override { return false; }
    bool CanWrite() const override { return false; }
    int64_t Length() const override { throw NotSupportedException(); }
    int64_t Position() const override { return _at; }
    void SetPosition(int64_t) override { throw NotSupportedException(); }
    void Flush() override {}
    int64_t Seek(int64_t, Core::IO::SeekOrigin) override { throw NotSupportedException(); }
    void SetLength(int64_t) override { throw NotSupportedException(); }
    size_t Read(std::span<uint8_t> buffer) override {
        const size_t count = std::min({buffer.size(), size_t{3}, _bytes.size() - static_cast<size_t>(_at)});
        std::copy_n(_bytes.begin() + _at, count, buffer.begin());
        _at += static_cast<int64_t>(count);
        return count;
    }
    void Write(std::span<const uint8_t>) override { throw NotSupportedException(); }

private:
    std::vector<uint8_t> _bytes;
    int64_t _at = 0;
};

} // namespace

TEST(ReadMessage, ReadsOneMessageAtATime) {
    SerializationContext context;
    context.directLoad = true;
    Writer writer(context);
    std::vector<uint8_t> sent;
    for (const Value& message : {Value("Ann"), Value(), Value(5), Value("Ann")}) {
        writer.Reset();
        writer.Serialize(message);
        sent.insert(sent.end(), writer.Bytes().begin(), writer.Bytes().end());
    }
    sent.resize(sent.size() - 1);

    Ref<SlowStream> stream = New<SlowStream>(sent);
    for (const Value& message : {Value("Ann"), Value(), Value(5)})
        EXPECT_EQ(Reader(context, ReadMessage(*stream, 100)).Deserialize<Value>(), message);
    EXPECT_THROW(ReadMessage(*stream, 100), EndOfStreamException);
    EXPECT_THROW(ReadMessage(*New<SlowStream>(sent), 3), SerializationException);
}
