#pragma once
// Reports what a round of bingo did for the bonus round of a live event (BonusRounds.h), for the telemetry.
//
//     sim.Publish(BonusRoundGameEvent::Of(sim, message->RoomItemLoot, collection, chipsAdded));
//
// The chips that a collection would pay are drawn like any reward, from the player's random numbers. So this report has
// to be made whenever the awards of a round are applied, even if nothing reads it.
#include "core/numbers/FixedPointNumber.h"
#include "game/loot/GeneratedLoot.h"

namespace Brackwen::Sim::Proto {
class ProtoStickerCollection;
}

namespace Brackwen::Sim::Meta {

class MetaSimulation;

// How far the player is with one kind of sticker.
struct BonusGameEventParam {
    int32_t MilestoneIndex = 0, RecompletionIndex = 0; // the level, and how often the levels have started over
    int32_t ItemIndex = 0;                             // among the stickers of its collection
    int32_t ItemSum = 0, ItemTarget = 0, ItemAdded = 0;
    int32_t ItemNextCollectionSum = 0; // stickers left over for the next level
    double Progression = 0;            // how much of the whole collection the player has, up to 1
    int32_t ChipAdded = 0, ChipSum = 0;
    std::string Segment, SeasonId;
    static void Describe(DescriptionOf<BonusGameEventParam>& type);
};

struct BonusRoundGameEvent {
    std::vector<GeneratedLoot> Loots; // stickers that the round has brought
    ProtoRef<Proto::ProtoStickerCollection> ProtoStickerCollection;
    FixedPointNumber ChipsAdd;
    std::vector<BonusGameEventParam> Items; // one for each kind; empty if there is no such live event
    static void Describe(DescriptionOf<BonusRoundGameEvent>& type);

    static BonusRoundGameEvent Of(MetaSimulation& sim, std::vector<GeneratedLoot> loots,
                                  const ProtoRef<Proto::ProtoStickerCollection>& collection, FixedPointNumber chipsAdd);
};

} // namespace Brackwen::Sim::Meta
