#include "game/shared/SharedKey.h"

#include "core/config/Json.h"
#include "core/hashing/FNVHasher.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim {

QZ_SERIALIZED_RECORD(SharedKeyExternalIDs, QzID, GuildID)

SharedKeyExternalIDs SharedKeyExternalIDs::FromJson(const JsonValue& json) {
    SharedKeyExternalIDs ids;
    ids.QzID = Json::GetValue<int64_t>(json, "qzid", ids.QzID);
    ids.GuildID = Json::GetValue<std::string>(json, {"groups", "guild"}, ids.GuildID);
    return ids;
}

ISharedKey::ISharedKey(const std::string& uniqueName)
    : _uniqueID(Hashing::HashingExt::FNVHash(uniqueName)), _persistenceID(uniqueName) {}

} // namespace Brackwen::Sim
