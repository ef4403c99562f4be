// A club's bingo game, with a backend that keeps the club's document in memory.
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "features/clubbingo/ClubZidorDialog.h"
#include "features/clubbingo/ClubZidorManager.h"
#include "features/room/RoomModels.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubbingo/ClubZidorOperation.h"
#include "game/clubbingo/ClubZidorTypes.h"
#include "game/commands/SimCommandHandlers.h"
#include "game/resources/ResourceInventory.h"
#include "game/shared/MetaSharedKeys.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/LazyPersistencyStore.h"

#include <numeric>

namespace Brackwen::Client {
namespace {

using testing::Contains;
using testing::ElementsAre;
namespace Resources = HardCodedProtoIDs::Resources;
using Op = ClubZidorUpdateSharedDataOpCmd;
using State = ZidorCardCellState;

struct ClubBingoTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<LazyPersistencyStore> store = New<LazyPersistencyStore>([] {
        const auto archivers = New<ArchiverRegistry>();
        archivers->Register<Value>(New<DefaultArchiver<Value>>());
        return archivers;
    }());
    const Ref<SharedValueViewResolver> views = New<SharedValueViewResolver>(store);
    const Ref<Testing::RecordingSession> session = New<Testing::RecordingSession>();
    SharedOperationHandlerRegistry operations;
    Subscriber events;

    ClubBingoTest() {
        container->AddInstance(RefTo(ui));
        Sim::RegisterClubZidorViews(*views);
        SimCommandHandlers::Populate(*handlers, *GameContent(), {player, views, store});
        RegisterClubZidorOperation(operations, stage.Clock);
        events.SubscribeGlobal(sim->EventDispatcher(),
                               [this](const RequestSharedValueOp& wanted) { Run(wanted.SharedOpCommand.As<Op>()); });
        const auto presentation = Sim::ClientEventDomains::Presentation();
        const auto sessions = New<MetaSessionProvider>(presentation, false);
        PublishGlobal(presentation, MetaSessionInstantiated{session});
        container->AddInstance(New<SharedValueFetcher>(sessions, views, store));
        Hear({"club_zidor_pause_autocall", "club_zidor_end_autocall"});

        Guild& club = *sim->Guild();
        club.Descriptor.GroupId = club.Descriptor.ChatChannel = "aces";
        for (int64_t id : {42, 43}) club.AddMember({.MemberId = id, .Name = "Ada"});
        Save(New<ClubZidorSharedView>());
        // Numbers 1 to 25 for him, 11 to 35 for the other.
        Join(42, 1);
        Join(43, 11);
    }

    Ref<ClubZidorSharedView> Document() const { // as the backend has it
        return New<ClubZidorSharedView>(session->documents.At(&MetaSharedKeys::ClubZidor));
    }
    void Save(const Ref<ClubZidorSharedView>& club) {
        views->SaveView(MetaSharedKeys::ClubZidor, club, {});
        session->documents = {{&MetaSharedKeys::ClubZidor, JsonValue(club->ToJson())}};
    }
    void Run(const Ref<Op>& op) {
        const auto club = Document();
        operations.TryGetHandler(*op)->Handle(*op, {{&MetaSharedKeys::ClubZidor, club}}, {});
        Save(club);
    }
    void Join(int64_t id, int32_t firstNumber) {
        const auto join = New<Op>(id);
        join->UpdatedCard = New<ClubZidorCard>();
        for (auto& cell : join->UpdatedCard->ClubZidorCells) cell.CellValue = firstNumber++;
        Run(join);
    }
    void Give(int64_t id, std::vector<int32_t> numbers) {
        const auto give = New<Op>(id);
        std::vector<ClubZidorBall> balls;
        for (int32_t number : numbers) balls.push_back({number, id});
        give->AssignedBalls = {balls.begin(), balls.end()};
        Run(give);
        if (id == 42)
            sim->Process(
                [&] { sim->Resources()->At(Resources::ClubZidorBall)->Credit(static_cast<int32_t>(numbers.size())); });
    }
    Ref<ClubZidorManager> Begin() {
        const auto bingo = New<ClubZidorManager>(*container);
        bingo->Init();
        stage.Play(0.1);
        return bingo;
    }
    State OthersCell(size_t index) const {
        return Document()->ClubMemberData.At(43).ZidorCard->ClubZidorCells[index].CellState;
    }
};

} // namespace

