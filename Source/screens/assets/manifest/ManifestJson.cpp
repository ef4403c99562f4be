// Reads and writes manifests as JSON.
#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Files.h"
#include "runtime/io/Files.h"
#include "runtime/text/Collation.h"
#include "screens/assets/manifest/AssetManifest.h"

namespace Brackwen::Client {

using Core::QzLogger;

static constexpr std::array<std::string_view, 4> cCompressionNames{"None", "LZMA", "LZ4", "Package"};

std::string_view NameOf(CompressionType type) noexcept { return cCompressionNames[static_cast<size_t>(type)]; }

class ManifestReader {
public:
    explicit ManifestReader(AssetManifest& manifest) : _manifest(manifest) {}

    void Read(const JsonValue& json) {
        for (const JsonValue& file : json["streamingFiles"].As<JsonArray>()) ReadStreamingFile(file);
        ReadBundles(json["bundles"].As<JsonArray>(), _manifest._everything->bundles);
        if (const auto* dynamic = json["dynamicBundles"].TryAs<JsonArray>())
            ReadBundles(*dynamic, _manifest._everything->dynamicBundles);
        for (const JsonValue& package : json["packages"].As<JsonArray>()) ReadPackage(package);
        for (const auto& [name, group] : json["groups"].As<JsonObject>()) ReadGroup(name, group);
    }

private:
    static std::string GetText(const JsonValue& json, std::string_view key) {
        return Json::GetValue<std::string>(json, key);
    }
    static int64_t GetSize(const JsonValue& json) {
        const auto size = Json::GetValue<int64_t>(json, "size");
        if (size < 0) throw FormatException("Its size is negative.");
        return size;
    }
    // Returns a path from the manifest. Replaces backslashes, because the manifest may have been written on Windows.
    // Throws if the path points outside the folder that it is relative to.
    static std::string GetSafePath(const JsonValue& json, std::string_view key) {
        std::string path = Replace(GetText(json, key), "\\", "/");
        Engine::JoinBelow("/", path);
        return path;
    }
    // Logs and skips the entry if `work` throws, for instance because of an unsafe path.
    template<class Work> static void SkipUnlessValid(const JsonValue& json, const Work& work) {
        try {
            work();
        } catch (const Exception& e) {
            QzLogger::LogError("Content", "The manifest's entry {0} is refused. {1}", json.ToJson(), e.Message());
        }
    }

    static void ReadDownload(const JsonValue& json, DownloadEntry& entry) {
        entry.name = GetText(json, "name");
        entry.hash = GetSafePath(json, "hash");
        entry.size = GetSize(json);
        const std::string compression = GetText(json, "compression"); // name or number of the compression type
        for (size_t type = 0; type < cCompressionNames.size(); ++type)
            if (compression == cCompressionNames[type] || compression == std::to_string(type))
                entry.compression = static_cast<CompressionType>(type);
    }

    void ReadStreamingFile(const JsonValue& json) {
        SkipUnlessValid(json, [&] {
            _manifest._streamingFiles.push_back({GetText(json, "key"), GetSafePath(json, "sourcePath"),
                                                 GetSafePath(json, "targetPath"), GetSize(json)});
        });
    }

    void ReadBundles(const JsonArray& list, std::vector<Ref<BundleEntry>>& bundles) {
        for (const JsonValue& json : list)
            SkipUnlessValid(json, [&] {
                const auto bundle = New<BundleEntry>();
                ReadDownload(json, *bundle);
                bundle->packed = Json::GetValue(json, "packed", true);
                bundle->assets = Json::GetValueAsList<std::string>(json, "assets").value_or(std::vector{bundle->name});
                bundle->dependencies =
                    Json::GetValueAsList<std::string>(json, "dependencies").value_or(std::vector<std::string>());
                bundles.push_back(bundle);
                _manifest._downloadsByHash[bundle->hash] = bundle;
                if (!bundle->name.empty()) _manifest._bundlesByName[bundle->name] = bundle;
                for (const std::string& asset : bundle->assets) _manifest._assetNameToBundle[asset] = bundle;
            });
    }
    std::vector<Ref<BundleEntry>> FindBundles(const JsonValue& json) const {
        std::vector<Ref<BundleEntry>> bundles;
        for (const JsonValue& name : json["bundles"].As<JsonArray>())
            bundles.push_back(_manifest.GetBundleByName(name.As<std::string>()));
        return bundles;
    }

