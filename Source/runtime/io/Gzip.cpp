#include "runtime/io/Gzip.h"

#include "runtime/Exception.h"

#include <algorithm>
#include <array>
#include <climits>
#include <new>

#include <zlib.h>

namespace Qz {

namespace {

constexpr int cGzipWindow = 15 + 16; // zlib's window bits: 15 is the largest window, + 16 selects the gzip format
constexpr int cMemoryLevel = 8;      // zlib's default

// A zlib stream that receives its input in pieces, because zlib's counters have only 32 bits.
struct Stream : z_stream {
    Stream() : z_stream{} {}

    void Feed(std::span<const uint8_t>& input) {
        if (avail_in) return;
        size_t count = std::min<size_t>(input.size(), UINT_MAX);
        next_in = const_cast<Bytef*>(input.data());
        avail_in = static_cast<uInt>(count);
        input = input.subspan(count);
    }

    // Calls `run` (deflate or inflate) once, appends the result to `output`, and returns zlib's status code.
    int Step(int (*run)(z_streamp, int), int flush, std::vector<uint8_t>& output) {
        std::array<uint8_t, 16384> block;
        next_out = block.data();
        avail_out = block.size();
        int result = run(this, flush);
        output.insert(output.end(), block.data(), next_out);
        return result;
    }
};

struct Deflating : Stream {
    Deflating() {
        if (deflateInit2(this, Z_DEFAULT_COMPRESSION, Z_DEFLATED, cGzipWindow, cMemoryLevel, Z_DEFAULT_STRATEGY) !=
            Z_OK)
            throw std::bad_alloc();
    }
    ~Deflating() { deflateEnd(this); }
};

struct Inflating : Stream {
    Inflating() {
        if (inflateInit2(this, cGzipWindow) != Z_OK) throw std::bad_alloc();
    }
    ~Inflating() { inflateEnd(this); }
};

} // namespace

std::vector<uint8_t> CompressGzip(std::span<const uint8_t> bytes) {
    Deflating stream;
    std::vector<uint8_t> packed;
    for (int result = Z_OK; result != Z_STREAM_END;) {
        stream.Feed(bytes);
        result = stream.Step(deflate, bytes.empty() ? Z_FINISH : Z_NO_FLUSH, packed);
    }
    return packed;
}

std::vector<uint8_t> DecompressGzip(std::span<const uint8_t> packed, size_t maxSize) {
    Inflating stream;
    std::vector<uint8_t> bytes;
    for (;;) {
        stream.Feed(packed);
        int result = stream.Step(inflate, Z_NO_FLUSH, bytes);
        if (bytes.size() > maxSize)
            throw FormatException("The gzip data unpacks to more than " + std::to_string(maxSize) + " bytes.");
        if (result == Z_STREAM_END) {
            if (!stream.avail_in && packed.empty()) return bytes;
            inflateReset(&stream); // another gzip member follows; its data is appended
        } else if (result != Z_OK) {
            throw FormatException("The data is not valid gzip, or ends too early.");
        }
    }
}

} // namespace Qz
