// Players meet at the services of this machine: in a club, its chat and its bingo, and in a room.
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/OnlinePlayer.h"
#include "content/compiler/ProtoIDGen.h"
#include "engine/TestWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubs/GuildCommands.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/meta/AwardLoot.h"
#include "game/zidor/meta/StartGame.h"
#include "game/zidor/round/ZidorSim.h"
#include "service/LocalServices.h"
#include "session/SessionExceptions.h"
#include "session/chat/ChatPoll.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using Testing::HeadlessClient;
using Testing::LocalServices;
using Testing::OnlinePlayer;

struct ServicesTest : testing::Test {
    const DeferredClient::Testing::LogWatch log; // of what is refused
    const Engine::Testing::TestFolder folder;
    ManualClock clock{DateTime({2026, 1, 5}, DateTimeKind::Utc)};
    std::optional<LocalServices> services;
    std::optional<OnlinePlayer> ann, ben;

    ServicesTest() { Start(); }
    void Start() { // all of them, also after they were shut down
        ann.reset(), ben.reset();
        services.emplace(clock, folder.path, "installed");
        const auto goOn = [this] { GoOn(); };
        ann.emplace(*services, clock, "Ann", goOn), ben.emplace(*services, clock, "Ben", goOn);
    }
    void GoOn(double milliseconds = 1) {
        clock.Advance(TimeSpan::FromMilliseconds(milliseconds));
        services->Backend().Rooms().Frame();
    }
    void Found(const std::string& name) {
        ann->Do(New<ReserveGuildNameCmd>(name));
        Guild::GuildDescriptor club;
        club.Nationality = "International";
        ann->Do(New<InitializeGuildCmd>(club));
        ann->Do(New<FetchGuildCmd>(true));
    }
    static std::vector<std::string> NamesIn(HeadlessClient& game) {
        std::vector<std::string> names;
        for (const auto& [id, member] : game.sim->Guild()->Members()) names.push_back(member.Name);
        return names;
    }
    static std::vector<std::string> Hear(HeadlessClient& game, const std::string& url) {
        const ChannelPollResult news =
            game.Await(PollChatChannel(New<Engine::HttpClient>(), url + "/chat",
                                       {.ChannelId = game.sim->Guild()->Descriptor.ChatChannel}, CancellationToken()));
        std::vector<std::string> texts;
        for (const JsonObject& message : news.Messages) texts.push_back(message["text"].As<std::string>());
        return texts;
    }
};

TEST_F(ServicesTest, TwoPlayersMeetInAClub) {
    Found("Aces");
    const auto found = ben->Ask([](HeadlessClient& game) {
        return game.Await(game.game.Sessions->Session()->SearchGuilds(GuildSearchType::GroupName, "ace"));
    });
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].MemberCount, 1);
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = found[0].GroupId;
    join->GuildName = found[0].Name;
    services->Backend().RefuseOnce("update_group", "GroupFullError");
    try {
        ben->Do(join);
        ADD_FAILURE() << "the club is full";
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
    ann->Do(New<FetchGuildCmd>()); // she hasn't heard of him yet
    ann->Do(New<DEBUG_ClubZidorClubmateCallBallsCmd>());

    Start();
    ben->Do(New<FetchGuildCmd>());
    EXPECT_THAT(ben->Ask(&NamesIn), ElementsAre("Ann", "Ben"));
    EXPECT_THAT(ben->Ask([&](HeadlessClient& game) { return Hear(game, services->Url()); }),
                ElementsAre("Hi!", "Hi!", "Ben has joined."));
    ben->Do(New<ClubZidorFetchSharedDataCmd>());
    EXPECT_GT(ben->Ask([](HeadlessClient& game) {
        const auto bingo = game.game.Shared.SharedViews->ResolveView<ClubZidorSharedView>(MetaSharedKeys::ClubZidor);
        return bingo->BallCalls.size();
    }),
              20u);
}

// A whole round, in which he daubs nothing. Gives the room.
std::string PlayRound(HeadlessClient& client, const std::function<bool()>& isEverybodyThere) {
    ZidorGameService& games = *client.game.GameService;
    const auto start = New<StartZidorGameCmd>();
    start->Proto = client.game.Content->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.london"));
    start->BetLevel = start->Proto->BetLevels[0];
    start->NumCards = 1;
    start->AdventurePoint = client.sim->AdventureManager()->GetAdventures().at(0)->AllPoints().at(0);
    if (!client.Await(games.StartGameAsync(start))) throw InvalidOperationException("There is no room.");
    const auto round = client.game.Round->Sim();
    client.Do(New<Vintrel::Sim::ZidorSim::JoinRoomCmd>());
    while (!isEverybodyThere()) client.Frame();
    for (; !round->RoomSim()->IsRoundOver(); client.Frame()) games.Update([](const auto&) {});
    const std::string session = round->RoomSim()->SessionID();
    client.Await(games.EndGameAsync());
    if (!client.Await(games.CheckEndOfGameAsync(client.sim->Player()->QzID(), session, TimeSpan::FromMinutes(5))))
        throw InvalidOperationException("Nobody tells what he has won.");
    client.Do(New<AwardLootCmd>());
    return session;
}

TEST_F(ServicesTest, TwoPlayersShareARoom) {
    std::atomic<int32_t> there = 0;
    const auto play = [&](HeadlessClient& game) {
        return PlayRound(game, [&, isNew = true]() mutable {
            if (std::exchange(isNew, false)) ++there;
            return there == 2;
        });
    };
    const auto annsRoom = ann->Begin(play), bensRoom = ben->Begin(play);
    while (!annsRoom.HasEnded() || !bensRoom.HasEnded()) {
        GoOn(there < 2 ? 1 : 40);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(annsRoom.Result(), bensRoom.Result());
}

} // namespace
} // namespace Brackwen::Client
