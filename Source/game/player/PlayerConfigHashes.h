#pragma once
// The hashes of the content patch files that target the player, as stored in the player's state.
//
//     _configHashes = AddChild(New<PlayerConfigHashes>());
//     _configHashes->SetData("a1b2,c3d4");
//     _configHashes->GetData().Contains("a1b2")
#include "content/patches/Names.h"
#include "runtime/collections/HashSet.h"
#include "simulation/SimObject.h"

namespace DCC::Shared {

class PlayerConfigHashes : public SimObject {
public:
    static void Describe(DescriptionOf<PlayerConfigHashes>& type);

    void SetData(std::string_view collectionCsv);
    const HashSet<std::string>& GetData() const noexcept { return _data; }
    std::string ToString() const override { return "PlayerConfigHashes[" + _dataAsCsv + ']'; }

private:
    void ReadStored() { SetData(std::string(_dataAsCsv)); }

    std::string _dataAsCsv; // the hashes in their stored format
    HashSet<std::string> _data;
};

} // namespace DCC::Shared
