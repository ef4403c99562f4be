#pragma once
// Telemetry about what a round of bingo contributed to the bonus round of a live event (BonusRounds.h).
//
//     sim.Publish(BonusRoundGameEvent::Of(sim, message->RoomItemLoot, collection, chipsAdded));
//
// Creating the report advances the player's random number generator, because the chips for the collection are rolled
// like any reward. So the report must be created whenever the awards of a round are applied, even if nothing reads it.
#include "core/numbers/FixedPointNumber.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Proto {
class ProtoStickerCollection;
}

namespace Brackwen::Sim::Meta {

class MetaSimulation;

// The player's progress with one kind of sticker.
struct BonusGameEventParam {
    int32_t MilestoneIndex = 0, RecompletionIndex = 0; // the level's index, and how often the levels have started over
    int32_t ItemIndex = 0;                             // the sticker's index in its collection
    int32_t ItemSum = 0, ItemTarget = 0, ItemAdded = 0;
    int32_t ItemNextCollectionSum = 0; // stickers left over for the next level
    double Progression = 0;            // the completed fraction of the collection, from 0 to 1
    int32_t ChipAdded = 0, ChipSum = 0;
    std::string Segment, SeasonId;
    static void Describe(DescriptionOf<BonusGameEventParam>& type);
};

struct BonusRoundGameEvent {
    std::vector<GeneratedLoot> Loots; // stickers won in the round
    ProtoRef<Proto::ProtoStickerCollection> ProtoStickerCollection;
    FixedPointNumber ChipsAdd;
    std::vector<BonusGameEventParam> Items; // one for each kind of sticker won; empty if no bonus round is active
    static void Describe(DescriptionOf<BonusRoundGameEvent>& type);

    static BonusRoundGameEvent Of(MetaSimulation& sim, std::vector<GeneratedLoot> loots,
                                  const ProtoRef<Proto::ProtoStickerCollection>& collection, FixedPointNumber chipsAdd);
};

} // namespace Brackwen::Sim::Meta
