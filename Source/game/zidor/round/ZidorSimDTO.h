#pragma once
// The parameters of a round of bingo. The meta game creates this record when the player starts a round, and saves it in
// the player's store. If the player plays alone, the phone builds the round from this record. Otherwise, the room's
// host builds the round from a copy with a different seed (ZidorSimBuilder.h).
#include "content/ProtoRef.h"
#include "game/shared/SharedKeyExternalIDs.h"
#include "game/zidor/Names.h"
#include "runtime/collections/Dictionary.h"
#include "simulation/persistency/DefaultArchiver.h"

namespace Brackwen::Sim::Proto {
class ProtoAdventurePoint;
class ProtoEventLootTable;
class ProtoPowerup;
class ProtoScheduledEvent;
class ProtoStickerCollection;
class ProtoZidorBetLevel;
class ProtoZidorRoom;
class ProtoZidorRoundel;
} // namespace Brackwen::Sim::Proto

namespace Vintrel::Sim::ZidorSim {

class ZidorSimDTO final : public Object {
public:
    static const PersistenceID PID; // the record's id in the player's store

    static void Describe(DescriptionOf<ZidorSimDTO>& type);

    SharedKeyExternalIDs ExternalIDs;
    int64_t Ticket = 0;    // returned with the round's result (zidor/meta/ZidorGameSession.h)
    bool IsHosted = false; // whether the player plays with others
    int64_t SimSeed = 0;
    int32_t NumCardsToPlay = 0;
    ProtoRef<ProtoZidorBetLevel> BetLevel;
    int32_t AdventurePointStars = 0;
    int32_t BonusPowerupIndex = 0;                                  // an index into `Powerups`
    Array<ProtoRef<ProtoPowerup>> Powerups;                         // brought by the player, in activation order
    Dictionary<ProtoRef<ProtoPowerup>, int32_t> PowerupMultipliers; // for the initial powerups on the cards
    ProtoRef<ProtoAdventurePoint> AdventurePointProto;
    ProtoRef<ProtoZidorRoom> Proto;
    Array<ProtoRef<ProtoEventLootTable>> EventLootTables;
    Array<ProtoRef<ProtoZidorRoundel>> ZidorRoundels;
    Array<ProtoRef<ProtoScheduledEvent>> ActiveEventProtos;
    ProtoRef<ProtoStickerCollection> CurrentEventCollection, CurrentBonusRoundCollection;
    bool AutoDaubActive = false, DaubHintsActive = false, EventBoostActive = false, PassPointBoostActive = false;
    int32_t PlayedGames = 0; // rounds played before this one
    int32_t PlayerLevel = 0;
    bool IsInValidGuild = false, IsClubZidorEnabled = false, UnlockedZidorPass = false, IsBonusRoundActive = false;
};

// Deserializes ZidorSimDTOs with references to the resolver's content.
class ZidorSimDTOArchiver final : public DefaultArchiver<ZidorSimDTO> {
public:
    explicit ZidorSimDTOArchiver(Ref<IProtoResolver> protoResolver) : _protoResolver(std::move(protoResolver)) {}

protected:
    Ref<Serialization::TypeHandler::Cache> CreateNewCache() const override;

private:
    Ref<IProtoResolver> _protoResolver;
};

} // namespace Vintrel::Sim::ZidorSim
