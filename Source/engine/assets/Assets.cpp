#include "engine/assets/Assets.h"

#include "core/logging/QzLogger.h"
#include "engine/space/Mesh.h"
#include "engine/templates/FieldReader.h"
#include "runtime/io/Files.h"

#include <filesystem>

namespace Qz::Engine {

Assets::Assets(std::string folder) : _folder(std::move(folder)) {}

std::string Assets::FindPicture(const std::string& name) const {
    for (const char* ending : {".svg", ".png"})
        if (std::string path = _folder + "/pictures/" + name + ending; FileExists(path)) return path;
    return {};
}

bool Assets::HasPicture(const std::string& name) const { return !FindPicture(name).empty(); }

void Assets::Provide(const std::string& name, Source source) {
    _provided[name] = std::move(source);
    _pictures.erase(name);
}

void Assets::ReleaseUnused(size_t keep) {
    for (auto entry = _pictures.begin(); entry != _pictures.end() && _pictures.size() > keep;) {
        const WeakRef<Picture> picture = entry->second;
        entry->second = nullptr;
        entry->second = picture.Lock();
        entry = entry->second ? std::next(entry) : _pictures.erase(entry);
    }
}

Ref<Picture> Assets::GetPicture(const std::string& name) {
    if (const auto found = _pictures.find(name); found != _pictures.end() && found->second) return found->second;
    if (const auto provided = _provided.find(name); provided != _provided.end())
        if (const auto content = provided->second()) return _pictures[name] = New<Picture>(name, name, *content);
    const std::string path = FindPicture(name);
    if (path.empty()) throw IOException("There is no picture " + _folder + "/pictures/" + name + ".");
    return _pictures[name] = New<Picture>(name, path);
}

Ref<Picture> Assets::TryPicture(const std::string& name) {
    const auto found = _pictures.find(name);
    if (found != _pictures.end() && (found->second || !_provided.contains(name))) return found->second;
    try {
        return GetPicture(name);
    } catch (const Exception& e) {
        Core::QzLogger::LogError("Assets", e.Message());
        return _pictures[name] = {};
    }
}

Task<Ref<Picture>> Assets::LoadPicture(std::string name) {
    if (const auto found = _pictures.find(name); found != _pictures.end() && found->second) co_return found->second;
    if (_provided.contains(name)) co_return GetPicture(name);
    const std::string path = FindPicture(name);
    if (path.empty()) throw IOException("There is no picture " + _folder + "/pictures/" + name + ".");
    const Ref<Picture> read = co_await _readers.Run([name, path] { return New<Picture>(name, path); });
    Ref<Picture>& kept = _pictures[name];
    if (!kept) kept = read; // nobody was faster
    co_return kept;
}

Ref<Mesh> Assets::TryMesh(const std::string& name) {
    const auto [entry, isNew] = _meshes.try_emplace(name);
    if (!isNew) return entry->second;
    const std::string path = _folder + "/meshes/" + name + ".json";
    try {
        return entry->second = Mesh::Read(ReadTextFile(path));
    } catch (const Exception& e) {
        Core::QzLogger::LogError("Assets", "{0}: {1}", path, PlacedMessage(e));
        return {};
    }
}

Ref<Font> Assets::GetFont(const std::string& name) {
    Ref<Font>& font = _fonts[name];
    if (font) return font;
    // Stars, arrows and other signs come from the last one.
    std::vector<std::string> files{_folder + "/fonts/Lato-Black.ttf", _folder + "/fonts/DejaVuSans-Bold.ttf"};
    const std::string named = _folder + "/fonts/" + name + ".ttf";
    if (FileExists(named))
        files.insert(files.begin(), named);
    else if (!name.empty())
        Core::QzLogger::LogError("Assets", "There is no font " + named + ".");
    return font = New<Font>(files);
}

static std::string SoundsIn(const std::string& folder, const std::string& bank) { return folder + "/sounds/" + bank; }
bool Assets::HasSounds(const std::string& bank) const { return std::filesystem::is_directory(SoundsIn(_folder, bank)); }
Ref<SoundBank> Assets::GetSounds(const std::string& bank) const { return New<SoundBank>(SoundsIn(_folder, bank)); }
Task<Ref<SoundBank>> Assets::LoadSounds(std::string bank) {
    return _readers.Run([folder = SoundsIn(_folder, bank)] { return New<SoundBank>(folder); });
}

Ref<Sound> Assets::TrySound(const std::string& name) {
    const auto [entry, isNew] = _sounds.try_emplace(name);
    if (!isNew) return entry->second;
    const std::filesystem::path path = SoundsIn(_folder, name) + ".ogg";
    if (FileExists(path))
        entry->second = New<Sound>(path.stem(), std::make_shared<std::vector<uint8_t>>(ReadBinaryFile(path)));
    else
        Core::QzLogger::LogError("Assets", "There is no sound {0}.", path.string());
    return entry->second;
}

bool Assets::HasText(const std::string& path) const { return FileExists(_folder + "/" + path); }
std::string Assets::GetText(const std::string& path) const { return ReadTextFile(_folder + "/" + path); }
Task<std::string> Assets::LoadText(std::string path) {
    return _readers.Run([file = _folder + "/" + path] { return ReadTextFile(file); });
}

} // namespace Qz::Engine
