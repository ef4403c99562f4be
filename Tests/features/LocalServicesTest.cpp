// Tests that the local services respond to every request, but only give players access to their own data.
#include "service/LocalServices.h"
#include "client/fixtures/OnlinePlayer.h"
#include "content/compiler/ProtoIDGen.h"
#include "engine/TestWorld.h"
#include "engine/device/Files.h"
#include "game/HardCodedProtoIDs.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "game/clubs/GuildCommands.h"
#include "game/leagues/LeagueCommands.h"
#include "game/leagues/Leagues.h"
#include "game/loot/LootCommands.h"
#include "game/pass/ZidorPassCommands.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ProtoResource.h"
#include "game/resources/ResourceInventory.h"
#include "game/store/IAPCommands.h"
#include "game/store/IAPPersistence.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "game/zidor/meta/GameChoices.h"
#include "game/zidor/meta/StartGame.h"
#include "runtime/io/Files.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "serialization/SerializationUtil.h"
#include "service/Chats.h"
#include "service/Letters.h"
#include "service/Scoreboards.h"
#include "simulation/commands/TimeStampedSimCommand.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {
namespace {

using testing::HasSubstr;
using Testing::LocalServices;

struct LocalServicesTest : testing::Test {
    const Engine::Testing::TestFolder folder;
    ManualClock clock{DateTime({2026, 1, 5}, DateTimeKind::Utc)};
    std::optional<LocalServices> services{std::in_place, clock, folder.path, "installed"};

