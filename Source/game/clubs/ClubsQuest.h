#pragma once
// The player did something with his club. For quests.
#include "content/Names.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;

struct ClubZidorBall {
    int32_t Value = 0;        // its number
    int64_t CellCallerID = 0; // the member who calls it
    static void Describe(DescriptionOf<ClubZidorBall>& type);
};

struct ClubsQuest {
    enum class InteractionType : int32_t { Claim, Request, FillRequest, Blackout, BallCall };

    ClubZidorBall BallCalled; // for BallCall
    bool IsBlackedOut = false;
    Ref<ProtoResource> Collectable; // the sticker, for requests
    InteractionType Interaction = InteractionType::Claim;
    static void Describe(DescriptionOf<ClubsQuest>& type);
};
void Describe(DescriptionOf<ClubsQuest::InteractionType>& type);

} // namespace Brackwen::Sim::Proto
