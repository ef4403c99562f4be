#pragma once
// Files that the game asks for by a key, such as its sounds: some are installed with it, others come in packages. Where
// both have one, the package's counts.
//
//     const auto files = New<ContentFiles>(assets, StreamingAssets(folder));
//     if (const auto bank = files->LoadFileData("town.bank")) Play(*bank);             // holds up the thread
//     if (Task<Bytes> bank = files->LoadFileDataAsync("town.bank")) Play(co_await bank);
//
// Which files there are is settled when the first one is asked for.
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

class ContentFiles final : public Object {
public:
    using Bytes = std::vector<uint8_t>;

    ContentFiles(Ref<AssetManager> assets, StreamingAssets installed)
        : _assets(std::move(assets)), _installed(std::move(installed)) {}

    std::optional<Bytes> LoadFileData(std::string_view key); // nothing for a key that nobody has
    Task<Bytes> LoadFileDataAsync(std::string_view key);     // no task for one

    // Copies what is installed to where files of packages go, but for what packages bring themselves.
    Task<> SaveStreamingFilesToData();

private:
    struct FileFinder {
        std::string path; // installed, if there is no package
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
