#pragma once
// Loads files from the game's data folder. Pictures, meshes, fonts and single sounds are cached.
//
//     Assets assets("Data");
//     Ref<Picture> chip = assets.GetPicture("rooms/harbour");      // Data/pictures/rooms/harbour.svg or .png
//     Ref<Picture> later = co_await assets.LoadPicture("big");     // read on a background thread
//     Ref<Font> font = assets.GetFont("");                         // the default font
//     std::string rules = assets.GetText("texts/rules.txt");
//
// Unless noted otherwise, a missing file throws an IOException.
#include "engine/assets/Picture.h"
#include "engine/assets/ProvidedFiles.h"
#include "engine/audio/Sound.h"
#include "engine/text/Font.h"
#include "runtime/collections/HashSet.h"
#include "runtime/tasks/ThreadPool.h"

namespace Qz::Engine {

class Mesh;
class SoundBank;

class Assets {
public:
    explicit Assets(std::string folder);

    const std::string& Folder() const noexcept { return _folder; }

    bool HasPicture(const std::string& name) const;
    Ref<Picture> GetPicture(const std::string& name);
    Ref<Picture> TryPicture(const std::string& name); // null if the file is missing or invalid; logs the error once
    Task<Ref<Picture>> LoadPicture(std::string name);

    // Replaces the picture `name` with the file content that `source` returns. If `source` returns an empty optional,
    // the original picture is used.
    void Provide(const std::string& name, ProvidedFiles::Source source);
    // Drops unused pictures from the cache while it holds more than `keep`.
    void ReleaseUnused(size_t keep);

    // Returns a mesh from Data/meshes, or null if it is missing or invalid. The error is logged once.
    Ref<Mesh> TryMesh(const std::string& name);

    Ref<Font> GetFont(const std::string& name); // falls back to the default font

    // Sounds can also come from provided files and from the folder ExtraSoundFolder. They override sounds of the same
    // name in Data/sounds.
    void ProvideSound(const std::string& name, ProvidedFiles::Source source);
    std::string ExtraSoundFolder; // may be empty

    // A bank consists of the sounds in a folder below Data/sounds. It is read again each time.
    bool HasSounds(const std::string& bank) const;
    Ref<SoundBank> GetSounds(const std::string& bank) const;
    Task<Ref<SoundBank>> LoadSounds(std::string bank);

    // Returns the single sound Data/sounds/<name>.ogg, or null if it is missing. The error is logged once.
    Ref<Sound> TrySound(const std::string& name);

    bool HasText(const std::string& path) const;
    std::string GetText(const std::string& path) const;

    bool IsReading() const noexcept { return _readers.IsWorking(); } // whether a background thread is reading a file

private:
    std::string FindPicture(const std::string& name) const; // returns the path, or an empty string
    std::vector<std::string> SoundFolders() const;
    std::vector<std::string> FoldersOf(const std::string& bank) const;
    std::unordered_map<std::string, std::string> ProvidedFilesOf(const std::string& bank) const;

    std::string _folder;
    std::unordered_map<std::string, Ref<Picture>> _pictures;
    HashSet<std::string> _reported; // errors that have already been logged
    ProvidedFiles _provided;
    std::unordered_map<std::string, Ref<Mesh>> _meshes;
    std::unordered_map<std::string, Ref<Font>> _fonts;
    std::unordered_map<std::string, Ref<Sound>> _sounds;
    ProvidedFiles _providedSounds;
    ThreadPool _readers{1};
};

} // namespace Qz::Engine