TEST_F(ClubBingoTest, BallsHelpEverybodyAndReachTheClubInOneGo) {
    Give(42, {11, 70, 12});
    const auto bingo = Begin();
    EXPECT_EQ(bingo->BallCurrency, 3);
    Take();
    EXPECT_FALSE(bingo->CallZidorBall());
    EXPECT_EQ(bingo->Contribution, 2); // on both cards
    ASSERT_EQ(bingo->AssistedMembers.size(), 1u);
    EXPECT_EQ(bingo->AssistedMembers[0].Qzid, 43);
    EXPECT_FALSE(bingo->CallZidorBall());
    EXPECT_TRUE(bingo->AssistedMembers.empty());
    EXPECT_EQ(OthersCell(0), State::uncalled);
    EXPECT_FALSE(bingo->CallZidorBall()); // the last one
    stage.Play(0.1);
    EXPECT_THAT(Take(),
                ElementsAre("ClubZidorGrantResourceLootCmd", "ClubZidorGrantResourceLootCmd", "ClubZidorCallBallCmd"));
    EXPECT_EQ(OthersCell(0), State::called);
    EXPECT_EQ(OthersCell(1), State::called);
    EXPECT_EQ(sim->Resources()->At(Resources::ClubZidorBall)->Current(), 0);
    EXPECT_FALSE(bingo->CanCallBall());
    bingo->Clean();
}

TEST_F(ClubBingoTest, EachFullCardIsPaidOnce) {
    std::vector<int32_t> all(25);
    std::iota(all.begin(), all.end(), 1);
    Give(42, all);
    const auto bingo = Begin();
    const int32_t chips = sim->Resources()->Chips()->Current();
    int32_t full = 0;
    for (int call = 0; call < 40; ++call) full += bingo->CallZidorBall(); // he doesn't wait for the new card
    stage.Play(0.5);
    EXPECT_EQ(full, 1);
    EXPECT_EQ(sim->Resources()->Chips()->Current(), chips + 2000);
    EXPECT_EQ(bingo->Blackouts(), 1);
    EXPECT_EQ(Document()->ClubMemberData.At(42).Blackouts, 1);
    EXPECT_FALSE(bingo->Card()->HasBlackedOut());
    EXPECT_THAT(Take(), Contains("ClubZidorGrantWeeklyRewardsCmd").Times(1));
    bingo->Clean();
}

TEST_F(ClubBingoTest, TheDialogBeginsWithWhatHasHappened) {
    std::vector<ClubZidorMode> modes;
    Actions()->AddActionListener("club_zidor_initial_fetch_complete", [&](const std::string&, const Value& mode) {
        modes.push_back(mode.As<ClubZidorMode>());
    });
    const auto bingo = Begin();
    const auto show = [&] {
        Actions()->TriggerAction("show_club_zidor");
        stage.Play(0.1);
    };
    show();
    EXPECT_EQ(bingo->AgeOfLastSessionsGame, ClubZidorManager::ClubZidorGameAge::None);
    Actions()->TriggerAction("hide_club_zidor"); // writes that he was here
    stage.Play(0.1);

    Give(43, {20, 70});
    const auto call = New<Op>(43);
    call->AmountOfBallsToCall = 2;
    Run(call);
    show();
    EXPECT_EQ(bingo->UnseenBallCalls, 2);
    EXPECT_FALSE(bingo->ResolveClubmateBalls());
    EXPECT_EQ(bingo->Card()->ClubZidorCells[19].CellState, State::daubed);
    EXPECT_EQ(Document()->ClubMemberData.At(42).LastSeenBallsCalledTotal, 2);

    stage.Clock.Advance(TimeSpan::FromDays(7));
    const auto club = Document();
    club->LastReset = stage.Clock.UtcNow();
    Save(club);
    show();
    EXPECT_THAT(modes,
                ElementsAre(ClubZidorMode::CallBalls, ClubZidorMode::ResolveClubmateBalls, ClubZidorMode::EndWeekFlow));
    bingo->Clean();
}

