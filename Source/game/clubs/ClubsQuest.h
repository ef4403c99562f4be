#pragma once
// The event that tells quests about the player's actions in the club.
#include "game/clubbingo/ClubZidorSharedView.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;

struct ClubsQuest {
    enum class InteractionType : int32_t { Claim, Request, FillRequest, Blackout, BallCall };

    ClubZidorBall BallCalled; // only set for BallCall
    bool IsBlackedOut = false;
    Ref<ProtoResource> Collectable; // the sticker; only set for sticker requests
    InteractionType Interaction = InteractionType::Claim;
    bool IsHelp() const noexcept { return Interaction == InteractionType::FillRequest; } // whether a sticker was given
    static void Describe(DescriptionOf<ClubsQuest>& type);
};
void Describe(DescriptionOf<ClubsQuest::InteractionType>& type);

} // namespace Brackwen::Sim::Proto
