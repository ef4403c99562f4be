#include "screens/assets/content/AssetBundle.h"

#include "runtime/io/ByteReader.h"
#include "runtime/text/Format.h"

#include <fstream>

namespace Brackwen::Client {

static constexpr std::string_view cSignature = "QZAB";

std::string PackAssets(const Dictionary<std::string, std::string>& assets) {
    ByteWriter index;
    index.Write<int32_t>(assets.Count());
    for (const auto& [name, content] : assets) {
        index.WriteText(name);
        index.Write<int64_t>(static_cast<int64_t>(content.size()));
    }
    ByteWriter size;
    size.Write<int32_t>(static_cast<int32_t>(index.Position()));
    std::string file(cSignature);
    for (const ByteWriter* part : {&size, &index}) file.append(part->Bytes().begin(), part->Bytes().end());
    for (const auto& [name, content] : assets) file += content;
    return file;
}

static std::string ReadFrom(std::ifstream& file, const std::string& name, int64_t size) {
    std::string bytes(static_cast<size_t>(size), '\0');
    if (!file.read(bytes.data(), size)) throw IOException(name + " can't be read.");
    return bytes;
}
static ByteReader ReaderOf(std::string_view bytes) {
    return ByteReader({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
}

AssetBundle::AssetBundle(std::string name, const std::string& path) : _name(std::move(name)), _path(path) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) throw IOException(path + " can't be opened.");
    const auto length = static_cast<int64_t>(file.tellg());
    int64_t offset = static_cast<int64_t>(cSignature.size() + sizeof(int32_t));
    file.seekg(0);
    if (length < offset) throw FormatException(path + " isn't a bundle.");
    const std::string head = ReadFrom(file, path, offset);
    const auto indexSize = ReaderOf(std::string_view(head).substr(cSignature.size())).Read<int32_t>();
    if (!head.starts_with(cSignature) || indexSize < 0 || indexSize > length - offset)
        throw FormatException(path + " isn't a bundle.");
    const std::string bytes = ReadFrom(file, path, indexSize);
    offset += indexSize;
    ByteReader index = ReaderOf(bytes);
    try {
        for (auto count = index.Read<int32_t>(); count > 0; --count) {
            std::string asset = index.ReadText();
            const auto size = index.Read<int64_t>();
            if (size < 0 || size > length - offset)
                throw FormatException(Format("{0} ends before its asset {1} does.", path, asset));
            _assets[asset] = {offset, size};
            offset += size;
        }
    } catch (const EndOfStreamException&) {
        throw FormatException(path + " has a damaged index.");
    }
}

std::string AssetBundle::Load(std::string_view asset) const {
    const Location* location = _assets.Find(asset);
    if (!location) throw KeyNotFoundException(Format("The bundle {0} has no asset {1}.", _name, asset));
    std::ifstream file(_path, std::ios::binary);
    file.seekg(location->offset);
    return ReadFrom(file, _path, location->size);
}

} // namespace Brackwen::Client
