#pragma once
// Lists the assets of one version of the game: bundles, packages that combine several bundles and other files in one
// download, and files that are installed with the app. Entries are identified by the hash of their content.
//
//     Ref<AssetManifest> manifest = AssetManifest::Create(text);
//     if (Ref<BundleEntry> bundle = manifest->GetBundleContainingAsset("UI/Harbour")) Download(bundle->hash);
//     for (const auto& entry : manifest->GetDownloadGroupByName("All")->FindDownloadEntries(IsMissing)) …
//
//     {"version": 3, "streamingFiles": [], "packages": [], "groups": {},
//      "bundles": [{"name": "town", "hash": "5f02", "size": 830, "assets": ["UI/Harbour", "UI/Market"]}]}
//
// Manifests aren't trusted. Entries without a hash are logged and skipped, and so are entries whose hash or path points
// outside the intended folder.
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/objects/Ref.h"
#include "runtime/text/Strings.h"

#include <functional>
#include <vector>

namespace Brackwen::Client {

// Only informational: how an entry is unpacked depends on its class and on BundleEntry::packed.
enum class CompressionType : uint8_t { None, LZMA, LZ4, Package };
std::string_view NameOf(CompressionType type) noexcept;

struct DownloadEntry : Object {
    virtual ~DownloadEntry() = default;

    std::string name, hash;
    int64_t size = 0; // size of the download in bytes
    CompressionType compression = CompressionType::None;
};

struct BundleEntry final : DownloadEntry {
    std::vector<std::string> assets, dependencies; // names of the assets, and of the bundles that this one needs
    bool packed = true;                            // whether the download is compressed with gzip
};

struct FileEntry {
    std::string key, path; // the name by which the game loads the file, and its path in the download folder
    int64_t size = 0;
};

// The download consists of the bundles, followed by the files, without gaps.
struct PackageEntry final : DownloadEntry {
    std::vector<Ref<BundleEntry>> bundles; // null for bundles that the manifest doesn't contain
    std::vector<FileEntry> files;
};

struct StreamingFileEntry { // a file that is installed with the app
    std::string key, sourcePath, targetPath;
    int64_t size = 0;
};

struct AssetGroup final : Object {
    using Predicate = std::function<bool(const DownloadEntry&)>;

    explicit AssetGroup(std::string name_ = {}) : name(std::move(name_)) {}

    std::string name;
    std::vector<Ref<PackageEntry>> packages;
    std::vector<Ref<BundleEntry>> bundles, dynamicBundles; // dynamic bundles are only downloaded on demand

    Ref<BundleEntry> GetBundleByName(std::string_view bundle) const; // null for dynamic bundles
    Ref<BundleEntry> GetBundleContainingAsset(std::string_view asset) const;
    Ref<PackageEntry> GetPackageByName(std::string_view package) const;
    Ref<PackageEntry> GetPackageContainingBundle(const Ref<BundleEntry>& bundle) const;
    // Returns the wanted packages, and the wanted bundles that aren't part of them.
    std::vector<Ref<DownloadEntry>> FindDownloadEntries(const Predicate& isWanted = nullptr) const;
};

class AssetManifest final : public Object {
public:
    static constexpr int32_t Version = 3;

    AssetManifest() { _groups.Add("All", _everything); }
    static Ref<AssetManifest> Create(std::string_view text);           // throws if `text` is invalid
    static Ref<AssetManifest> CreateFromFile(const std::string& path); // an empty manifest if there is no file

    // Returns the manifest as JSON, with `dynamic` in place of its own dynamic bundles. Also sorts the manifest's
    // bundles, and the assets in each bundle, by name.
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

    // Both functions ignore dynamic bundles.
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
