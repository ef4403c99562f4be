#include "screens/assets/StreamingAssets.h"

#include "runtime/io/Files.h"

#include <filesystem>

namespace Brackwen::Client {

std::string StreamingAssets::PathOf(std::string_view path) const { return std::filesystem::path(_folder) / path; }

bool StreamingAssets::Has(std::string_view path) const { return FileExists(PathOf(path)); }

Ref<DataAsset> StreamingAssets::LoadStreamingAsset(std::string_view path) const {
    return New<DataAsset>(LoadStreamingAssetBytes(path));
}

std::vector<uint8_t> StreamingAssets::LoadStreamingAssetBytes(std::string_view path) const {
    return ReadBinaryFile(PathOf(path));
}

std::string StreamingAssets::LoadStreamingAssetText(std::string_view path) const { return ReadTextFile(PathOf(path)); }

} // namespace Brackwen::Client
