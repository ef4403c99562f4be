#include "engine/assets/Assets.h"

#include "core/logging/QzLogger.h"
#include "engine/audio/SoundBank.h"
#include "engine/space/Mesh.h"
#include "engine/templates/FieldReader.h"
#include "runtime/io/Files.h"

#include <filesystem>
#include <ranges>

namespace Qz::Engine {

namespace fs = std::filesystem;

Assets::Assets(std::string folder) : _folder(std::move(folder)) {}

// Returns the path of a picture, or an empty string. Names may come from other players, such as in chat messages, so
// they mustn't lead out of the folder. Otherwise, many paths to the same large file could fill the memory with its
// copies.
std::string Assets::FindPicture(const std::string& name) const {
    if (name.find("..") != name.npos) return {};
    for (const char* ending : {".svg", ".png"})
        if (std::string path = _folder + "/pictures/" + name + ending; FileExists(path)) return path;
    return {};
}

bool Assets::HasPicture(const std::string& name) const { return !FindPicture(name).empty(); }

void Assets::Provide(const std::string& name, ProvidedFiles::Source source) {
    _provided.Provide(name, std::move(source));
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
    if (const auto content = _provided.Read(name)) return _pictures[name] = New<Picture>(name, name, *content);
    const std::string path = FindPicture(name);
    if (path.empty()) throw IOException("There is no picture " + _folder + "/pictures/" + name + ".");
    return _pictures[name] = New<Picture>(name, path);
}

Ref<Picture> Assets::TryPicture(const std::string& name) {
    const auto found = _pictures.find(name);
    if (found != _pictures.end() && (found->second || !_provided.Contains(name))) return found->second;
    try {
        return GetPicture(name);
    } catch (const Exception& e) {
        if (_reported.Add(e.Message())) Core::QzLogger::LogError("Assets", e.Message());
        return _pictures[name] = {};
    }
}

Task<Ref<Picture>> Assets::LoadPicture(std::string name) {
    if (const auto found = _pictures.find(name); found != _pictures.end() && found->second) co_return found->second;
    if (_provided.Contains(name)) co_return GetPicture(name);
    const std::string path = FindPicture(name);
    if (path.empty()) throw IOException("There is no picture " + _folder + "/pictures/" + name + ".");
    const Ref<Picture> read = co_await _readers.Run([name, path] { return New<Picture>(name, path); });
    Ref<Picture>& kept = _pictures[name];
    if (!kept) kept = read; // keeps the picture if another call has loaded it in the meantime
    co_return kept;
}

Ref<Mesh> Assets::TryMesh(const std::string& name) {
    const auto [entry, isNew] = _meshes.try_emplace(name);
    if (!isNew) return entry->second;
    const std::string path = _folder + "/meshes/" + name + ".json";
    try {
        return entry->second = Mesh::Read(ReadTextFile(path));
    } catch (const Exception& e) {
        Core::QzLogger::LogError("Assets", "{0}: {1}", path, MessageWithPlace(e));
        return {};
    }
}

Ref<Font> Assets::GetFont(const std::string& name) {
    Ref<Font>& font = _fonts[name];
    if (font) return font;
    // DejaVu Sans has stars, arrows and other symbols that the other fonts lack.
    std::vector<std::string> files{_folder + "/fonts/Lato-Black.ttf", _folder + "/fonts/DejaVuSans-Bold.ttf"};
    const std::string named = _folder + "/fonts/" + name + ".ttf";
    if (FileExists(named))
        files.insert(files.begin(), named);
    else if (!name.empty())
        Core::QzLogger::LogError("Assets", "There is no font " + named + ".");
    return font = New<Font>(files);
}

void Assets::ProvideSound(const std::string& name, ProvidedFiles::Source source) {
    _providedSounds.Provide(name, std::move(source));
    _sounds.erase(name);
}

// Files in later folders override files in earlier ones.
std::vector<std::string> Assets::SoundFolders() const {
    std::vector<std::string> folders{_folder + "/sounds"};
    if (!ExtraSoundFolder.empty()) folders.push_back(ExtraSoundFolder);
    return folders;
}

std::vector<std::string> Assets::FoldersOf(const std::string& bank) const {
    std::vector<std::string> folders;
    for (const std::string& folder : SoundFolders())
        if (fs::is_directory(folder + '/' + bank)) folders.push_back(folder + '/' + bank);
    return folders;
}

SoundBank::LooseFiles Assets::ProvidedFilesOf(const std::string& bank) const {
    SoundBank::LooseFiles files;
    for (const std::string& name : _providedSounds.NamesBelow(bank))
        if (auto content = _providedSounds.Read(name)) files[name.substr(bank.size() + 1)] = std::move(*content);
    return files;
}

bool Assets::HasSounds(const std::string& bank) const {
    return !FoldersOf(bank).empty() || !_providedSounds.NamesBelow(bank).empty();
}
Ref<SoundBank> Assets::GetSounds(const std::string& bank) const {
    return New<SoundBank>(bank, FoldersOf(bank), ProvidedFilesOf(bank));
}
Task<Ref<SoundBank>> Assets::LoadSounds(std::string bank) {
    return _readers.Run([bank, folders = FoldersOf(bank), provided = ProvidedFilesOf(bank)] {
        return New<SoundBank>(bank, folders, provided);
    });
}

Ref<Sound> Assets::TrySound(const std::string& name) {
    const auto [entry, isNew] = _sounds.try_emplace(name);
    if (entry->second) return entry->second; // missing sounds are searched for again, as they may be downloaded later
    const std::string title = fs::path(name).filename();
    if (const auto content = _providedSounds.Read(name))
        return entry->second = New<Sound>(title, ToSoundFile(*content));
    for (const std::string& folder : std::views::reverse(SoundFolders()))
        if (const std::string path = folder + '/' + name + ".ogg"; FileExists(path))
            return entry->second = New<Sound>(title, ToSoundFile(ReadBinaryFile(path)));
    if (isNew) Core::QzLogger::LogError("Assets", "There is no sound {0}.", name);
    return {};
}

bool Assets::HasText(const std::string& path) const { return FileExists(_folder + "/" + path); }
std::string Assets::GetText(const std::string& path) const { return ReadTextFile(_folder + "/" + path); }

} // namespace Qz::Engine
