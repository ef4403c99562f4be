#include "game/clubbingo/ClubZidorOperation.h"

#include "core/logging/QzLogger.h"
#include "game/shared/MetaSharedKeys.h"
#include "runtime/text/TimeText.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim::Meta::Commands {

void ClubZidorUpdateSharedDataOpCmd::Describe(DescriptionOf<ClubZidorUpdateSharedDataOpCmd>& type) {
    using Self = ClubZidorUpdateSharedDataOpCmd;
    type.Implements<ISharedValueOperationCommand>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, ThisWeekEndTime, localQzid, AmountOfBallsToCall, UpdatedCard, Blackouts,
            ClubmateBallsResolved, DaubLocalBallCalls, AssignedBalls, MostBalls, IsReset, PortraitID, BadgeID, FrameID,
            QzidToDelete, SessionTime)
}

namespace {

using Update = ClubZidorUpdateSharedDataOpCmd;
using State = ZidorCardCellState;
constexpr size_t cCallsKept = 31;

void MarkOnCards(ClubZidorSharedView& club, const ClubZidorBall& ball, int64_t caller) {
    for (auto& [id, member] : club.ClubMemberData) {
        if (!member.ZidorCard) continue;
        for (ClubZidorCell& cell : member.ZidorCard->ClubZidorCells) {
            if (cell.CellValue != ball.Value || cell.CellState != State::uncalled) continue;
            cell.RaiseStateTo(id == caller ? State::daubed : State::called);
            cell.CallerId = ball.CellCallerID;
        }
    }
}

void CallBalls(ClubZidorSharedView& club, const Update& command) {
    const int32_t amount = command.AmountOfBallsToCall;
    if (amount < 1) return;
    ClubZidorMember& caller = club.ClubMemberData.At(command.localQzid.value());
    std::vector<ClubZidorBall>& balls = caller.AvailableBalls;
    if (static_cast<size_t>(amount) > balls.size())
        throw ArgumentOutOfRangeException(
            Format("{0} wants to call {1} balls, but has {2}", caller.Qzid, amount, balls.size()));
    const auto end = balls.begin() + amount;
    for (auto ball = balls.begin(); ball != end; ++ball) {
        MarkOnCards(club, *ball, caller.Qzid);
        club.BallCalls.push_back(*ball);
    }
    balls.erase(balls.begin(), end);
    caller.Contribution += amount;
    club.BallsCalledSinceLastReset += amount;
    caller.LastSeenBallsCalledTotal =
        std::min(caller.LastSeenBallsCalledTotal + amount, club.BallsCalledSinceLastReset);
}

void UpdateImages(ClubZidorMember& member, const Update& command) {
    if (!command.PortraitID.empty()) member.PortraitID = command.PortraitID;
    if (!command.BadgeID.empty()) member.BadgeID = command.BadgeID;
    if (!command.FrameID.empty()) member.FrameID = command.FrameID;
}

void UpdateMember(ClubZidorSharedView& club, const Update& command) {
    if (!command.localQzid) return;
    ClubZidorMember* member = club.ClubMemberData.Find(*command.localQzid);
    if (!member) {
        ClubZidorMember& added = club.ClubMemberData.Add(*command.localQzid, {.Qzid = *command.localQzid});
        added.ZidorCard = command.UpdatedCard;
        added.LastSeenBallsCalledTotal = club.BallsCalledSinceLastReset; // earlier calls count as seen
        return UpdateImages(added, command);
    }
    if (command.UpdatedCard) member->ZidorCard = command.UpdatedCard;
    member->Blackouts = std::max(member->Blackouts, command.Blackouts);
    member->LastSeenBallsCalledTotal += std::max(0, command.ClubmateBallsResolved);
    for (const ClubZidorBall& ball : command.AssignedBalls)
        if (std::ssize(member->AvailableBalls) < command.MostBalls) member->AvailableBalls.push_back(ball);
    UpdateImages(*member, command);
    if (command.DaubLocalBallCalls && member->ZidorCard)
        for (ClubZidorCell& cell : member->ZidorCard->ClubZidorCells)
            if (cell.CellState == State::called) cell.RaiseStateTo(State::daubed);
    if (command.SessionTime) member->LastSessionTime = *command.SessionTime;
}

void BeginWeek(ClubZidorSharedView& club, DateTime start) {
    club.PreviousGame_LastReset = club.LastReset;
    club.PreviousGame_MemberContributions.Clear();
    club.PreviousGame_MemberBlackouts.Clear();
    for (auto& [id, member] : club.ClubMemberData) {
        club.PreviousGame_MemberContributions.Add(id, std::exchange(member.Contribution, 0));
        club.PreviousGame_MemberBlackouts.Add(id, std::exchange(member.Blackouts, 0));
        member.LastSeenBallsCalledTotal -= club.BallsCalledSinceLastReset; // the number of unseen balls stays the same
    }
    club.BallsCalledSinceLastReset = 0;
    club.LastReset = start;
}

class Handler final : public TypedSharedOpHandler<Update> {
public:
    explicit Handler(const IClock& clock) : _clock(clock) {}

protected:
    bool IsSimCommitDependent(const Update&) const override { return false; }
    FetchRequests MakeLockRequests(const Update&) const override {
        return {New<SharedKeyFetchRequest>(MetaSharedKeys::ClubZidor)};
    }
    SharedOperationResult Handle(Update& command, const SharedViews& locked, const SharedViews&) override {
        const Ref<Object>* view = locked.Find(&MetaSharedKeys::ClubZidor);
        if (!view || !*view) {
            QzLogger::LogError("ClubZidorUpdateSharedDataOpCmd",
                               "Club Zidor Shared Data Command Failed to get shared view");
            return {};
        }
        auto& club = *view->Cast<ClubZidorSharedView>();
        if (command.IsReset) {
            if (const auto end = TryParse<DateTime>(command.ThisWeekEndTime); end && *end > club.LastReset)
                // Every member's client requests the reset, and the first client's clock may be ahead of the server's.
                // If the week begins at the later of the two times, the remaining requests do nothing.
                BeginWeek(club, std::max(_clock.UtcNow(), *end));
            return {};
        }
        CallBalls(club, command);
        if (club.BallCalls.size() > cCallsKept)
            club.BallCalls.erase(club.BallCalls.begin(), club.BallCalls.end() - cCallsKept);
        UpdateMember(club, command);
        if (command.QzidToDelete > 0) club.ClubMemberData.Remove(command.QzidToDelete);
        return {};
    }

private:
    const IClock& _clock;
};

} // namespace

void RegisterClubZidorOperation(SharedOperationHandlerRegistry& registry, const IClock& clock) {
    registry.RegisterHandler(New<Handler>(clock));
}

} // namespace Brackwen::Sim::Meta::Commands
