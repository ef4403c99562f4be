#pragma once
// A sequence of bytes that can be read and written, such as a socket, a file or memory.
//
//     while (size_t count = stream->Read(buffer)) Use(buffer.first(count));       // reads what is available now
//
// EncapsulatedStream is the base class of streams that wrap another stream. It forwards all calls that the derived
// class doesn't override:
//
//     class CountingStream : public EncapsulatedStream<SocketStream> {
//         using EncapsulatedStream::EncapsulatedStream;
//         void Write(std::span<const uint8_t> bytes) override { _written += bytes.size(); … }
#include "runtime/objects/Ref.h"

#include <span>

namespace Qz::Core::IO {

enum class SeekOrigin : int32_t { Begin = 0, Current = 1, End = 2 };

class Stream : public Object {
public:
    virtual bool CanRead() const = 0;
    virtual bool CanSeek() const = 0;
    virtual bool CanWrite() const = 0;
    virtual int64_t Length() const = 0;
    virtual int64_t Position() const = 0;
    virtual void SetPosition(int64_t position) = 0;
    virtual void Flush() = 0;
    virtual int64_t Seek(int64_t offset, SeekOrigin origin) = 0; // returns the new position
    virtual void SetLength(int64_t length) = 0;
    virtual size_t Read(std::span<uint8_t> buffer) = 0; // returns the number of bytes; 0 at the end of the stream
    virtual void Write(std::span<const uint8_t> bytes) = 0;
};

template<class T> class EncapsulatedStream : public Stream {
public:
    explicit EncapsulatedStream(Ref<T> baseStream) : _baseStream(std::move(baseStream)) {}

    const Ref<T>& BaseStream() const noexcept { return _baseStream; }

    bool CanRead() const override { return _baseStream->CanRead(); }
    bool CanSeek() const override { return _baseStream->CanSeek(); }
    bool CanWrite() const override { return _baseStream->CanWrite(); }
    int64_t Length() const override { return _baseStream->Length(); }
    int64_t Position() const override { return _baseStream->Position(); }
    void SetPosition(int64_t position) override { _baseStream->SetPosition(position); }
    void Flush() override { _baseStream->Flush(); }
    int64_t Seek(int64_t offset, SeekOrigin origin) override { return _baseStream->Seek(offset, origin); }
    void SetLength(int64_t length) override { _baseStream->SetLength(length); }
    size_t Read(std::span<uint8_t> buffer) override { return _baseStream->Read(buffer); }
    void Write(std::span<const uint8_t> bytes) override { _baseStream->Write(bytes); }

private:
    const Ref<T> _baseStream;
};

} // namespace Qz::Core::IO
