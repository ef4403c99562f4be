#pragma once
// The bingo game that the members of a club play together for a week. Each member has a card and receives balls.
// Calling a ball marks its number on the cards of all members. The backend stores one document for each club. Only the
// operation in ClubZidorOperation.h changes it.
//
//     const ClubZidorMember* member = view->ClubMemberData.Find(qzid);
//     if (member && member->HasFullCard()) …
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"
#include "runtime/types/Array.h"
#include "runtime/types/Describe.h"

#include <optional>

namespace Vintrel::Sim::ZidorSim {
class ZidorCardData;
}

namespace Brackwen::Sim::Meta {

struct ClubZidorBall {
    int32_t Value = 0;        // the number on the ball
    int64_t CellCallerID = 0; // the member who owns and calls the ball

    JsonObject ToJson() const { return {{"Value", Value}, {"CallerID", CellCallerID}}; }
    static ClubZidorBall FromJson(const JsonValue& json);
    static void Describe(DescriptionOf<ClubZidorBall>& type);
};

// A cell is `called` once another member has called its number, and `daubed` once the card's owner has seen the call.
// The owner's own calls daub it immediately.
enum class ZidorCardCellState : int32_t { uncalled, called, daubed };
void Describe(DescriptionOf<ZidorCardCellState>& type);

struct ClubZidorCell {
    ZidorCardCellState CellState = ZidorCardCellState::uncalled;
    int32_t CellValue = 0;
    int64_t CallerId = 0; // the member whose ball marked the cell

    void RaiseStateTo(ZidorCardCellState state) { CellState = std::max(CellState, state); }
    static void Describe(DescriptionOf<ClubZidorCell>& type);
};

class ClubZidorCard final : public Object {
public:
    static constexpr int32_t CLUBCARD_WIDTH = 5, CLUBCARD_HEIGHT = 5;
    static constexpr size_t cCentre = CLUBCARD_WIDTH * CLUBCARD_HEIGHT / 2;

    ClubZidorCard() : ClubZidorCells(CLUBCARD_WIDTH * CLUBCARD_HEIGHT) {}
    explicit ClubZidorCard(const Vintrel::Sim::ZidorSim::ZidorCardData& card);
    explicit ClubZidorCard(const JsonValue& json);
    JsonObject ToJson() const;
    static void Describe(DescriptionOf<ClubZidorCard>& type);

    bool HasBlackedOut() const { return DoesBallCallBlackOutForClubZidor(0); }
    bool DoesBallCallBlackOutForClubZidor(int32_t calledBall) const; // whether calling this ball completes the card

    Array<ClubZidorCell> ClubZidorCells; // in column-major order
};

struct ClubZidorMember {
    int64_t Qzid = 0;
    int32_t Contribution = 0, Blackouts = 0; // balls called and cards blacked out this week
    int32_t LastSeenBallsCalledTotal = 0;    // how many of BallsCalledSinceLastReset the member has seen
    DateTime LastSessionTime;
    Ref<ClubZidorCard> ZidorCard;              // may be null
    std::vector<ClubZidorBall> AvailableBalls; // uncalled balls, from oldest to newest
    std::string PortraitID, BadgeID, FrameID;  // names of images

    // A damaged card without cells isn't full, although it has blacked out.
    bool HasFullCard() const { return ZidorCard && !ZidorCard->ClubZidorCells.empty() && ZidorCard->HasBlackedOut(); }
    JsonObject ToJson() const;
    static ClubZidorMember FromJson(const JsonObject& json);
    static void Describe(DescriptionOf<ClubZidorMember>& type);
};

class ClubZidorSharedView final : public Object {
public:
    using CountsByMember = Dictionary<int64_t, int32_t>;

    ClubZidorSharedView() = default;
    explicit ClubZidorSharedView(const JsonValue& json); // throws if `json` isn't an object
    JsonObject ToJson() const;
    static void Describe(DescriptionOf<ClubZidorSharedView>& type);

    DateTime LastReset; // the start of the week
    int32_t BallsCalledSinceLastReset = 0;
    std::vector<ClubZidorBall> BallCalls; // the most recent calls, from oldest to newest
    Dictionary<int64_t, ClubZidorMember> ClubMemberData;

    // The results of the previous week.
    DateTime PreviousGame_LastReset;
    CountsByMember PreviousGame_MemberContributions, PreviousGame_MemberBlackouts;

private:
    int32_t _version = 0; // assigned by the backend
};

} // namespace Brackwen::Sim::Meta
