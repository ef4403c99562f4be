#include "game/clubs/ClubsQuest.h"

#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

QZ_RECORD(ClubsQuest, BallCalled, IsBlackedOut, Collectable, Interaction)
void Describe(DescriptionOf<ClubsQuest::InteractionType>& type) {
    using Self = ClubsQuest::InteractionType;
    type.Inside<ClubsQuest>();
    QZ_EACH(QZ_ENUMERATOR, Claim, Request, FillRequest, Blackout, BallCall)
}

} // namespace Brackwen::Sim::Proto
