#include "game/player/PlayerConfigHashes.h"

#include "runtime/text/Strings.h"
#include "serialization/Markup.h"

namespace DCC::Shared {

void PlayerConfigHashes::Describe(DescriptionOf<PlayerConfigHashes>& type) {
    type.Base<SimObject>().Mark(Serialization::SerializedType().PostDeserialize(&PlayerConfigHashes::ReadStored));
    type.Constructor<>();
    type.Field("_dataAsCsv", &PlayerConfigHashes::_dataAsCsv).Mark(Serialization::SerializedField());
}

void PlayerConfigHashes::SetData(std::string_view collectionCsv) {
    _data.Clear();
    for (std::string_view hash : Split(collectionCsv, ','))
        if (!hash.empty()) _data.Add(std::string(hash));
    _dataAsCsv = Join(_data, ",");
}

} // namespace DCC::Shared
