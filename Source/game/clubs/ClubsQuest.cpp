#include "game/clubs/ClubsQuest.h"

#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

void ClubsQuest::Describe(DescriptionOf<ClubsQuest>& type) {
    using Self = ClubsQuest;
    QZ_EACH(QZ_RECORD_FIELD, BallCalled, IsBlackedOut, Collectable, Interaction)
    type.Property("IsHelp", &Self::IsHelp);
}
void Describe(DescriptionOf<ClubsQuest::InteractionType>& type) {
    using Self = ClubsQuest::InteractionType;
    type.Inside<ClubsQuest>();
    QZ_ENUMERATORS(Claim, Request, FillRequest, Blackout, BallCall)
}

} // namespace Brackwen::Sim::Proto