    int Connect() const {
        const int connection = ::socket(AF_INET, SOCK_STREAM, 0);
        const std::string& url = services->Url();
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = ::htonl(INADDR_LOOPBACK);
        address.sin_port = ::htons(static_cast<uint16_t>(std::stoi(url.substr(url.rfind(':') + 1))));
        EXPECT_EQ(::connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        return connection;
    }
    std::string Send(const std::string& request) const {
        const int connection = Connect();
        ::send(connection, request.data(), request.size(), MSG_NOSIGNAL);
        std::string answer;
        char part[4096];
        for (ssize_t size; (size = ::recv(connection, part, sizeof part, 0)) > 0;)
            answer.append(part, static_cast<size_t>(size));
        ::close(connection);
        return answer;
    }
    std::string Post(const std::string& path, const std::string& form) const {
        return Send("POST " + path + " HTTP/1.1\r\nContent-Length: " + std::to_string(form.size()) + "\r\n\r\n" + form);
    }
    std::string SignIn() const { // returns the form field that identifies the player
        const std::string created = Post("/accounts/create", "provider=qzguest&uuid=ann");
        const JsonValue ann = JsonValue::Parse(created.substr(created.find("\r\n\r\n") + 4));
        return "&access_token=" + ann["token"].As<std::string>();
    }
};

TEST_F(LocalServicesTest, SurviveInvalidRequests) {
    EXPECT_EQ(Send("nonsense\r\n\r\n"), "");
    EXPECT_EQ(Send("POST /now HTTP/1.1\r\nContent-Length: 99999999999999999999999\r\n\r\n"), "");
    EXPECT_THAT(Send("GET /play/store/authenticate HTTP/1.1\r\nx-api-key: key-of-the-tests\r\n"
                     "Authorization: Basic %%\r\n\r\n"),
                HasSubstr(" 400 "));
    EXPECT_THAT(Post("/game/fetch", "fetch=%zz%"), HasSubstr("error"));
    EXPECT_THAT(Post("/game/simulate", "commands=" + std::string(300'000, 'A')), HasSubstr(" 413 "));
    EXPECT_THAT(Post("/chat/poll", "chan=all&idx=-9"), HasSubstr(R"("idx":0,"msgs":[])"));
    const int silent = Connect();
    EXPECT_THAT(Post("/now", ""), HasSubstr(std::to_string(clock.UtcNow().Ticks())));
    char nothing = 0;
    EXPECT_EQ(::recv(silent, &nothing, 1, MSG_DONTWAIT), -1) << "a silent connection doesn't block others";
    ::close(silent);
}

TEST_F(LocalServicesTest, RefuseCommandsOfUnknownPlayers) {
    const std::string message = R"(json={"text": "Hello"})";
    EXPECT_THAT(Post("/game/groups/guild/chat", message + SignIn()), HasSubstr("The player isn't in a club."));
    EXPECT_THAT(Post("/game/simulate", "batch_id=1&commands="), HasSubstr("Unauthorized"));
    EXPECT_THAT(Post("/accounts/create", "provider=facebook&uuid=ann"), HasSubstr("Unauthorized"));
}

// Players who were removed from a club mustn't win the cup for it. Their games may never learn that they were removed.
TEST_F(LocalServicesTest, AcceptAClubsNameAndScoresOnlyFromItsMembers) {
    using namespace Sim::Meta::Commands;
    const auto frame = [this] { clock.Advance(TimeSpan::FromMilliseconds(10)); };
    Testing::OnlinePlayer ben(*services, clock, "Ben", frame);
    ben.Do(New<ReserveGuildNameCmd>("Aces"));
    ben.Do(New<InitializeGuildCmd>());
    const JsonValue club = services->Backend().ClubOf(ben.ID())["id"];
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = club.As<std::string>();
    std::optional<Testing::OnlinePlayer> ann(std::in_place, *services, clock, "Ann", frame);
    ann->Do(join);
    ann->Do(New<FetchGuildCmd>());
    const auto cup = ann->Ask([](const auto& game) { return game.sim->Leagues()->Events().begin()->second; });
    ann->Do(New<RequestLeagueEventBucketCmd>(cup));
    ben.Do(New<FetchGuildCmd>());
    ben.Do(New<RenameGuildCmd>("Kings"));

    const auto win = New<DEBUG_AddLeagueEventScoreCmd>(cup);
    win->Amount = 4000;
    ann->Do(win);
    ben.Do(New<RemoveGuildMemberCmd>(ann->ID()));
    ann->Do(win);
    const auto table = [&]() -> JsonValue {
        return services->Backend().Answer("/game/scoreboard/group",
                                          {{"sb_name", cup->EventScoreboardName()}, {"bucket", "0_1"}});
    };
    const JsonValue row = table()["board"].As<JsonArray>()[0];
    EXPECT_EQ(row["score"], 4000);
    EXPECT_EQ(row["group_name"], "Kings") << "the scoreboard shows the new name, although Ann's game doesn't know it";
    const auto name = New<SetPlayerNameCmd>();
    name->Name = "Ben";
    ben.Do(name);
    ben.Do(New<SyncGuildMemberCmd>());
    EXPECT_EQ(table()["board"].As<JsonArray>()[0]["leader_name"], "Ben");

    ann.reset(); // after the restart, Ann's game reports the club's old name
    ann.emplace(*services, clock, "Ann", frame);
    const JsonValue found =
        services->Backend().Answer("/game/samples/guilds", {{"ids", JsonValue(JsonArray{club}).ToJson()}});
    EXPECT_EQ(found["docs"].As<JsonArray>()[0]["group_name"], "Kings");

    ben.Do(New<LeaveGuildCmd>());
    ann->Do(win);
    EXPECT_EQ(table()["board"], JsonArray()) << "a club without members has no score";
}

// The prize of a season is for all members, even if they were away from its start to its end.
TEST_F(LocalServicesTest, StartTheSeasonsThatMembersHaveMissed) {
    using namespace Sim::Meta::Commands;
    const auto frame = [this] { clock.Advance(TimeSpan::FromMilliseconds(10)); };
    std::optional<Testing::OnlinePlayer> ann(std::in_place, *services, clock, "Ann", frame);
    ann->Do(New<ReserveGuildNameCmd>("Aces"));
    ann->Do(New<InitializeGuildCmd>());
    ann->Do(New<FetchGuildCmd>());
    ann.reset();
    clock.Advance(TimeSpan::FromDays(14));
    ann.emplace(*services, clock, "Ann", frame);
    EXPECT_EQ(ann->Ask([](const auto& game) { return game.sim->Leagues()->Seasons().Count(); }), 3);
}

// Removed members get their donations by mail. If the letter can't be stored, the member isn't removed.
TEST_F(LocalServicesTest, RemoveNoMemberWhoseLetterCantBeStored) {
    using namespace Sim::Meta::Commands;
    const auto frame = [this] { clock.Advance(TimeSpan::FromMilliseconds(10)); };
    Testing::OnlinePlayer ben(*services, clock, "Ben", frame), ann(*services, clock, "Ann", frame);
    ben.Do(New<ReserveGuildNameCmd>("Aces"));
    ben.Do(New<InitializeGuildCmd>());
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = services->Backend().ClubOf(ben.ID())["id"].As<std::string>();
    ann.Do(join);
    ann.Do(New<FetchGuildCmd>());
    const auto sticker = ann.Ask([](const auto& game) {
        return game.game.Content->template GetByID<ProtoSticker>(ProtoIDGen::FromPath("stickers.tower"));
    });
    ann.Do(New<RequestCollectableFromGuildCmd>(sticker));
    ben.Do(New<FetchGuildCmd>());
    const auto get = New<DEBUG_GenerateLootCmd>();
    get->LootDescriptors = {
        {{.Type = LootType::Resource, .Proto = sticker->ProtoResource.Proto(), .Amount = Math::FixedPointNumber(1)}}};
    ben.Do(get);
    ben.Do(New<FillGuildCollectableRequestCmd>("1", 1));
    const std::string box = folder.path + "offline_messages/mail/" + std::to_string(ann.ID());
    std::filesystem::remove_all(box);
    Engine::WriteFileWhole(box, "no folder"); // a file in place of the folder, so that storing the letter fails
    EXPECT_ANY_THROW(ben.Do(New<RemoveGuildMemberCmd>(ann.ID())));
    EXPECT_FALSE(services->Backend().ClubOf(ann.ID()).IsEmpty());
    EXPECT_TRUE(services->Backend().ClubOf(ben.ID())["members"].As<JsonObject>().Contains(std::to_string(ann.ID())));
}

// Only commands that the server applies first may fetch documents. For other commands, the server doesn't check the
// documents, and fetching some documents marks them as claimed.
TEST_F(LocalServicesTest, FetchDocumentsOnlyForCommandsAppliedByTheServerFirst) {
    const std::string ann = SignIn();
    Post("/game/create_session", "time_coord={}" + ann);
    const std::string nothing =
        Serialization::SerializationUtil::SerializeToBase64(SimCommandBatch{clock.UtcNow(), {}, "", 1});
    EXPECT_THAT(Post("/game/simulate/server", R"(fetch={"group": {}}&batch_id=1&commands=)" + nothing + ann),
                HasSubstr("doesn't apply such a command"));
}

// Ann claims a reward of the golden pass before she owns the pass, and again afterwards.
TEST_F(LocalServicesTest, GrantARefusedClaimOnceItIsDue) {
    Testing::OnlinePlayer ann(*services, clock, "Ann", [this] { clock.Advance(TimeSpan::FromMilliseconds(10)); });
    const auto get = [&](const char* resource, int32_t amount) {
        ann.Ask([=](Testing::HeadlessClient& game) {
            const auto loot = New<DEBUG_GenerateLootCmd>();
            loot->LootDescriptors = {
                {{.Type = LootType::Resource,
                  .Proto = game.game.Content->GetByID<ProtoResource>(ProtoIDGen::FromPath(resource)),
                  .Amount = Math::FixedPointNumber(amount)}}};
            return game.Do(loot);
        });
    };
    const auto claim = [&] { // returns the number of diamonds received
        return ann.Ask([](Testing::HeadlessClient& game) {
            const auto diamonds = game.sim->Resources()->At(HardCodedProtoIDs::Resources::Diamonds);
            const int32_t before = diamonds->Current();
            const auto command = New<ClaimZidorPassMileStoneRewardCmd>();
            command->EventID = game.sim->ZidorPass()->EventId();
            command->IsGolden = true;
            game.Do(command);
            return diamonds->Current() - before;
        });
    };
    get("resources.pass_point", 30);
    EXPECT_EQ(claim(), 0);
    get("resources.golden_pass", 1);
    EXPECT_EQ(claim(), 10);
    EXPECT_EQ(claim(), 0);
}

// Requests that name any other object mustn't be able to delete or overwrite it.
TEST_F(LocalServicesTest, GiveAccessOnlyToDocuments) {
    const std::string ann = SignIn(), start = "time_coord={}" + ann;
    Post("/game/create_session", start);
    for (const std::string name : {"meta_sim", "time_provider", "telemetry_session"})
        EXPECT_THAT(Post("/game/fetch_session_data", "fetch={\"" + name + "\": {}}" + ann),
                    HasSubstr("isn't one of the server's documents"));
    EXPECT_THAT(Post("/game/fetch_session_data", R"(fetch={"group": {}})" + ann), HasSubstr("session_data"));
    EXPECT_THAT(Post("/game/create_session", start), HasSubstr("session_token"));
}

// A damaged file must stay unchanged. If the services replaced it, its players would be lost.
TEST_F(LocalServicesTest, DontOverwriteDamagedFiles) {
    const std::string file = folder.path + "records/accounts.json";
    Post("/accounts/create", "provider=qzguest&uuid=ann");
    ASSERT_TRUE(FileExists(file));
    Engine::WriteFileWhole(file, "{");
    services.reset();
    services.emplace(clock, folder.path, "installed");
    for (int32_t tries = 0; tries < 2; ++tries)
        EXPECT_THAT(Post("/accounts/create", "provider=qzguest&uuid=bo"), HasSubstr("accounts.json is damaged"));
    EXPECT_EQ(ReadTextFile(file), "{");
}

TEST_F(LocalServicesTest, DeleteExpiredLettersAndScoreboards) {
    const DateTime now = clock.UtcNow(), later = now + TimeSpan::FromDays(1);
    const OfflineMessages messages(folder.path + "letters");
    for (const int64_t milliseconds : {0, 1000})
        messages.Add("mail:7", Testing::CreateLetterName(now, milliseconds), "Hello");
    JsonValue letters = messages.Read("mail:7");
    Testing::AddExpiryTimes(letters);
    EXPECT_EQ(letters.As<JsonArray>()[1]["expires"], JsonValue(now.ToUnixMilliseconds() + 1000));
    Testing::DeleteExpiredLetters(messages, "mail:7", later);
    EXPECT_EQ(messages.Count("mail:7"), 1);

    Testing::Records records(folder.path + "boards");
    records.Edit("groups").Set("12", JsonObject());
    const auto score = [&](const char* board, DateTime time, JsonValue end) {
        Testing::UpdateScoreboard(records,
                                  JsonObject{{"sb_name", board},
                                             {"entry_id", "7"},
                                             {"group", "12"},
                                             {"bucket", "default"},
                                             {"delta", 5},
                                             {"new_sb_opts", JsonObject{{"cfg", JsonObject{{"delete_ms", end}}}}}},
                                  time);
    };
    const auto rows = [&](const char* board, const char* whose = "players") {
        return Testing::ReadScoreboard(records, whose, {{"sb_name", board}})["board"].As<JsonArray>().Count();
    };
    score("day", now, later.ToUnixMilliseconds());
    score("ever", now, nullptr);
    EXPECT_EQ(rows("day"), 1u);
    score("ever", later, nullptr);
    EXPECT_EQ(rows("day"), 0u);
    EXPECT_EQ(rows("day", "clubs"), 1u) << "the club's score is kept, because its members may still claim their prizes";
    EXPECT_EQ(rows("ever"), 1u);
    score("day", later, later.ToUnixMilliseconds()); // from a phone that was offline
    score("ever", later, nullptr);
    EXPECT_EQ(rows("day"), 0u);
}

TEST_F(LocalServicesTest, KeepTheLatestChatMessages) {
    std::optional<Testing::Records> records(std::in_place, folder.path + "chats");
    const auto say = [&](int32_t number) {
        return Testing::PostToChat(*records, "tea", {{"text", std::to_string(number)}}, clock.UtcNow());
    };
    const auto read = [&](const char* index) { // returns the number of new messages, the oldest one and the new index
        const JsonObject news = Testing::PollChat(*records, {{"chan", "tea"}, {"idx", index}});
        const auto& all = news["msgs"].As<JsonArray>();
        return Format("{0} {1} {2}", all.Count(), all.IsEmpty() ? "-" : all[all.Count() - 1]["text"].As<std::string>(),
                      news["idx"]);
    };
    for (int32_t number = 1; number < 1000; ++number) say(number);
    records->Save();
    records.emplace(folder.path + "chats");
    EXPECT_EQ(say(1000), 1000);
    EXPECT_EQ(read(""), "40 961 1000");
    EXPECT_EQ(read("998"), "2 999 1000");
    EXPECT_EQ(read("1000"), "0 - 1000");
    EXPECT_EQ(read("7"), "200 801 1000") << "a player who was away for a long time only gets the latest messages";
}

// Each room gets two players, even if many players search for a room at the same time. Rooms.h explains why.
TEST_F(LocalServicesTest, SeatTwoPlayersInEachRoom) {
    Testing::Rooms& rooms = services->Backend().Rooms();
    const JsonObject london{{"room_proto", ProtoIDGen::FromPath("zidor_rooms.london")}, {"sim_dto", ""}};
    for (const int64_t player : {1, 2, 3, 4, 5}) rooms.StartMatchmaking(player, "Ann", london);
    rooms.Frame();
    const auto roomOf = [&](int64_t player) { return rooms.StatusOf(player)["connection"]["port"].As<int64_t>(); };
    std::map<int64_t, int32_t> seats; // number of players by the room's port
    for (const int64_t player : {1, 2, 3, 4, 5}) ++seats[roomOf(player)];
    EXPECT_EQ(seats.size(), 3u);
    const int64_t last = roomOf(5);
    for (int32_t again = 0; again < 3; ++again) {
        rooms.StartMatchmaking(5, "Ann", london);
        rooms.Frame();
    }
    EXPECT_EQ(roomOf(5), last) << "a player who searches again keeps the room";
    rooms.StartMatchmaking(6, "Ann", JsonObject{{"room_proto", 7}, {"sim_dto", ""}}); // only a patch has this room
    rooms.Frame();
    EXPECT_EQ(rooms.StatusOf(6)["status"], "NONE");
}

// The game may be rebuilt while the services are running.
TEST_F(LocalServicesTest, OpenRoomsAfterTheInstalledContentIsDeleted) {
    const std::string installed = folder.path + "installed";
    std::filesystem::copy("installed", installed, std::filesystem::copy_options::recursive);
    services.emplace(clock, folder.path, installed);
    std::filesystem::remove_all(installed);
    Testing::Rooms& rooms = services->Backend().Rooms();
    rooms.StartMatchmaking(1, "Ann",
                           JsonObject{{"room_proto", ProtoIDGen::FromPath("zidor_rooms.london")}, {"sim_dto", ""}});
    rooms.Frame();
    EXPECT_EQ(rooms.StatusOf(1)["status"], "COMPLETED");
}

TEST_F(LocalServicesTest, KeepTheRoundIfANewSessionFails) { // the round is running on the player's other device
    const std::string ann = SignIn(), start = "time_coord={}" + ann;
    Post("/game/create_session", start);
    Testing::Rooms& rooms = services->Backend().Rooms();
    rooms.StartMatchmaking(1001, "Ann",
                           JsonObject{{"room_proto", ProtoIDGen::FromPath("zidor_rooms.london")}, {"sim_dto", ""}});
    services->Backend().ChangePlayer(ann.substr(ann.find('=') + 1),
                                     [](JsonObject& player) { player.Set("state", "unreadable"); });
    EXPECT_THAT(Post("/game/create_session", start), HasSubstr("error"));
    EXPECT_EQ(rooms.StatusOf(1001)["status"], "SEARCHING");
}

// The chat limits the number of messages from each player, so that nobody can push out everyone else's messages.
TEST_F(LocalServicesTest, AcceptTwentyMessagesAMinuteFromEachPlayer) {
    Testing::Records records(folder.path + "chats");
    const auto say = [&](int32_t player, int32_t number, const char* who = "qzid") {
        return Testing::PostToChat(records, "tea", {{who, player}, {"ts", std::to_string(number)}}, clock.UtcNow());
    };
    for (int32_t number = 1; number <= 20; ++number) EXPECT_EQ(say(7, number), number);
    EXPECT_THROW(say(7, 21), InvalidOperationException);
    EXPECT_EQ(say(7, 20), 20) << "a message that is sent again is only counted once";
    EXPECT_EQ(say(8, 1), 21);
    for (int32_t number = 22; number < 50; ++number) say(7, number, "by"); // announces that the player joins and leaves
    EXPECT_EQ(say(8, 2), 42);
    clock.Advance(TimeSpan::FromMinutes(1));
    EXPECT_EQ(say(7, 21), 43);
    for (int32_t number = 100; number < 280; ++number) {
        if (number % 20 == 0) clock.Advance(TimeSpan::FromMinutes(1));
        say(7, number, "by");
    }
    EXPECT_EQ(say(8, 3), 84) << "the number of announcements about a player is limited, too";
    for (int32_t number = 1000; number < 1400; ++number) say(number / 200, number, "of"); // strangers join and leave
    const JsonObject chat = Testing::PollChat(records, {{"chan", "tea"}});
    const auto& latest = chat["msgs"].As<JsonArray>();
    EXPECT_EQ(latest.Count(), 40u);
    EXPECT_EQ(latest[2]["qzid"], 8) << "announcements about strangers don't displace this message";
}

// Ann starts the game three times, and closes it during her first round each time. The bet is refunded before the next
// game can report anything.
TEST_F(LocalServicesTest, ReportEachChangeOfChipsToTheStatistics) {
    int32_t chips = 0;
    for (const char* round : {"1", "2", "3"}) {
        Testing::OnlinePlayer ann(*services, clock, "Ann", [this] { clock.Advance(TimeSpan::FromMilliseconds(10)); });
        const auto start = New<StartZidorGameCmd>();
        const auto mark = New<MarkScriptedGameInProgressCmd>();
        ann.Ask([&](Testing::HeadlessClient& game) {
            start->Proto = game.game.Content->GetByID<ProtoZidorRoom>(ProtoIDGen::FromPath("zidor_rooms.london"));
            start->BetLevel = start->Proto->BetLevels[0];
            start->NumCards = 1;
            start->AdventurePoint = game.sim->AdventureManager()->GetAdventurePoints(start->Proto).at(0);
            start->Offline = true;
            mark->ProtoScriptedGame = start->Proto->ScriptedZidorGames.at(0);
            return true;
        });
        for (const Ref<ISimCommand>& command :
             {Ref<ISimCommand>(start), Ref<ISimCommand>(New<StartGameSessionCmd>(round)), Ref<ISimCommand>(mark)})
            ann.Do(command);
        chips = ann.Ask([](Testing::HeadlessClient& game) { return game.sim->Resources()->Chips()->Current(); });
    }
    const std::string text = ReadTextFile(folder.path + LocalServices::cStatistics);
    std::optional<int64_t> balance, number;
    for (const std::string_view line : Split(Trim(text), '\n')) {
        const JsonValue record = JsonValue::Parse(line), details = JsonValue::Parse(record["json"].As<std::string>());
        const auto next = record["seq"].As<int64_t>();
        EXPECT_EQ(next, number.value_or(next - 1) + 1) << "no record is missing";
        number = next;
        if (details["unit_name"] != "stamina") continue;
        const auto now = details["balance"].As<int64_t>(), value = details["value"].As<int64_t>();
        const int64_t change = details["player_action"] == "spend" ? -value : value;
        EXPECT_EQ(now, balance.value_or(now - change) + change) << details.ToJson();
        balance = now;
    }
    EXPECT_EQ(balance, chips);
    EXPECT_THAT(text, HasSubstr("campaign_refund"));
}

// A receipt that can't be verified mustn't delay the player's other commands, because the session would end after a
// minute.
TEST_F(LocalServicesTest, ApplyOtherCommandsWhileAReceiptCantBeChecked) {
    Testing::OnlinePlayer ann(*services, clock, "Ann", [this] { clock.Advance(TimeSpan::FromMilliseconds(10)); });
    const auto reserve = New<IAP::ReserveIAPCmd>();
    reserve->IAP = "pack_small_1", reserve->StoreItem = "shop_items.chips_small";
    ann.Do(reserve);
    for (const bool isOff : {true, false}) {
        services->IsStoreOff = isOff;
        ann.Ask([&](Testing::HeadlessClient& game) {
            const auto verify = New<IAP::VerifyReceiptCmd>();
            verify->IAP = reserve->IAP, verify->Store = "debug", verify->Receipt = "receipt";
            const Task<bool> verified = game.game.Commands->CheckAndDispatchAsync(verify);
            EXPECT_TRUE(game.ToggleBadge());
            EXPECT_FALSE(isOff && verified.HasEnded());
            while (!verified.HasEnded()) game.Frame();
            EXPECT_EQ(verified.Result(), !isOff);
            EXPECT_EQ(game.sim->IAPPersistence()->HasVerifiedTransaction(reserve->IAP), !isOff);
            return true;
        });
    }
}

TEST_F(LocalServicesTest, KeepTheirAddressAfterARestart) {
    const std::string url = services->Url();
    Post("/now", "");
    services.reset();
    services.emplace(clock, folder.path, "installed");
    EXPECT_EQ(services->Url(), url);
}

TEST_F(LocalServicesTest, MakeOnlyGamesWithTheirDataPlayOnline) { // the preferences are the same for both games
    services->WriteData(folder.path + "Data");
    SynchronizationContext main;
    const auto preferences = New<Engine::Preferences>(folder.path + "preferences.json", clock, main);
    const auto modeWith = [&](const std::string& data) {
        return EnginePrefsDrivenConfig(*QzConfig::CreateFromFile(data + "/config.json"), *preferences).ConnectionMode;
    };
    EXPECT_EQ(modeWith(folder.path + "Data"), SessionConnectionMode::Online);
    EXPECT_EQ(modeWith(Engine::InProject("Data")), SessionConnectionMode::Offline);
}

TEST_F(LocalServicesTest, ReplaceLinksToAnotherCheckout) {
    const std::string data = folder.path + "Data", fonts = data + "/fonts";
    std::filesystem::create_directories(data);
    std::filesystem::create_symlink("/another/checkout/Data/fonts", fonts);
    services->WriteData(data);
    EXPECT_EQ(std::filesystem::read_symlink(fonts), Engine::InProject("Data/fonts"));
}

} // namespace
} // namespace Brackwen::Client
