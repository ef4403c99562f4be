#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubbingo/ClubZidorOperation.h"
#include "game/clubs/Guild.h"
#include "game/zidor/GameContent.h"
#include "runtime/text/TimeText.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using Op = ClubZidorUpdateSharedDataOpCmd;
using State = ZidorCardCellState;

struct ClubZidorTest : testing::Test {
    ManualClock clock{DateTime({2021, 3, 8}, DateTimeKind::Utc)};
    SharedOperationHandlerRegistry operations;
    Ref<ClubZidorSharedView> club = New<ClubZidorSharedView>();

    ClubZidorTest() { RegisterClubZidorOperation(operations, clock); }
    void Run(const Ref<Op>& op) {
        operations.TryGetHandler(*op)->Handle(*op, {{&MetaSharedKeys::ClubZidor, club}}, {});
        club = New<ClubZidorSharedView>(JsonValue(club->ToJson())); // simulates storing and loading
    }
    // Gives the member a card with consecutive numbers from `first`, and then the balls.
    void Join(int64_t id, int32_t first, std::initializer_list<int32_t> balls = {}) {
        const auto join = New<Op>(id);
        join->UpdatedCard = New<ClubZidorCard>();
        for (ClubZidorCell& cell : join->UpdatedCard->ClubZidorCells) cell.CellValue = first++;
        Run(join);
        const auto give = New<Op>(id);
        std::vector<ClubZidorBall> all;
        for (int32_t ball : balls) all.push_back({ball, id});
        give->AssignedBalls = {all.begin(), all.end()};
        Run(give);
    }
    void Call(int64_t id, int32_t amount) {
        const auto call = New<Op>(id);
        call->AmountOfBallsToCall = amount;
        Run(call);
    }
    const ClubZidorCell& Cell(int64_t id, size_t index) {
        return club->ClubMemberData.At(id).ZidorCard->ClubZidorCells[index];
    }
};

TEST_F(ClubZidorTest, EachCalledBallMarksTheCardsOfAllMembers) {
    Join(1, 10, {12, 12, 40});
    Join(2, 12, {12});
    Call(1, 1);
    EXPECT_EQ(Cell(1, 2).CellState, State::daubed);
    EXPECT_EQ(Cell(2, 0).CellState, State::called);
    EXPECT_EQ(Cell(2, 0).CallerId, 1);
    Call(2, 1);
    EXPECT_EQ(Cell(2, 0).CallerId, 1); // still 1: the space was already marked
    EXPECT_EQ(club->BallsCalledSinceLastReset, 2);
    EXPECT_EQ(club->ClubMemberData.At(1).LastSeenBallsCalledTotal, 1);

    const auto seen = New<Op>(2);
    seen->DaubLocalBallCalls = true;
    seen->Blackouts = 2;
    Run(seen);
    EXPECT_EQ(Cell(2, 0).CellState, State::daubed);
    EXPECT_THROW(Call(1, 3), ArgumentOutOfRangeException); // the member has only two balls left
    EXPECT_EQ(club->ClubMemberData.At(1).AvailableBalls.size(), 2u);
    EXPECT_THROW(Call(9, 1), KeyNotFoundException);
}

TEST_F(ClubZidorTest, TheWeekIsResetOnce) {
    Join(1, 1, {1, 2, 3});
    Call(1, 3);
    const auto reset = New<Op>();
    reset->IsReset = true;
    reset->ThisWeekEndTime = TextOf(clock.UtcNow() - TimeSpan::FromHours(1));
    for (int32_t times = 0; times < 2; ++times) Run(reset);
    EXPECT_EQ(club->LastReset, clock.UtcNow());
    EXPECT_EQ(club->PreviousGame_MemberContributions.At(1), 3);
    EXPECT_EQ(club->ClubMemberData.At(1).Contribution, 0);
    EXPECT_EQ(club->ClubMemberData.At(1).LastSeenBallsCalledTotal, 0);
    EXPECT_EQ(club->BallCalls.size(), 3u);

    const DateTime ahead = clock.UtcNow() + TimeSpan::FromSeconds(1); // the clock of the first phone is a second fast
    reset->ThisWeekEndTime = TextOf(ahead);
    Run(reset);
    clock.Advance(TimeSpan::FromMinutes(1));
    Run(reset);
    EXPECT_EQ(club->LastReset, ahead);
}

TEST_F(ClubZidorTest, KeepsOnlyTheLatestCalls) {
    Join(1, 1);
    for (int32_t ball = 1; ball <= 40; ++ball) {
        const auto give = New<Op>(1);
        give->AssignedBalls = {{ball, 1}};
        Run(give);
        Call(1, 1);
    }
    EXPECT_EQ(club->BallCalls.size(), 31u);
    EXPECT_EQ(club->BallCalls.front().Value, 10);
}

TEST_F(ClubZidorTest, MembersGetNoMoreBallsThanTheyCanHold) {
    MetaWorld world{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    world.player->SetSim(sim);
    sim->Guild()->Descriptor.GroupId = sim->Guild()->Descriptor.ChatChannel = "c";
    sim->Guild()->AddMember({.MemberId = 7});
    std::vector<size_t> got;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const NewClubZidorBallAllocatedEvent& event) {
        got.push_back(event.Balls.size());
        for (const ClubZidorBall& ball : event.Balls) EXPECT_TRUE(ball.Value >= 1 && ball.Value <= 75);
    });
    const auto& owned = sim->Resources()->At(HardCodedProtoIDs::Resources::ClubZidorBall);
    for (const auto& [has, wants] : {std::pair(30, -5), {30, 3}, {30, 1'000'000'000}, {2, 3}, {0, 3}}) {
        owned->SetStackCount(has);
        world.Handle(New<ClubZidorAwardNewBallCmd>(wants));
    }
    EXPECT_THAT(got, testing::ElementsAre(0, 3, 10, 2, 0));

    Join(1, 1);
    const auto give = New<Op>(1);
    give->AssignedBalls = {{1, 1}, {2, 1}};
    give->MostBalls = 3;
    for (int32_t times = 0; times < 5; ++times) Run(give);
    EXPECT_EQ(club->ClubMemberData.At(1).AvailableBalls.size(), 3u);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
