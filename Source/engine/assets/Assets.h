#pragma once
// Loads the files that come with the game, by their paths below its data folder. Pictures, meshes, fonts and single
// sounds are cached.
//
//     Assets assets("Data");
//     Ref<Picture> chip = assets.GetPicture("rooms/harbour");      // Data/pictures/rooms/harbour.svg or .png
//     Ref<Picture> later = co_await assets.LoadPicture("big");     // read on another thread, returned on this one
//     Ref<Font> font = assets.GetFont("");                         // the game's own
//     std::string rules = assets.GetText("texts/rules.txt");
//
// A missing file throws an IOException.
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
    Ref<Picture> TryPicture(const std::string& name); // null if it is missing or broken, which is logged once
    Task<Ref<Picture>> LoadPicture(std::string name);

    // From now on, `source` provides that picture, as the content of a file, unless it returns an empty optional.
    void Provide(const std::string& name, ProvidedFiles::Source source);
    // Drops unused pictures while there are more than `keep` in all.
    void ReleaseUnused(size_t keep);

    // From Data/meshes. Null if it is missing or broken, which is logged once.
    Ref<Mesh> TryMesh(const std::string& name);

    Ref<Font> GetFont(const std::string& name); // the game's own if it is missing

    // Two more sources of sounds, besides Data/sounds: provided files, and the folder MoreSounds. Their sounds replace
    // the game's own with the same names.
    void ProvideSound(const std::string& name, ProvidedFiles::Source source);
    std::string MoreSounds; // may be empty

    // The sounds of a folder below Data/sounds, read again each time.
    bool HasSounds(const std::string& bank) const;
    Ref<SoundBank> GetSounds(const std::string& bank) const;
    Task<Ref<SoundBank>> LoadSounds(std::string bank);

    // Data/sounds/<name>.ogg by itself; null if it is missing, which is logged once.
    Ref<Sound> TrySound(const std::string& name);

    bool HasText(const std::string& path) const;
    std::string GetText(const std::string& path) const;

    bool IsReading() const noexcept { return _readers.IsWorking(); } // on another thread

private:
    std::string FindPicture(const std::string& name) const; // empty if there is none
    std::vector<std::string> SoundFolders() const;
    std::vector<std::string> FoldersOf(const std::string& bank) const;
    std::unordered_map<std::string, std::string> ProvidedFor(const std::string& bank) const;

    std::string _folder;
    std::unordered_map<std::string, Ref<Picture>> _pictures;
    HashSet<std::string> _reported; // errors that were logged already
    ProvidedFiles _provided;
    std::unordered_map<std::string, Ref<Mesh>> _meshes;
    std::unordered_map<std::string, Ref<Font>> _fonts;
    std::unordered_map<std::string, Ref<Sound>> _sounds;
    ProvidedFiles _providedSounds;
    ThreadPool _readers{1};
};

} // namespace Qz::Engine
