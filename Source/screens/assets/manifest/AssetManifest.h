#pragma once
// The downloads for one version of the game: bundles of assets; packages, which hold several bundles and other files in
// one download; and the files that come with the app. Entries are identified by the hash of their content.
//
//     Ref<AssetManifest> manifest = AssetManifest::Create(text);
//     if (Ref<BundleEntry> bundle = manifest->GetBundleContainingAsset("UI/Harbour")) Download(bundle->hash);
//     for (const auto& entry : manifest->GetDownloadGroupByName("All")->FindDownloadEntries(IsMissing)) …
//
//     {"version": 3, "streamingFiles": [], "packages": [], "groups": {},
//      "bundles": [{"name": "town", "hash": "5f02", "size": 830, "assets": ["UI/Harbour", "UI/Market"]}]}
//
// Manifests aren't trusted: entries without a hash, and those whose hash or path would lead out of its folder, are left
// out and logged.
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/objects/Ref.h"
#include "runtime/text/Strings.h"

#include <functional>
#include <vector>

namespace Brackwen::Client {

enum class CompressionType : uint8_t {
    None,
    LZMA,
    LZ4,
    Package
}; // only for the log: an entry's class decides how it is unpacked
std::string_view NameOf(CompressionType type) noexcept;

struct DownloadEntry : Object {
    virtual ~DownloadEntry() = default;

    std::string name, hash;
    int64_t size = 0; // bytes of the download
    CompressionType compression = CompressionType::None;
};

struct BundleEntry final : DownloadEntry {
    std::vector<std::string> assets, dependencies; // the latter are names of bundles
    bool packed = true;                            // with gzip
};

struct FileEntry {
    std::string key, path; // the name by which the game loads the file; its path in the download folder
    int64_t size = 0;
};

// The download holds the bundles, and then the files, one right after the other.
struct PackageEntry final : DownloadEntry {
    std::vector<Ref<BundleEntry>> bundles; // null for names that aren't in the manifest
    std::vector<FileEntry> files;
};

struct StreamingFileEntry { // comes with the app
    std::string key, sourcePath, targetPath;
    int64_t size = 0;
};

struct AssetGroup final : Object {
    using Predicate = std::function<bool(const DownloadEntry&)>;

    explicit AssetGroup(std::string name_ = {}) : name(std::move(name_)) {}

    std::string name;
    std::vector<Ref<PackageEntry>> packages;
    std::vector<Ref<BundleEntry>> bundles, dynamicBundles; // the latter are fetched on demand only

    Ref<BundleEntry> GetBundleByName(std::string_view bundle) const; // never a dynamic one
    Ref<BundleEntry> GetBundleContainingAsset(std::string_view asset) const;
    Ref<PackageEntry> GetPackageByName(std::string_view package) const;
    Ref<PackageEntry> GetPackageContainingBundle(const Ref<BundleEntry>& bundle) const;
    // Returns the wanted packages, and the wanted bundles that none of these packages contains.
    std::vector<Ref<DownloadEntry>> FindDownloadEntries(const Predicate& isWanted = nullptr) const;
};

class AssetManifest final : public Object {
public:
    static constexpr int32_t Version = 3;

    AssetManifest() { _groups.Add("All", _everything); }
    static Ref<AssetManifest> Create(std::string_view text);           // throws if it isn't a manifest
    static Ref<AssetManifest> CreateFromFile(const std::string& path); // an empty one if there is no file

    // Returns the manifest as a string that Create reads, with `dynamic` instead of its own dynamic bundles. This sorts
    // the manifest's bundles, and the assets of each, by name.
    std::string Save(const std::vector<Ref<BundleEntry>>& dynamic);

    const std::vector<Ref<PackageEntry>>& Packages() const noexcept { return _everything->packages; }
    const std::vector<Ref<BundleEntry>>& Bundles() const noexcept { return _everything->bundles; }
    const std::vector<Ref<BundleEntry>>& DynamicBundles() const noexcept { return _everything->dynamicBundles; }
    const std::vector<StreamingFileEntry>& StreamingFiles() const noexcept { return _streamingFiles; }

    Ref<BundleEntry> GetBundleByName(std::string_view name) const; // ignores case
    Ref<BundleEntry> GetBundleContainingAsset(std::string_view asset) const;
    Ref<BundleEntry> GetBundleEndingWithAsset(std::string_view asset) const;
    Ref<PackageEntry> GetPackageByName(std::string_view name) const { return _everything->GetPackageByName(name); }
    Ref<PackageEntry> GetPackageContainingBundle(const Ref<BundleEntry>& bundle) const {
        return _everything->GetPackageContainingBundle(bundle);
    }
    // The group "All" contains everything, unless the manifest defines a group of that name.
    Ref<AssetGroup> GetDownloadGroupByName(std::string_view name) const;
    Ref<DownloadEntry> GetDownloadEntryByHash(std::string_view hash) const;

    // These leave out dynamic bundles.
    size_t NumAssets() const;
    int64_t CalculateTotalSize(const AssetGroup::Predicate& isCounted = nullptr) const;

private:
    friend class ManifestReader;

    const Ref<AssetGroup> _everything = New<AssetGroup>("All");
    std::vector<StreamingFileEntry> _streamingFiles;
    Dictionary<std::string, Ref<AssetGroup>> _groups;
    Dictionary<std::string, Ref<DownloadEntry>> _downloadsByHash;
    Dictionary<std::string, Ref<BundleEntry>> _assetNameToBundle;
    Dictionary<std::string, Ref<BundleEntry>, HashIgnoringCase, EqualIgnoringCase> _bundlesByName;
};

} // namespace Brackwen::Client
