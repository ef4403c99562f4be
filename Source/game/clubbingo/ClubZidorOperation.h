#pragma once
// The only operation that changes a club's bingo game. The backend runs it while the document is locked. One command
// can make several changes, in the order of the groups of fields below. A reset excludes all other changes.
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

    // Starts a new week, unless one has started since ThisWeekEndTime. Every member's client requests the reset.
    bool IsReset = false;
    std::string ThisWeekEndTime;

    std::optional<int64_t> localQzid; // the member to whom the following fields apply
    int32_t AmountOfBallsToCall = 0;

    // For a new member, only the card and the images are used.
    Ref<ClubZidorCard> UpdatedCard;
    int32_t Blackouts = 0;             // the member's new total; ignored if it's lower than the current one
    int32_t ClubmateBallsResolved = 0; // the number of additional calls by other members that the member has seen
    Array<ClubZidorBall> AssignedBalls;
    int32_t MostBalls = INT32_MAX; // the member's maximum number of balls; any more are dropped
    std::string PortraitID, BadgeID, FrameID;
    bool DaubLocalBallCalls = false; // daubs all called cells, because the member has seen the calls
    std::optional<DateTime> SessionTime;

    int64_t QzidToDelete = 0; // the member to remove from the game
};

// The clock must outlive the registry.
void RegisterClubZidorOperation(SharedOperationHandlerRegistry& registry, const IClock& clock);

} // namespace Brackwen::Sim::Meta::Commands