namespace {

// What the dialog shows.
struct CellModel final : NamedModelCollection {
    static void Describe(DescriptionOf<CellModel>& type);
    Own<IntModel> CellIndex, CellValue, CellStateModel;
    Own<BoolModel> Golden, Faded;
    Own<PlayerPortraitModel> CallerPortrait;
};
struct ShownCard final : NamedModelCollection {
    static void Describe(DescriptionOf<ShownCard>& type);
    Own<ArrayModel> CardCellModels;
};
struct PrizeModel final : NamedModelCollection {
    static void Describe(DescriptionOf<PrizeModel>& type);
    Own<IntModel> _quantity;
    Own<SpriteModel> _icon;
};
struct MemberModel final : NamedModelCollection {
    static void Describe(DescriptionOf<MemberModel>& type);
    Own<PlayerPortraitModel> _playerPortrait;
    Own<StringModel> _name{"Ada"};
    Own<BoolModel> _isPopped, _hasBingod;
};
struct RowModel final : NamedModelCollection {
    static void Describe(DescriptionOf<RowModel>& type);
    Own<IntModel> _weeksRankingPosition, _contribution;
    Own<StringModel> _name;
    Own<BoolModel> _IsPlayerListItem;
    Own<PlayerPortraitModel> _avatar;
};
struct BingoProvider final : BrackwenDataProviderBase {
    static void Describe(DescriptionOf<BingoProvider>& type);
    void Initialize(const Ref<IIntent>&) override {}
    Own<ShownCard> _clubCardModel;
    Own<IntModel> _ballCurrency{12}, _currentCalledBallValue{38}, _additionalClubCallsToResolve{4},
        _weekResults_CurrentPage, _weekResults_playerResults_playerContribution{1340},
        _weekResults_playerResults_playerBlackouts{3};
    Own<PlayerPortraitModel> _weekResults_playerResults_playerPortrait;
    Own<StringModel> _currentCalledValueLetter{"N"};
    Own<SpriteModel> _zidorBallColorSprite{"balls/violet"};
    Own<BoolModel> _isCallButtonEnabled{true}, _isAutoCalling, _leaderboardsShowing, _isInEndWeekFlow;
    Own<ArrayModel> _rewards, _assistedClubMembers, _leaderboardList;
};
MODELS(CellModel, NamedModelCollection, CellIndex, CellValue, CellStateModel, Golden, Faded, CallerPortrait)
MODELS(ShownCard, NamedModelCollection, CardCellModels)
MODELS(PrizeModel, NamedModelCollection, _quantity, _icon)
MODELS(MemberModel, NamedModelCollection, _playerPortrait, _name, _isPopped, _hasBingod)
MODELS(RowModel, NamedModelCollection, _weeksRankingPosition, _contribution, _name, _IsPlayerListItem, _avatar)
MODELS(BingoProvider, BrackwenDataProviderBase, _clubCardModel, _ballCurrency, _currentCalledBallValue,
       _additionalClubCallsToResolve, _weekResults_CurrentPage, _weekResults_playerResults_playerContribution,
       _weekResults_playerResults_playerBlackouts, _weekResults_playerResults_playerPortrait, _currentCalledValueLetter,
       _zidorBallColorSprite, _isCallButtonEnabled, _isAutoCalling, _leaderboardsShowing, _isInEndWeekFlow, _rewards,
       _assistedClubMembers, _leaderboardList)

} // namespace

TEST_F(ClubBingoTest, TheDialogPlaysEachBall) {
    const auto shown = New<BingoProvider>();
    for (int32_t i = 0; i < 25; ++i) {
        const auto cell = New<CellModel>();
        cell->CellIndex->Set(i);
        cell->CellValue->Set(i / 5 * 15 + i % 5 * 3 + 1);
        cell->CellStateModel->Set(i % 4 == 0 ? 2 : i % 7 == 3 ? 1 : 0);
        shown->_clubCardModel->CardCellModels->Add(cell);
    }
    const auto prize = New<PrizeModel>();
    prize->_quantity->Set(2000);
    prize->_icon->Set("chips");
    shown->_rewards->Add(prize);
    for (int32_t i = 0; i < 3; ++i) shown->_assistedClubMembers->Add(New<MemberModel>());
    for (int32_t i = 0; i < 4; ++i) {
        const auto row = New<RowModel>();
        row->_weeksRankingPosition->Set(i + 1);
        row->_contribution->Set(90 - 20 * i);
        row->_name->Set(i == 1 ? "You" : "Ada");
        row->_IsPlayerListItem->Set(i == 1);
        shown->_leaderboardList->Add(row);
    }
    Data()->AddDataProvider(shown);
    Hear({"club_zidor_setup_complete", "club_zidor_call_ball"});
    const auto page =
        stage.Screens.Get("UI/Guild/ClubZidorDialog").Instantiate(&Layer(UILayerId::FullScreenOverlayLayer));
    const auto play = [&](double seconds) { // with the pictures that load meanwhile
        for (; seconds > 0; seconds -= 0.1) {
            for (const auto& load : std::exchange(loader->Waiting, {})) load();
            stage.Play(0.1);
        }
    };
    play(0.3);
    Actions()->TriggerAction("club_zidor_initial_fetch_complete", ClubZidorMode::CallBalls);
    play(1);
    EXPECT_THAT(Take(), ElementsAre("club_zidor_setup_complete"));

    stage.Tap("FullScreenOverlayLayer/ClubZidorDialog/Calls/Call");
    EXPECT_THAT(Take(), ElementsAre("club_zidor_call_ball"));
    play(0.4);
    EXPECT_TRUE(stage.LooksLike("club-bingo"));
    play(0.4);
    const SceneObject& ball = *page->Find("Stage/CalledBall");
    Actions()->TriggerAction("club_zidor_fire_ball_at_cell", int32_t(7));
    stage.Play(0.3);
    EXPECT_EQ(ball.Place.position, Vec2(-244 + 122, 298 - 2 * 96)); // the second column, the third row
    Actions()->TriggerAction("club_zidor_fire_ball_at_cell_reset");
    EXPECT_FALSE(ball.IsActive());

    shown->_leaderboardsShowing->Set(true);
    play(0.3);
    EXPECT_TRUE(stage.LooksLike("club-bingo-ranking"));
    shown->_leaderboardsShowing->Set(false);
    shown->_isInEndWeekFlow->Set(true);
    shown->_weekResults_CurrentPage->Set(2);
    play(0.6);
    EXPECT_TRUE(stage.LooksLike("club-bingo-week"));
}

} // namespace Brackwen::Client
