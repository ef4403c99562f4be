#pragma once
// The one way in which a club's bingo game changes: the backend does this with the document locked. One command may do
// several things, in the order of its fields' groups below; a reset does nothing else.
//
//     const auto call = New<ClubZidorUpdateSharedDataOpCmd>(sim.Player()->QzID());
//     call->AmountOfBallsToCall = 3;
//     sim.Publish(RequestSharedValueOp{call});
#include "game/clubbingo/ClubZidorSharedView.h"
#include "game/shared/SharedOperations.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Sim::Meta::Commands {

class ClubZidorUpdateSharedDataOpCmd final : public Object, public ISharedValueOperationCommand {
public:
    explicit ClubZidorUpdateSharedDataOpCmd(std::optional<int64_t> qzid = {}) : localQzid(qzid) {}
    static void Describe(DescriptionOf<ClubZidorUpdateSharedDataOpCmd>& type);

    // Begins a new week, if this one has lasted until then. Each member's client asks for it.
    bool IsReset = false;
    std::string ThisWeekEndTime;

    std::optional<int64_t> localQzid; // the member that the following is about
    int32_t AmountOfBallsToCall = 0;

    // If the member is new, this one, his images and his card are all that counts.
    Ref<ClubZidorCard> UpdatedCard;
    int32_t Blackouts = 0;             // he has as many now, if he had fewer
    int32_t ClubmateBallsResolved = 0; // that he has seen
    Array<ClubZidorBall> AssignedBalls;
    int32_t MostBalls = INT32_MAX; // that he has with them: what goes beyond it is lost
    std::string PortraitID, BadgeID, FrameID;
    bool DaubLocalBallCalls = false; // he has seen them on his card
    std::optional<DateTime> SessionTime;

    int64_t QzidToDelete = 0; // who has left the club
};

// The clock outlives the registry.
void RegisterClubZidorOperation(SharedOperationHandlerRegistry& registry, const IClock& clock);

} // namespace Brackwen::Sim::Meta::Commands
