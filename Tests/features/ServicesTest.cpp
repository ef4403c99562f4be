// Tests that players can meet through the local services: in a club, its chat and its bingo, and in a room.
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/OnlinePlayer.h"
#include "core/config/Json.h"
#include "engine/TestWorld.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubs/GuildCommands.h"
#include "game/player/Player.h"
#include "game/store/IAPCommands.h"
#include "game/store/ShopCommands.h"
#include "service/LocalServices.h"
#include "session/SessionExceptions.h"
#include "session/chat/ChatPoll.h"
#include "session/rounds/RoundResults.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using Testing::EnterRoom;
using Testing::HeadlessClient;
using Testing::LocalServices;
using Testing::OnlinePlayer;
using Testing::PlayRound;

struct ServicesTest : testing::Test {
    const DeferredClient::Testing::LogWatch log; // keeps expected errors out of the output
    const Engine::Testing::TestFolder folder;
    ManualClock clock{DateTime({2026, 1, 5}, DateTimeKind::Utc)};
    std::optional<LocalServices> services;
    std::optional<OnlinePlayer> ann, ben;

    ServicesTest() { Start(); }
    void Start() { // starts or restarts all services and both players' games
        ann.reset(), ben.reset();
        services.emplace(clock, folder.path, "installed");
        const auto advance = [this] { AdvanceTime(); };
        ann.emplace(*services, clock, "Ann", advance), ben.emplace(*services, clock, "Ben", advance);
    }
    void AdvanceTime(double milliseconds = 1) {
        clock.Advance(TimeSpan::FromMilliseconds(milliseconds));
        services->Backend().Rooms().Frame();
    }
    void FoundClub(const std::string& name) {
        ann->Do(New<ReserveGuildNameCmd>(name));
        Guild::GuildDescriptor club;
        club.Nationality = "International";
        ann->Do(New<InitializeGuildCmd>(club));
        ann->Do(New<FetchGuildCmd>(true));
    }
    auto FindAces(OnlinePlayer& player) {
        return player.Ask([](HeadlessClient& game) {
            return game.Await(game.game.Sessions->Session()->SearchGuilds(GuildSearchType::GroupName, "ace"));
        });
    }
    Ref<JoinGuildRequestCmd> CreateJoinRequest(const ClubDescriptor& club) {
        const auto join = New<JoinGuildRequestCmd>();
        join->GroupId = club.GroupId;
        join->GuildName = club.Name;
        return join;
    }
    static std::vector<std::string> NamesIn(HeadlessClient& game) {
        std::vector<std::string> names;
        for (const auto& [id, member] : game.sim->Guild()->Members()) names.push_back(member.Name);
        return names;
    }
    static std::vector<std::string> ReadChat(HeadlessClient& game, const std::string& url) {
        const ChannelPollResult news =
            game.Await(PollChatChannel(New<Engine::HttpClient>(), url + "/chat",
                                       {.ChannelId = game.sim->Guild()->Descriptor.ChatChannel}, CancellationToken()));
        std::vector<std::string> texts;
        for (const JsonObject& message : news.Messages) texts.push_back(message["text"].As<std::string>());
        return texts;
    }
};

