#include "toolkit/reflection/ReflectionCacheBinaryStore.h"

namespace Qz::Core::TypeCache {

int32_t ReflectionCacheSerializer::SerializeNumber(int32_t number) {
    if (_reader) return _reader->Read<int32_t>();
    _writer.Write<int32_t>(number);
    return number;
}

bool ReflectionCacheSerializer::SerializeFlag(bool flag) {
    if (_reader) return _reader->Read<bool>();
    _writer.Write<bool>(flag);
    return flag;
}

size_t ReflectionCacheSerializer::SerializeCount(size_t count) {
    count = static_cast<uint32_t>(SerializeNumber(static_cast<int32_t>(count)));
    if (_reader && count > _reader->Remaining()) throw EndOfStreamException(); // an element takes at least one byte
    return count;
}

ReflectionCacheBinaryStore ReflectionCacheBinaryStore::FromBinary(std::span<const uint8_t> data) {
    ByteReader reader(data);
    ReflectionCacheBinaryStore store;
    store._tables = ReflectionTables::Read(reader);

    const std::span<const uint8_t> payloads = reader.ReadBytes(static_cast<uint32_t>(reader.Read<int32_t>()));
    for (int32_t count = reader.Read<int32_t>(); count > 0; --count) {
        std::string name = reader.ReadText();
        ByteReader payload(payloads);
        payload.MoveTo(static_cast<uint32_t>(reader.Read<int32_t>()));
        const std::span<const uint8_t> bytes = payload.ReadBytes(static_cast<uint32_t>(reader.Read<int32_t>()));
        store._caches.Add(std::move(name), {bytes.begin(), bytes.end()});
    }
    return store;
}

std::vector<uint8_t> ReflectionCacheBinaryStore::ToBinary() const {
    ByteWriter payloads;
    ByteWriter directory;
    directory.Write<int32_t>(_caches.Count());
    for (const auto& [name, payload] : _caches) {
        directory.WriteText(name);
        directory.Write<int32_t>(static_cast<int32_t>(payloads.Position()));
        directory.Write<int32_t>(static_cast<int32_t>(payload.size()));
        payloads.WriteBytes(payload);
    }

    ByteWriter file;
    _tables.Write(file);
    file.Write<int32_t>(static_cast<int32_t>(payloads.Position()));
    file.WriteBytes(payloads.Bytes());
    file.WriteBytes(directory.Bytes());
    return file.TakeBytes();
}

} // namespace Qz::Core::TypeCache
