#pragma once
// Decodes a sound file piece by piece while it plays. The file's bytes aren't copied, and must outlive the reader.
//
//     SoundReader reader(file);                                 // throws IOException if it isn't a sound
//     std::span<const int16_t> samples = reader.Read(4410);     // a tenth of a second; less at the end
#include <cstdint>
#include <span>
#include <vector>

struct sf_private_tag;

namespace Qz::Engine {

class SoundReader {
public:
    explicit SoundReader(std::span<const uint8_t> file);
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;

    int Rate() const noexcept { return _rate; }
    int Channels() const noexcept { return _channels; } // 1 or 2
    double Seconds() const noexcept { return static_cast<double>(_frameCount) / _rate; }

    // Returns the next samples. They are valid until the next call. A frame has one sample per channel.
    std::span<const int16_t> Read(size_t frameCount);
    void GoTo(double second);

private:
    struct Callbacks; // the functions through which the decoder reads `_bytes`

    const std::span<const uint8_t> _bytes;
    int64_t _position = 0; // read position in `_bytes`
    sf_private_tag* _file = nullptr;
    int64_t _frameCount = 0;
    int _rate = 1, _channels = 1;
    std::vector<int16_t> _samples;
};

} // namespace Qz::Engine
