#pragma once
// The bingo game that a club plays together for a week. Each member has a card and gets balls; each ball that is called
// marks the cards of all members. The backend keeps one document for each club, which only ClubZidorOperation.h
// changes.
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
    int32_t Value = 0;        // its number
    int64_t CellCallerID = 0; // the member who got it, and calls it

    JsonObject ToJson() const { return {{"Value", Value}, {"CallerID", CellCallerID}}; }
    static ClubZidorBall FromJson(const JsonValue& json);
    static void Describe(DescriptionOf<ClubZidorBall>& type);
};

// A cell is called if another member called it, and daubed once the card's owner has seen that. The owner's balls daub
// immediately.
enum class ZidorCardCellState : int32_t { uncalled, called, daubed };
void Describe(DescriptionOf<ZidorCardCellState>& type);

struct ClubZidorCell {
    ZidorCardCellState CellState = ZidorCardCellState::uncalled;
    int32_t CellValue = 0;
    int64_t CallerId = 0; // the member whose ball it was

    void Raise(ZidorCardCellState state) { CellState = std::max(CellState, state); }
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

    Array<ClubZidorCell> ClubZidorCells; // column by column
};

struct ClubZidorMember {
    int64_t Qzid = 0;
    int32_t Contribution = 0, Blackouts = 0; // balls called and cards blacked out, this week
    int32_t LastSeenBallsCalledTotal = 0;    // how many of BallsCalledSinceLastReset the member has seen
    DateTime LastSessionTime;
    Ref<ClubZidorCard> ZidorCard;              // may be null
    std::vector<ClubZidorBall> AvailableBalls; // to be called, the oldest first
    std::string PortraitID, BadgeID, FrameID;  // images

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
    explicit ClubZidorSharedView(const JsonValue& json); // throws if it can't be read
    JsonObject ToJson() const;
    static void Describe(DescriptionOf<ClubZidorSharedView>& type);

    DateTime LastReset; // when the week began
    int32_t BallsCalledSinceLastReset = 0;
    std::vector<ClubZidorBall> BallCalls; // the last ones, the oldest first
    Dictionary<int64_t, ClubZidorMember> ClubMemberData;

    // The week before.
    DateTime PreviousGame_LastReset;
    CountsByMember PreviousGame_MemberContributions, PreviousGame_MemberBlackouts;

private:
    int32_t _version = 0; // given by the backend
};

} // namespace Brackwen::Sim::Meta