    void ReadPackage(const JsonValue& json) {
        const std::vector<Ref<BundleEntry>> bundles = FindBundles(json);
        const JsonArray& files = json["files"].As<JsonArray>();
        SkipUnlessValid(json, [&] {
            const auto package = New<PackageEntry>();
            ReadDownload(json, *package);
            package->bundles = bundles;
            for (const JsonValue& file : files)
                package->files.push_back({GetText(file, "key"), GetSafePath(file, "path"), GetSize(file)});
            _manifest._everything->packages.push_back(package);
            _manifest._downloadsByHash[package->hash] = package;
        });
    }

    void ReadGroup(const std::string& name, const JsonValue& json) {
        const auto group = New<AssetGroup>(name);
        group->bundles = FindBundles(json);
        std::erase(group->bundles, nullptr);
        for (const JsonValue& package : json["packages"].As<JsonArray>())
            if (const auto known = _manifest.GetPackageByName(package.As<std::string>()))
                group->packages.push_back(known);
        _manifest._groups[name] = group;
    }

    AssetManifest& _manifest;
};

Ref<AssetManifest> AssetManifest::Create(std::string_view text) {
    const auto manifest = New<AssetManifest>();
    if (!IsBlank(text)) ManifestReader(*manifest).Read(JsonValue::Parse(text));
    return manifest;
}

Ref<AssetManifest> AssetManifest::CreateFromFile(const std::string& path) {
    return Create(FileExists(path) ? ReadTextFile(path) : "");
}

namespace {

template<class Entry> JsonArray NamesOf(const std::vector<Ref<Entry>>& entries) {
    JsonArray names;
    for (const auto& entry : entries)
        if (entry && !entry->name.empty()) names.Add(entry->name);
    return names;
}
JsonArray ListOf(const std::vector<std::string>& texts) { return JsonArray({texts.begin(), texts.end()}); }

JsonObject WriteDownload(const DownloadEntry& entry) {
    return {
        {"name", entry.name}, {"hash", entry.hash}, {"size", entry.size}, {"compression", NameOf(entry.compression)}};
}

JsonArray WriteBundles(const std::vector<Ref<BundleEntry>>& bundles) {
    JsonArray list;
    for (const auto& bundle : bundles) {
        if (bundle->assets.empty()) continue;
        std::vector<std::string>& assets = bundle->assets;
        std::ranges::stable_sort(assets,
                                 [](const auto& a, const auto& b) { return CompareNamesIgnoringCase(a, b) < 0; });
        JsonObject json = WriteDownload(*bundle);
        if (!bundle->packed) json.Set("packed", false);
        if (assets != std::vector{bundle->name}) json.Set("assets", ListOf(assets));
        if (!bundle->dependencies.empty()) json.Set("dependencies", ListOf(bundle->dependencies));
        list.Add(json);
    }
    return list;
}

JsonArray WritePackages(const std::vector<Ref<PackageEntry>>& packages) {
    JsonArray list;
    for (const auto& package : packages) {
        if (package->bundles.empty() && package->files.empty()) continue;
        JsonArray files;
        for (const FileEntry& file : package->files)
            files.Add(JsonObject{{"key", file.key}, {"path", file.path}, {"size", file.size}});
        JsonObject json = WriteDownload(*package);
        json.Set("bundles", NamesOf(package->bundles));
        json.Set("files", files);
        list.Add(json);
    }
    return list;
}

} // namespace

std::string AssetManifest::Save(const std::vector<Ref<BundleEntry>>& dynamic) {
    JsonArray files;
    for (const StreamingFileEntry& file : _streamingFiles)
        files.Add(JsonObject{
            {"key", file.key}, {"sourcePath", file.sourcePath}, {"targetPath", file.targetPath}, {"size", file.size}});
    std::vector<Ref<BundleEntry>>& bundles = _everything->bundles;
    std::ranges::stable_sort(
        bundles, [](const auto& a, const auto& b) { return CompareNamesIgnoringCase(a->name, b->name) < 0; });
    JsonObject groups;
    for (const auto& [name, group] : _groups)
        if (name != "All")
            groups.Set(name, JsonObject{{"name", name},
                                        {"bundles", NamesOf(group->bundles)},
                                        {"packages", NamesOf(group->packages)}});
    return JsonValue(JsonObject{{"version", Version},
                                {"streamingFiles", files},
                                {"bundles", WriteBundles(bundles)},
                                {"dynamicBundles", WriteBundles(dynamic)},
                                {"packages", WritePackages(Packages())},
                                {"groups", groups}})
        .ToJson(true);
}

} // namespace Brackwen::Client
