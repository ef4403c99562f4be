#pragma once
// Reads and writes binary values in a stream, in the same format as ByteWriter.h.
//
//     BinaryWriter writer(stream);
//     writer.Write<int32_t>(5);                // any integer, enumeration, bool, float or double
//     writer.Write(Decimal::Parse("1.50"));
//     writer.WriteText("hi");                  // preceded by its length; WriteChars omits it
//
//     BinaryReader reader(stream);
//     int32_t five = reader.Read<int32_t>();   // throws EndOfStreamException if the stream ends too soon
//
// Safe for untrusted data: an invalid length doesn't make the reader allocate that much memory.
#include "core/utilities/Stream.h"
#include "runtime/io/ByteReader.h"
#include "runtime/numbers/Decimal.h"

namespace Qz::Core::Serialization {

class BinaryWriter {
public:
    explicit BinaryWriter(Ref<IO::Stream> stream) : _stream(std::move(stream)) {}

    template<FixedWidth T>
        requires(!std::same_as<T, char16_t>)
    void Write(std::type_identity_t<T> value) {
        _bytes.Write<T>(value);
        Flush();
    }
    void Write(const Decimal& value);
    void WriteBytes(std::span<const uint8_t> bytes) { _stream->Write(bytes); }
    void WriteText(std::string_view text);
    void WriteChars(std::string_view text);

private:
    void Flush();

    Ref<IO::Stream> _stream;
    ByteWriter _bytes; // values that haven't been written to the stream yet
};

class BinaryReader {
public:
    explicit BinaryReader(Ref<IO::Stream> stream) : _stream(std::move(stream)) {}

    template<FixedWidth T>
        requires(!std::same_as<T, char16_t>)
    T Read() {
        return ByteReader(ReadExactly(sizeof(T))).Read<T>();
    }
    Decimal ReadDecimal();
    std::vector<uint8_t> ReadBytes(int32_t count); // returns fewer bytes at the end of the stream
    std::string ReadText();
    std::string ReadChars(int32_t count); // `count` is in UTF-16 units; returns fewer at the end of the stream

private:
    std::vector<uint8_t> ReadExactly(int32_t count);

    Ref<IO::Stream> _stream;
};

} // namespace Qz::Core::Serialization
