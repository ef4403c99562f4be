#pragma once
// A file that contains assets. The constructor only reads the index, and Load() reads a single asset.
//
//     Engine::WriteFileWhole(path, PackAssets({{"UI/Harbour", json}, {"rooms/harbour", svg}}));
//     const Ref<AssetBundle> bundle = New<AssetBundle>("town", path);      // throws if the file isn't a bundle
//     if (bundle->Contains("UI/Harbour")) Parse(bundle->Load("UI/Harbour"));
//
// File format: "QZAB", the size of the index, the index (the number of assets, then the name and size of each), and the
// contents of the assets in the same order.
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/objects/Ref.h"

namespace Brackwen::Client {

std::string PackAssets(const Dictionary<std::string, std::string>& assets);

class AssetBundle final : public Object {
public:
    AssetBundle(std::string name, const std::string& path);

    const std::string& Name() const noexcept { return _name; }
    bool Contains(std::string_view asset) const { return _assets.Contains(asset); }
    std::string Load(std::string_view asset) const; // throws KeyNotFoundException if there is no such asset

private:
    struct Location {
        int64_t offset, size;
    };
    const std::string _name, _path; // the file isn't kept open, because the number of open files is limited
    Dictionary<std::string, Location> _assets;
};

} // namespace Brackwen::Client
