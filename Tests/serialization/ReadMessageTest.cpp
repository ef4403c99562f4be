#include "serialization/binary/ReadMessage.h"

#include "serialization/GameGraph.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"

using namespace Game;

namespace {

// Bytes arrive a few at a time.
class Connection : public Core::IO::Stream {
public:
    explicit Connection(std::vector<uint8_t> bytes) : _bytes(std::move(bytes)) {}
    static void Describe(DescriptionOf<Connection>&) {}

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

TEST(ReadMessage, TakesOneValueAfterAnother) {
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

    Ref<Connection> connection = New<Connection>(sent);
    for (const Value& message : {Value("Ann"), Value(), Value(5)})
        EXPECT_EQ(Reader(context, ReadMessage(*connection, 100)).Deserialize<Value>(), message);
    EXPECT_THROW(ReadMessage(*connection, 100), EndOfStreamException);
    EXPECT_THROW(ReadMessage(*New<Connection>(sent), 3), SerializationException);
}