TEST_F(ServicesTest, TwoPlayersMeetInAClub) {
    FoundClub("Aces");
    const auto found = FindAces(*ben);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].MemberCount, 1);
    const auto join = CreateJoinRequest(found[0]);
    services->Backend().RefuseOnce("update_group", "GroupFullError");
    services->LostAnswers = 1; // the game repeats its request, and must be refused again
    try {
        ben->Do(join);
        ADD_FAILURE() << "a full club must refuse new members";
    } catch (const Exception& e) {
        EXPECT_EQ(e.Message(), "GroupFullError");
    }
    ben->Do(join);
    ben->Do(New<FetchGuildCmd>());
    EXPECT_THAT(ben->Ask(&NamesIn), ElementsAre("Ann", "Ben"));

    for (OnlinePlayer* player : {&*ann, &*ben}) {
        player->Do(New<ClubZidorGenerateNewCardCmd>());
        player->Ask([](HeadlessClient& game) {
            return game.Await(game.game.Sessions->Session()->SendChatMessage({{"text", "Hi!"}}));
        });
    }
    ann->Do(New<FetchGuildCmd>()); // Ann's game doesn't know Ben yet
    ann->Do(New<DEBUG_ClubZidorClubmateCallBallsCmd>());

    Start();
    ben->Do(New<FetchGuildCmd>());
    EXPECT_THAT(ben->Ask(&NamesIn), ElementsAre("Ann", "Ben"));
    EXPECT_THAT(ben->Ask([&](HeadlessClient& game) { return ReadChat(game, services->Url()); }),
                ElementsAre("Hi!", "Hi!", "Ben has joined."));
    ben->Do(New<ClubZidorFetchSharedDataCmd>());
    EXPECT_GT(ben->Ask([](HeadlessClient& game) {
        const auto bingo = game.game.Shared.SharedViews->ResolveView<ClubZidorSharedView>(MetaSharedKeys::ClubZidor);
        return bingo->BallCalls.size();
    }),
              20u);

    // Ben leaves the club, but Ann's game doesn't know it yet.
    ann->Do(New<FetchGuildCmd>());
    ben->Do(New<LeaveGuildCmd>());
    EXPECT_THROW(ann->Do(New<PromoteGuildMemberCmd>(ben->ID())), InvalidOperationException);

    clock.Advance(TimeSpan::FromDays(8));
    Start();
    EXPECT_EQ(FindAces(*ben).size(), 1u) << "a club with active members can still be found";
}

TEST_F(ServicesTest, ARemovedMemberSeesNoLaterChatMessages) {
    FoundClub("Aces");
    ben->Do(CreateJoinRequest(FindAces(*ben).at(0)));
    for (OnlinePlayer* player : {&*ann, &*ben}) player->Do(New<FetchGuildCmd>());
    ann->Do(New<RemoveGuildMemberCmd>(ben->ID()));
    ann->Ask([](HeadlessClient& game) {
        return game.Await(game.game.Sessions->Session()->SendChatMessage({{"text", "At last!"}}));
    });
    const auto readChat = [this](HeadlessClient& game) { return ReadChat(game, services->Url()); };
    EXPECT_THAT(ann->Ask(readChat), ElementsAre("At last!", "Ben has been removed.", "Ben has joined."));
    EXPECT_THAT(ben->Ask(readChat), ElementsAre("Ben has been removed.", "Ben has joined."));
}

TEST_F(ServicesTest, AReservedClubNameExpiresAfterADay) {
    const auto reserve = New<ReserveGuildNameCmd>("Aces");
    ann->Do(reserve);
    Start();
    EXPECT_THROW(ben->Do(reserve), SoftServerFirstFailureException);
    ann->Do(reserve);
    clock.Advance(TimeSpan::FromDays(1));
    ben->Do(reserve);
    EXPECT_THROW(ann->Do(reserve), SoftServerFirstFailureException);
}

// Each start acknowledges the payment again, although the player already has the item. A refusal mustn't end the
// session.
TEST_F(ServicesTest, AnUnknownPaymentDoesntEndTheSession) {
    const auto reserve = New<IAP::ReserveIAPCmd>();
    reserve->IAP = "pack_small_1", reserve->StoreItem = "shop_items.chips_small";
    ann->Do(reserve);
    const auto verify = New<IAP::VerifyReceiptCmd>();
    verify->IAP = "pack_small_1", verify->Store = "default", verify->Receipt = "a receipt";
    ann->Do(verify);
    ann->Do(New<PurchaseShopItemCmd>("shop_items.chips_small"));
    const auto acknowledge = New<IAP::AcknowledgePurchaseCmd>();
    acknowledge->ProductId = "pack_small_1";
    services->Backend().RefuseOnce("acknowledge_purchase_transaction", "Unknown");
    EXPECT_THROW(ann->Do(acknowledge), SoftServerFirstFailureException);
    reserve->IAP = "pack_small_2";
    ann->Do(reserve); // the next purchase
    Start();
    ann->Do(acknowledge);
}

