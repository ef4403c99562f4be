#pragma once
// Reads files that are installed with the game, such as its compiled content and its texts.
//
//     const StreamingAssets files("Data/streaming");
//     std::vector<uint8_t> content = files.LoadStreamingAssetBytes("protoData_app.bytes");
//
// Throws IOException if a file can't be read.
#include "screens/assets/DataAsset.h"

namespace Brackwen::Client {

class StreamingAssets {
public:
    explicit StreamingAssets(std::string folder) : _folder(std::move(folder)) {}

    bool Has(std::string_view path) const;
    Ref<DataAsset> LoadStreamingAsset(std::string_view path) const;
    std::vector<uint8_t> LoadStreamingAssetBytes(std::string_view path) const;
    std::string LoadStreamingAssetText(std::string_view path) const;

private:
    std::string PathOf(std::string_view path) const;

    std::string _folder;
};

} // namespace Brackwen::Client
