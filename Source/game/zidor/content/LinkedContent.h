#pragma once
// Content of other features that rooms name. Rounds need no more of it than this.
#include "game/zidor/content/PowerupEntries.h"

namespace Brackwen::Sim::Proto {

class ProtoBattlePass;

class ProtoScheduledEvent final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoScheduledEvent>& type);

    Array<Ref<EventPreplacedPowerups>> PreplacedPowerups; // on the cards of its rooms, while it runs
    Ref<ProtoBattlePass> BattlePass;                      // may be missing
};

class ProtoBonusRound final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoBonusRound>& type);
};

class ProtoFTUESequence final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoFTUESequence>& type);
};

} // namespace Brackwen::Sim::Proto