TEST_F(ServicesTest, TwoPlayersShareARoom) {
    std::atomic<int32_t> playersInRoom = 0;
    const auto play = [&](HeadlessClient& game) {
        return PlayRound(game, [&, isNew = true]() mutable {
            if (std::exchange(isNew, false)) ++playersInRoom;
            return playersInRoom == 2;
        });
    };
    const auto annsRoom = ann->StartWork(play), bensRoom = ben->StartWork(play);
    while (!annsRoom.HasEnded() || !bensRoom.HasEnded()) {
        AdvanceTime(playersInRoom < 2 ? 1 : 40);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(annsRoom.Result(), bensRoom.Result());
}

TEST_F(ServicesTest, WinningsAreKeptForPlayersWhoDontSeeTheEnd) {
    const auto haveWinningsArrived = [](OnlinePlayer& player) {
        return player.Ask([](HeadlessClient& game) {
            return game.Await(RoundResults::HaveAnyArrived(game.game.SharedValues, game.sim->Player()->QzID()));
        });
    };
    for (OnlinePlayer* player : {&*ann, &*ben})
        player->Ask([](HeadlessClient& game) { return EnterRoom(game) != nullptr; });
    ann.reset(); // Ann closes the game
    ann.emplace(*services, clock, "Ann", [this] { AdvanceTime(); });
    while (!haveWinningsArrived(*ann)) AdvanceTime();
    EXPECT_FALSE(haveWinningsArrived(*ben));
    for (int32_t seconds = 0; seconds < 400; ++seconds) AdvanceTime(1000); // Ben stays away until the round is over
    EXPECT_TRUE(haveWinningsArrived(*ben));
}

// Ann's game continues for a few balls without a connection, and sends the daubs when it reconnects.
TEST_F(ServicesTest, APlayerCanReconnectUntilTheRoundEnds) {
    ann->Ask([](HeadlessClient& game) { return EnterRoom(game) != nullptr; });
    const auto reconnect = [](HeadlessClient& game) {
        return game.Await(game.game.GameService->ReconnectAsync(5000, true));
    };
    const auto isOver = [](HeadlessClient& game) { return game.game.Round->Sim()->RoomSim()->IsRoundOver(); };
    do {
        services->Backend().Rooms().CloseConnections();
        AdvanceTime(3000);
        ASSERT_TRUE(ann->Ask(reconnect));
    } while (!ann->Ask(isOver));
}

TEST_F(ServicesTest, NobodyCanTakeAnotherPlayersSeat) {
    using Vintrel::Sim::ZidorSim::Connection;
    const auto name = ann->Ask([](HeadlessClient& game) { // as seen by others, although Ann's game sends no name
        const Ref<Sim::ZidorSim> round = EnterRoom(game);
        for (; !round->RoomSim()->KnowsPlayer(round->QzID()); game.Frame())
            game.game.GameService->Update([](const auto&) {});
        return round->RoomSim()->GetEndOfGameData(round.Get()).TopPlayers.at(0).Player.Name;
    });
    EXPECT_EQ(name, "Ann");
    const JsonValue seat = services->Backend().Rooms().StatusOf(ann->ID())["connection"];
    for (const int64_t player : {ann->ID(), ben->ID()}) {
        const auto hello = New<Connection::Handshake>();
        hello->ConnectionID = hello->PlayerSessionID = std::to_string(player);
        std::atomic<bool> isRefused = false;
        const auto stranger = New<Multiplayer::SocketConnection>(
            Multiplayer::TcpSocket::Connect("127.0.0.1", Json::GetValue<int32_t>(seat, "port")),
            [&](Multiplayer::SocketConnection&, const Value& answer) {
                isRefused = answer.Is<Connection::Error>() &&
                            answer.As<Connection::Error>() == Connection::Error::InvalidConnectionID;
            });
        stranger->Start();
        stranger->Send(hello);
        while (!isRefused) AdvanceTime();
    }
    EXPECT_TRUE(ann->Ask([](HeadlessClient& game) { return game.game.GameService->IsConnected(); }));
}

} // namespace
} // namespace Brackwen::Client
