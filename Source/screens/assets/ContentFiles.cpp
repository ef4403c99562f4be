#include "screens/assets/ContentFiles.h"

#include "runtime/io/Files.h"

#include <fstream>

namespace Brackwen::Client {

const ContentFiles::FileFinder* ContentFiles::Find(std::string_view key) {
    if (!_fileKeys) BuildFileKeys();
    const FileFinder* file = _fileKeys->Find(key);
    if (file) _assets->RecordRequest(std::string(key));
    return file;
}

void ContentFiles::BuildFileKeys() {
    _fileKeys.emplace();
    if (_assets->RemoteManifest.IsEmpty()) return;
    if (_assets->BuiltinManifest)
        for (const StreamingFileEntry& file : _assets->BuiltinManifest->StreamingFiles())
            if (!file.key.empty()) _fileKeys->TryAdd(file.key, {.path = file.sourcePath, .size = file.size});
    for (const auto& [name, manifest] : _assets->RemoteManifest)
        for (const Ref<PackageEntry>& package : manifest->Packages()) {
            int64_t offset = 0;
            // If a bundle is null, the files after it can't be located. Adding the package's size makes ExtractFile
            // throw for them.
            for (const Ref<BundleEntry>& bundle : package->bundles) offset += bundle ? bundle->size : package->size;
            for (const FileEntry& file : package->files) {
                const FileFinder* known = _fileKeys->Find(file.key);
                if (!file.key.empty() && (!known || !known->package))
                    (*_fileKeys)[file.key] = {file.path, file.size, package, offset};
                offset += file.size;
            }
        }
}

ContentFiles::Bytes ContentFiles::ExtractFile(const FileFinder& file) const {
    if (file.size > file.package->size - file.offset)
        throw FormatException("The package " + file.package->name + " holds less than it should.");
    std::ifstream packed(_assets->Files->GetCachePath(*file.package, false), std::ios::binary);
    Bytes bytes(static_cast<size_t>(file.size));
    if (!packed.seekg(file.offset).read(reinterpret_cast<char*>(bytes.data()), file.size))
        throw IOException("The package " + file.package->name + " can't be read.");
    return bytes;
}

std::optional<ContentFiles::Bytes> ContentFiles::LoadFileData(std::string_view key) {
    const FileFinder* file = Find(key);
    if (!file) return std::nullopt;
    if (!file->package) return _installed.LoadStreamingAssetBytes(file->path);
    const AssetFileCache& files = *_assets->Files;
    if (files.HasSentinel(*file->package) && files.IsCached(file->path, file->size))
        return ReadBinaryFile(files.GetCachePathForKey(file->path));
    _assets->FetchImmediate(*file->package);
    Bytes bytes = ExtractFile(*file);
    files.Write(file->path, bytes);
    return bytes;
}

Task<ContentFiles::Bytes> ContentFiles::LoadFileDataAsync(std::string_view key) {
    const FileFinder* file = Find(key);
    if (!file) return {};
    if (file->package) return LoadFromPackage(*file);
    return _assets->Content->Worker().Run(
        [installed = _installed, path = file->path] { return installed.LoadStreamingAssetBytes(path); });
}

Task<ContentFiles::Bytes> ContentFiles::LoadFromPackage(FileFinder file) {
    const auto request = _assets->Content->RequestContent(file.package);
    const bool isComplete = co_await request->AsyncTask;
    // The request also fails if another file in the package is damaged. This file can be used if it is cached.
    if (!isComplete && !_assets->Files->IsCached(file.path, file.size))
        throw IOException(file.package->name + ": " + request->ErrorText(), request->Failure());
    const Turn turn = co_await _assets->Content->Queues().Take(file.path);
    co_return co_await _assets->Content->Worker().Run(
        [path = _assets->Files->GetCachePathForKey(file.path)] { return ReadBinaryFile(path); });
}

Task<> ContentFiles::SaveStreamingFilesToData() {
    const Ref<AssetManifest> manifest = _assets->BuiltinManifest;
    if (!manifest) co_return;
    HashSet<std::string> packaged;
    for (const Ref<PackageEntry>& package : manifest->Packages())
        for (const FileEntry& file : package->files) packaged.Add(file.path);
    std::vector<Task<>> copies; // started together, because each copy ends in a later frame
    for (const StreamingFileEntry& file : manifest->StreamingFiles())
        if (!packaged.Contains(file.targetPath)) copies.push_back(CopyToData(file));
    co_await WhenAll(copies);
}

Task<> ContentFiles::CopyToData(StreamingFileEntry file) {
    const Turn turn = co_await _assets->Content->Queues().Take(file.targetPath);
    co_await _assets->Content->Worker().Run([installed = _installed, file, files = _assets->Files] {
        const Bytes content = installed.LoadStreamingAssetBytes(file.sourcePath);
        try { // writing takes much longer than reading, and the login waits for all copies
            if (ReadBinaryFile(files->GetCachePathForKey(file.targetPath)) == content) return;
        } catch (const IOException&) { // the copy is missing or damaged
        }
        files->Write(file.targetPath, content);
    });
}

} // namespace Brackwen::Client
