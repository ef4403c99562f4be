#include "engine/audio/SoundReader.h"

#include "runtime/Exception.h"

#include <cstring>
#include <sndfile.h>

namespace Qz::Engine {

struct SoundReader::Callbacks {
    static SoundReader& Of(void* reader) { return *static_cast<SoundReader*>(reader); }

    static sf_count_t Size(void* reader) { return std::ssize(Of(reader)._bytes); }
    static sf_count_t Position(void* reader) { return Of(reader)._position; }
    static sf_count_t Seek(sf_count_t offset, int from, void* reader) {
        const sf_count_t start = from == SEEK_CUR ? Position(reader) : from == SEEK_END ? Size(reader) : 0;
        return Of(reader)._position = std::clamp<sf_count_t>(start + offset, 0, Size(reader));
    }
    static sf_count_t Read(void* target, sf_count_t count, void* reader) {
        count = std::min(count, Size(reader) - Position(reader));
        std::memcpy(target, Of(reader)._bytes.data() + Position(reader), static_cast<size_t>(count));
        Of(reader)._position += count;
        return count;
    }
};

SoundReader::SoundReader(std::span<const uint8_t> file) : _bytes(file) {
    SF_VIRTUAL_IO calls{Callbacks::Size, Callbacks::Seek, Callbacks::Read, nullptr, Callbacks::Position};
    SF_INFO info{};
    _file = sf_open_virtual(&calls, SFM_READ, &info, this);
    if (!_file) throw IOException(sf_strerror(nullptr));
    _frameCount = info.frames;
    _rate = info.samplerate;
    _channels = info.channels;
    if (_channels <= 2) return;
    sf_close(_file);
    throw IOException("A sound has one channel or two.");
}

SoundReader::~SoundReader() { sf_close(_file); }

std::span<const int16_t> SoundReader::Read(size_t frameCount) {
    _samples.resize(frameCount * static_cast<size_t>(_channels));
    const sf_count_t read = sf_readf_short(_file, _samples.data(), static_cast<sf_count_t>(frameCount));
    return std::span(_samples).first(static_cast<size_t>(std::max<sf_count_t>(read, 0) * _channels));
}

void SoundReader::GoTo(double second) { sf_seek(_file, static_cast<sf_count_t>(second * _rate), SEEK_SET); }

} // namespace Qz::Engine
