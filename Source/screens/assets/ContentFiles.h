#pragma once
// Files that the game loads by key, such as its sounds. Some are installed with it, others come in packages; if both
// have a file, the one in the package is used.
//
//     const auto files = New<ContentFiles>(assets, StreamingAssets(folder));
//     if (const auto bank = files->LoadFileData("town.bank")) Play(*bank);             // blocks the thread
//     if (Task<Bytes> bank = files->LoadFileDataAsync("town.bank")) Play(co_await bank);
//
// The list of files is made when the first one is requested, and stays the same from then on.
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

class ContentFiles final : public Object {
public:
    using Bytes = std::vector<uint8_t>;

    ContentFiles(Ref<AssetManager> assets, StreamingAssets installed)
        : _assets(std::move(assets)), _installed(std::move(installed)) {}

    std::optional<Bytes> LoadFileData(std::string_view key); // empty for an unknown key
    Task<Bytes> LoadFileDataAsync(std::string_view key);     // null for an unknown key

    // Copies the installed files to where files from packages go, except for those that packages contain.
    Task<> SaveStreamingFilesToData();

private:
    struct FileFinder {
        std::string path; // the installed file, if there is no package
        int64_t size = 0;
        Ref<PackageEntry> package;
        int64_t offset = 0; // in the package
    };
    const FileFinder* Find(std::string_view key);
    void BuildFileKeys();
    Bytes ReadPart(const FileFinder& file) const;
    Task<Bytes> LoadFromPackage(FileFinder file);

    const Ref<AssetManager> _assets;
    const StreamingAssets _installed;
    std::optional<Dictionary<std::string, FileFinder>> _fileKeys;
};

} // namespace Brackwen::Client
