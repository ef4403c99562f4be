#pragma once
// An event for quests: the player did something in the club.
#include "game/clubbingo/ClubZidorSharedView.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;

struct ClubsQuest {
    enum class InteractionType : int32_t { Claim, Request, FillRequest, Blackout, BallCall };

    ClubZidorBall BallCalled; // for BallCall
    bool IsBlackedOut = false;
    Ref<ProtoResource> Collectable; // the sticker, for requests
    InteractionType Interaction = InteractionType::Claim;
    bool IsHelp() const noexcept { return Interaction == InteractionType::FillRequest; } // the player gave a sticker
    static void Describe(DescriptionOf<ClubsQuest>& type);
};
void Describe(DescriptionOf<ClubsQuest::InteractionType>& type);

} // namespace Brackwen::Sim::Proto
