#include "game/zidor/round/ZidorSimDTO.h"

#include "content/IProtoResolver.h"
#include "game/adventures/ProtoAdventurePoint.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/EventLootTables.h"
#include "game/quests/StickerCollections.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ZidorAwards.h"

namespace Vintrel::Sim::ZidorSim {

const PersistenceID ZidorSimDTO::PID("zidor_sim_dto");

void ZidorSimDTO::Describe(DescriptionOf<ZidorSimDTO>& type) {
    using Self = ZidorSimDTO;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, ExternalIDs, Ticket, IsHosted, SimSeed, NumCardsToPlay, BetLevel, AdventurePointStars,
            BonusPowerupIndex, Powerups, PowerupMultipliers, AdventurePointProto, Proto, EventLootTables, ZidorRoundels,
            ActiveEventProtos, CurrentEventCollection, CurrentBonusRoundCollection)
    QZ_EACH(QZ_SERIALIZED_FIELD, AutoDaubActive, DaubHintsActive, EventBoostActive, PassPointBoostActive, PlayedGames,
            PlayerLevel, IsInValidGuild, IsClubZidorEnabled, UnlockedZidorPass, IsBonusRoundActive)
}

Ref<Serialization::TypeHandler::Cache> ZidorSimDTOArchiver::CreateNewCache() const {
    auto cache = DefaultArchiver::CreateNewCache();
    TryRegisterLoad(*cache, _protoResolver);
    return cache;
}

} // namespace Vintrel::Sim::ZidorSim
