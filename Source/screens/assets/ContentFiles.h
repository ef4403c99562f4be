#pragma once
// Loads files by key, such as sounds. Some files are installed with the game, and others are in downloaded packages. If
// both contain the file, the one in the package is used.
//
//     const auto files = New<ContentFiles>(assets, StreamingAssets(folder));
//     if (const auto bank = files->LoadFileData("town.bank")) Play(*bank);             // blocks the thread
//     if (Task<Bytes> bank = files->LoadFileDataAsync("town.bank")) Play(co_await bank);
//
// The list of files is built by the first request, and not updated later.
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

class ContentFiles final : public Object {
public:
    using Bytes = std::vector<uint8_t>;

    ContentFiles(Ref<AssetManager> assets, StreamingAssets installed)
        : _assets(std::move(assets)), _installed(std::move(installed)) {}

    std::optional<Bytes> LoadFileData(std::string_view key); // empty if the key is unknown
    Task<Bytes> LoadFileDataAsync(std::string_view key);     // a null task if the key is unknown

    // Copies the installed files into the download folder, except for files that packages contain.
    Task<> SaveStreamingFilesToData();

private:
    struct FileFinder {
        std::string path; // the installed file; if `package` is set, the path in the download folder
        int64_t size = 0;
        Ref<PackageEntry> package;
        int64_t offset = 0; // where the file starts in the package
    };
    const FileFinder* Find(std::string_view key);
    void BuildFileKeys();
    Bytes ExtractFile(const FileFinder& file) const;
    Task<Bytes> LoadFromPackage(FileFinder file);
    Task<> CopyToData(StreamingFileEntry file);

    const Ref<AssetManager> _assets;
    const StreamingAssets _installed;
    std::optional<Dictionary<std::string, FileFinder>> _fileKeys;
};

} // namespace Brackwen::Client
