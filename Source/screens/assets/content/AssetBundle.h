#pragma once
// Assets in one file. Its index is read when it is opened, each asset when it is asked for.
//
//     Engine::WriteFileWhole(path, PackAssets({{"UI/Harbour", json}, {"rooms/harbour", svg}}));
//     const Ref<AssetBundle> bundle = New<AssetBundle>("town", path);      // throws if the file isn't a bundle
//     if (bundle->Contains("UI/Harbour")) Parse(bundle->Load("UI/Harbour"));
//
// The file: "QZAB", the number of assets, the name and the length of each, then their contents in the same order.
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
    std::string Load(std::string_view asset) const; // KeyNotFoundException if it isn't there

private:
    struct Place {
        int64_t offset, size;
    };
    const std::string _name, _path; // the file isn't kept open: there are more bundles than a process can open
    Dictionary<std::string, Place> _assets;
};

} // namespace Brackwen::Client
