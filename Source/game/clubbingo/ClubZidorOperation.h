#pragma once
// The only operation that changes a club's bingo game. The backend runs it with the document locked. One command may do
// several things, in the order of the groups of fields below; a reset does nothing else.
//
//     const auto call = New<ClubZidorUpdateSharedDataOpCmd>(sim.Player()->QzID());
//     call->AmountOfBallsToCall = 3;
//     PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{call});
#include "game/clubbingo/ClubZidorSharedView.h"
#include "game/shared/SharedOperations.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Sim::Meta::Commands {

class ClubZidorUpdateSharedDataOpCmd final : public Object, public ISharedValueOperationCommand {
public:
    explicit ClubZidorUpdateSharedDataOpCmd(std::optional<int64_t> qzid = {}) : localQzid(qzid) {}
    static void Describe(DescriptionOf<ClubZidorUpdateSharedDataOpCmd>& type);

    // Starts a new week, unless one has started since ThisWeekEndTime. Each member's client requests it.
    bool IsReset = false;
    std::string ThisWeekEndTime;

    std::optional<int64_t> localQzid; // the member to whom the next fields apply
    int32_t AmountOfBallsToCall = 0;

    // For a new member, only the card and the images count.
    Ref<ClubZidorCard> UpdatedCard;
    int32_t Blackouts = 0;             // the member's new number, if it is higher than before
    int32_t ClubmateBallsResolved = 0; // how many more calls of others the member has seen
    Array<ClubZidorBall> AssignedBalls;
    int32_t MostBalls = INT32_MAX; // the maximum that the member may have after that; the rest is lost
    std::string PortraitID, BadgeID, FrameID;
    bool DaubLocalBallCalls = false; // the member has seen all called cells, so they are daubed
    std::optional<DateTime> SessionTime;

    int64_t QzidToDelete = 0; // the member who has left the club
};

// The clock must outlive the registry.
void RegisterClubZidorOperation(SharedOperationHandlerRegistry& registry, const IClock& clock);

} // namespace Brackwen::Sim::Meta::Commands
