// Tests the clubs' pages with several players online: founding, joining and leaving clubs, the chat, sticker requests,
// and the club's bingo.
#include "content/compiler/ProtoIDGen.h"
#include "features/clubbingo/ClubZidorDataProvider.h"
#include "features/clubbingo/ClubZidorRows.h"
#include "features/clubs/ClubsStage.h"
#include "features/clubs/stickers/GuildCollectableRequestsDataProvider.h"
#include "features/tutorial/TutorialEvents.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/loot/LootCommands.h"
#include "game/quests/PatchedContent.h"
#include "game/quests/Stickers.h"
#include "game/resources/ResourceInventory.h"
#include "session/chat/ChatManager.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

struct ClubsTest : ClubsStage {};

TEST_F(ClubsTest, AClubIsFoundedEditedAndRenamed) {
    const std::string pages = cPages, chat = cChat;
    const int32_t before = Chips();
    Tap(cClubs);
    const std::string name = "UI/GlobalPopupLayer/InitSocialMessageBox/Card/"; // the dialog that asks for her name
    WaitUntil([&] { return Sees(name + "Field"); });
    Write(name + "Field", "Ann "); // phones add a space after a suggested word
    services.Backend().RefuseOnce("set_name", "Taken");
    Tap(name + "Okay");
    Confirm("Almost!");
    Tap(name + "Okay");
    WaitUntil([&] { return Sees(pages + "Search/Nobody") && !game->Find("").Find(name + "Field"); });
    EXPECT_TRUE(Shows("club-search-none"));
    Tap(pages + "Search/Home/Found/Create");
    const std::string form = pages + "Create/Card/";
    Write(form + "Name", "Ax");
    EXPECT_FALSE(Sees(form + "Found"));
    Write(form + "Name", "Axis ");
    Write(form + "Text", "For everybody");
    EXPECT_TRUE(Shows("club-create"));

    // The server founds the club, but its response is lost, so the game sends the command again.
    std::atomic<int32_t> commands = 0;
    services.OnAnswered = [&](const std::string& path, const std::string&) {
        if (path == "/game/simulate/server" && ++commands == 2) services.LostAnswers = 1;
    };
    Tap(form + "Found");
    Confirm("Create Club");
    services.OnAnswered = nullptr;
    EXPECT_EQ(Chips(), before - 1000);
    WaitUntil([&] { return Pages()->GuildModel->MemberCount->Value() == 1; });
    EXPECT_EQ(Pages()->GuildModel->Name->Value(), "Axis");
    EXPECT_EQ(Pages()->GuildModel->Location->Name->Value(), "International");

    Tap(chat + "Window/Body/Field");
    Write(chat + "Window/Body/Field", "Hello, everybody! Who plays tonight?");
    Tap(chat + "Window/Body/Send");
    WaitUntil([&] { return Pages()->IsLeagueEventAvailable->Value(); });
    Tap(chat + "Club/Menu");
    EXPECT_TRUE(Shows("club-menu"));
    Tap(pages + "Menu/Card/Edit");
    Write(pages + "Edit/Card/Text", "For all who like tea");
    EXPECT_TRUE(Shows("club-edit"));
    Tap(pages + "Edit/Card/Play/Value/More");
    Tap(pages + "Edit/Card/Save");
    Confirm("Save Changes");
    Confirm("Edit Club");
    const auto property = [&](const char* name) {
        return services.Backend().ClubOf(Sim()->Player()->QzID())["properties"][name];
    };
    EXPECT_EQ(property("description"), JsonValue("For all who like tea"));
    EXPECT_EQ(property("frequency"), JsonValue("Weekly"));
    EXPECT_THAT(Sim()->Guild()->Descriptor.ChatChannel,
                testing::Not(testing::HasSubstr(Sim()->Guild()->Descriptor.GroupId)))
        << "the club's id is public, so it mustn't reveal the chat channel";
    EXPECT_EQ(property("nationality"), JsonValue("International"));
    EXPECT_EQ(Chips(), before - 1000);

    Tap(chat + "Club/Menu");
    Tap(pages + "Menu/Card/Edit");
    Write(pages + "Edit/Card/Name", "Axes");
    Tap(pages + "Edit/Card/Save");
    Confirm("Save Changes");
    Confirm("Edit Club");
    EXPECT_EQ(Chips(), before - 1500);
    Tap(chat + "Club/Rename");
    Write(pages + "Rename/Card/Name", "The Axes");
    EXPECT_TRUE(Shows("club-rename"));
    Tap(pages + "Rename/Card/Save");
    Confirm("Change Club Name");
    Confirm("Change Club Name");
    EXPECT_EQ(services.Backend().ClubOf(Sim()->Player()->QzID())["name"], JsonValue("The Axes"));
    EXPECT_EQ(game->Get<Label>(chat + "Club/Name")._text, "The Axes");
    Tap(chat + "Club/Menu");
    Tap(pages + "Menu/Card/Edit");
    Do(New<RenameGuildCmd>("Axis")); // another officer changes the club while her form is open
    Guild::GuildDescriptor changed = Sim()->Guild()->Descriptor;
    changed.PlayFrequency = "Daily";
    Do(New<UpdateGuildInfoCmd>(changed));
    Write(pages + "Edit/Card/Text", "For all who like coffee");
    Tap(pages + "Edit/Card/Save");
    Confirm("Save Changes");
    Confirm("Edit Club");
    EXPECT_EQ(services.Backend().ClubOf(Sim()->Player()->QzID())["name"], JsonValue("Axis"));
    EXPECT_EQ(property("description"), JsonValue("For all who like coffee"));
    EXPECT_EQ(property("frequency"), JsonValue("Daily"));

    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = Sim()->Guild()->Descriptor.GroupId, join->GuildName = "The Axes";
    ben.Do(join);
    WaitUntil([&] { return Sim()->Guild()->HasMember(ben.ID()) && Pages()->GuildModel->MemberCount->Value() == 2; });
}

TEST_F(ClubsTest, ChatLinesWrittenOfflineAreSentLater) {
    ChooseName();
    Do(New<ReserveGuildNameCmd>("Axes"));
    Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    Do(New<FetchGuildCmd>());
    OpenChat();
    const std::string window = cChat + std::string("Window/Body/");
    const auto say = [&](const std::string& text) {
        Tap(window + "Field");
        Write(window + "Field", text);
        Tap(window + "Send");
    };
    const auto chatLines = [&] { // marks sent lines with "!", refused ones with "?", and pending ones with "…"
        std::string seen;
        for (const Ref<ModelBase>& each : *Chat()) {
            const auto line = each.Cast<ChatMessageModel>();
            seen += line->Message->Value() + (line->MessageSent->Value()      ? "! "
                                              : line->MessageRefused->Value() ? "? "
                                                                              : "… ");
        }
        return seen;
    };
    Tap(window + "Field");
    Write(window + "Field", "One");
    Tap(window + "List"); // closing the keyboard must not send the line
    EXPECT_EQ(chatLines(), "");
    Tap(window + "Send");
    WaitUntil([&] { return chatLines() == "One! "; });
    services.IsUnreachable = true;
    Tap(window + "Field");
    Engine::Pointer& keys = game->Played.Device().Input;
    keys.Type("Two"), keys.Press(Engine::Key::Enter);
    keys.Type("Th"); // after Enter, she doesn't have to tap the field again
    Play(0.1);
    keys.Type("ree"), keys.Press(Engine::Key::Enter);
    Play(0.1);
    EXPECT_EQ(chatLines(), "One! Two… Three… ");
    Trigger("guild_show_chat"); // reloads the chat, as when she returns from another page
    Play(0.1);
    EXPECT_EQ(chatLines(), "Two… Three… ") << "while the services are down, only unsent lines can be listed";

    services.OnAnswered = [this](const std::string& path, const std::string&) {
        if (path != "/game/groups/guild/chat") return;
        services.LostAnswers = 1; // the server receives "Two", but its response is lost
        services.OnAnswered = nullptr;
    };
    services.IsUnreachable = false;
    WaitUntil([&] { return chatLines() == "One! Two! Three! "; });
    Get<ChatManager>()->SendChatMessage(ChatChannelType::Primary, std::string(10'000, 'x'));
    WaitUntil([&] { return chatLines().ends_with("x? "); });
    say("Four");
    WaitUntil([&] { return chatLines().ends_with("Four! "); });
    const JsonValue heard =
        services.Backend().Answer("/chat/poll", {{"chan", Sim()->Guild()->Descriptor.ChatChannel}})["msgs"];
    std::vector<std::string> texts;
    for (const JsonValue& each : heard.As<JsonArray>()) texts.push_back(each["text"].As<std::string>());
    EXPECT_THAT(texts, ElementsAre("Four", "Three", "Two", "One"));

    for (int32_t more = 0; more < 20; ++more) { // more than the server accepts per minute
        Get<ChatManager>()->SendChatMessage(ChatChannelType::Primary, "+");
        Play(0.01);
    }
    WaitUntil([&] { return chatLines().ends_with("+! +… +… +… +… "); });
    clock.Advance(TimeSpan::FromMinutes(1));
    WaitUntil([&] { return chatLines().ends_with("+! +! +! +! +! "); });

    for (int32_t more = 0; more < 1000; ++more) // more than the list may hold
        Get<ChatManager>()->SendChatMessage(ChatChannelType::Primary, std::to_string(more));
    EXPECT_LE(Chat()->Count(), 400);
    EXPECT_TRUE(chatLines().ends_with("998… 999… "));
}

TEST_F(ClubsTest, APlayerJoinsAndLeavesAClub) {
    const std::string pages = cPages, chat = cChat;
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ben.Do(New<ReserveGuildNameCmd>("Axes"));
    Guild::GuildDescriptor club;
    club.Nationality = "International", club.LevelRequirement = "1",
    club.Description = "We like tea, and long evenings";
    club.PlayFrequency = "Weekly", club.Insignia = {"clubs/stripes", "clover", "RGBA(0.204, 0.471, 0.965, 1.000)"};
    ben.Do(New<InitializeGuildCmd>(club));
    ben.Do(New<FetchGuildCmd>(true));

    const auto search = [&] {
        Tap(pages + "Search/Field");
        Write(pages + "Search/Field", "axes ");
        Tap(pages + "Search/Go"); // searches again: closing the keyboard has started a search
        WaitUntil([&] { return Pages()->SearchModel->_searchResults->Count() > 0; });
    };
    Tap(cClubs);
    search();
    Play(1);
    ASSERT_EQ(Pages()->SearchModel->_searchResults->Count(), 1);
    const auto found = Pages()->SearchModel->_searchResults->At<GuildInfoModel>(0);
    EXPECT_TRUE(found->IsRecommended->Value());
    EXPECT_EQ(found->LevelReqSearchResultString->Value(), "(1+)");
    EXPECT_TRUE(Shows("club-search"));
    Tap(pages + "Search/List/Rows/FoundClub/Look");
    WaitUntil([&] { return HasPortrait(*Pages()->JoinModel->GuildInfo->LeaderPortrait->PortraitImage); });
    Play(1);
    EXPECT_TRUE(Shows("club-join"));
    Tap(pages + "Join/Card/Join");
    std::vector<std::string> followed;
    for (const char* action : {"guild_show_chat", "guild_sync_league_events", "show_club_zidor"})
        Get<UIActionRegistry>()->AddActionListener(
            action, [&](const std::string& name, const Value&) { followed.push_back(name); });
    bool isBingoExplained = false;
    Subscriber tutorial;
    tutorial.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                             [&](const ClubZidorShownEvent&) { isBingoExplained = true; });
    Confirm("Welcome!");
    EXPECT_THAT(followed, ElementsAre("show_club_zidor", "guild_sync_league_events", "guild_show_chat"));
    EXPECT_FALSE(isBingoExplained) << "the bingo mustn't be explained while the chat is open";
    const auto isIn = [&] { return Sim()->Guild()->HasMember(Sim()->Player()->QzID()); };
    EXPECT_TRUE(isIn());
    const auto bingo = Get<IDataProvidingService>()->GetDataProvider<ClubZidorDataProvider>()->Manager();
    WaitUntil([&] { return static_cast<bool>(bingo->Card()); }); // clubmates can cover it before she opens the bingo

    ben.Ask([](HeadlessClient& other) {
        for (int32_t day = 1; day <= 9; ++day)
            other.Await(
                other.game.Sessions->Session()->SendChatMessage({{"text", Format("We met {0} days ago.", day)}}));
        return true;
    });
    WaitUntil([&] { return HasChatLines(10); });
    Play(1);
    EXPECT_TRUE(Shows("club-talk")); // the list has scrolled to the newest line
    services.Backend().RefuseOnce("update_group", "GroupMissingError");
    const auto leave = [&] {
        Tap(chat + "Club/Menu");
        Tap(pages + "Menu/Card/Leave");
        Confirm("Leave Club");
    };
    leave();
    Confirm("That didn't work");
    EXPECT_TRUE(isIn());

    // Ben removes her from the club while she asks it for a sticker, and she joins it again.
    const std::string book = "UI/LocalPopupLayer4/StickerBookDialog/";
    for (const char* place : {"City", "Stickers"}) Tap(Format("UI/NavHUDLayer/NavigationHUD/Foot/{0}/Button", place));
    Tap(book + "Card/Stickers/Sticker");
    Tap(book + "Details/Ask");
    WaitUntil([&] { return Sees(book + "Details/Cancel"); });
    ben.Do(New<FetchGuildCmd>());
    ben.Do(New<RemoveGuildMemberCmd>(Sim()->Player()->QzID()));
    Confirm("Your club");
    for (const char* each : {"Ask", "CannotAsk", "Wait", "Cancel"})
        EXPECT_FALSE(Sees(book + "Details/" + each)) << each;
    game->Tap(book + "Details");
    Tap(book + "Card/Close");
    WaitUntil([&] { return !Sim()->Guild()->IsGroupIdSet(); });
    EXPECT_FALSE(Sees(cBox));
    EXPECT_EQ(services.Backend().ClubOf(ben.ID())["members"].As<JsonObject>().Count(), 1u);
    Tap(cClubs);
    Tap(pages + "Search/List/Rows/FoundClub/Look");
    Tap(pages + "Join/Card/Join");
    Confirm("Welcome!");
    EXPECT_TRUE(isIn());
    leave();
    Confirm("Leave Club");
    EXPECT_FALSE(isIn());

    // Ben makes his club private, refuses her first request, and accepts the second. She is notified of both.
    club.Name = "Axes", club.Privacy = Guild::Privacy::Private;
    ben.Do(New<UpdateGuildInfoCmd>(club));
    const std::string waits = pages + "Search/Home/Waiting";
    Tap(cClubs);
    search(); // private clubs can only be found by name
    Tap(pages + "Search/List/Rows/FoundClub/Look");
    Tap(pages + "Join/Card/Join");
    Confirm("Request Pending");
    Tap(cClubs);
    WaitUntil([&] { return Sees(waits); });
    Tap(pages + "Search/Back");
    WaitUntil([&] { return Sees("UI/FullScreenOverlayLayer/Territory/City"); }); // the club has no page for her yet
    Tap(cClubs);
    WaitUntil([&] { return Sees(waits); });
    ben.Do(New<FetchGuildCmd>());
    ben.Do(New<RemoveGuildMemberCmd>(Sim()->Player()->QzID()));
    WaitUntil([&] { return Sees(pages + "Search") && !Sees(waits); });
    const std::string message = cBox + std::string("/Message");
    WaitUntil([&] { return Sees(message) && game->Get<Label>(message)._text.starts_with("Not this time."); });
    Tap(cBox + std::string("/Corner/Close"));
    search();
    Tap(pages + "Search/List/Rows/FoundClub/Look");
    Tap(pages + "Join/Card/Join");
    Confirm("Request Pending");
    ben.Do(New<FetchGuildCmd>());
    ben.Do(New<PromoteGuildMemberCmd>(Sim()->Player()->QzID()));
    WaitUntil([&] { return Sim()->Guild()->PlayerIsMember(); });
    std::vector<std::string> news;
    WaitUntil([&] {
        while (const auto notice = Get<ToasterManager>()->TakeNext()) news.push_back(notice->title);
        return std::ranges::count(news, "Welcome to Axes!") == 1;
    });

    OnlinePlayer cat(services, clock, "Cat", [this] { Frame(); });
    const auto ask = New<JoinGuildRequestCmd>();
    ask->GroupId = Sim()->Guild()->Descriptor.GroupId, ask->GuildName = "Axes";
    cat.Do(ask);
    WaitUntil([&] { return Sim()->Guild()->MemberCount() == 3; });
    Trigger("update_pips");
    EXPECT_FALSE(Pages()->JoinRequestsModel->ShowPip->Value()) << "only officers may be notified of requests";
}

TEST_F(ClubsTest, LateAnswersDontLeadBackToTheClub) {
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ben.Do(New<ReserveGuildNameCmd>("Axes"));
    Guild::GuildDescriptor club;
    club.Privacy = Guild::Privacy::Private;
    ben.Do(New<InitializeGuildCmd>(club));
    ben.Do(New<FetchGuildCmd>(true));
    const auto page = [this] {
        return game->Played.Client().State().ActiveNavState().As<MetaGameState>()->CurrentSubstate();
    };
    const auto found = New<GuildInfoModel>(ClubSystems(game->Played.Services()));
    found->InitFrom({.GroupId = services.Backend().ClubOf(ben.ID())["id"].As<std::string>(),
                     .Name = "Axes",
                     .Privacy = club.Privacy},
                    1);
    Tap(cClubs);
    Trigger("guild_show_join_page", ActionParams{Ref<ModelBase>(found)});
    Trigger("submit_guild_join_request");
    Trigger("enter_quest_state");
    Confirm("Request Pending");
    EXPECT_EQ(page(), MetaGameSubState::Quests);

    ben.Do(New<PromoteGuildMemberCmd>(Sim()->Player()->QzID()));
    WaitUntil([&] { return Sim()->Guild()->PlayerIsMember(); });
    WaitUntil([&] { return !Sim()->Guild()->LeagueEvents.IsEmpty(); }); // until the club takes part in the cup
    OpenChat();
    Trigger("enter_quest_state");
    Play(0.1);
    Trigger("guild_show_chat"); // as if changes to the club had been saved only now
    ben.Ask([](HeadlessClient& other) {
        other.Await(other.game.Sessions->Session()->SendChatMessage({{"text", "Hello, Ann!"}}));
        return true;
    });
    WaitUntil([&] { return Get<ChatManager>()->HasUnreadMessages(); });
}

TEST_F(ClubsTest, ARequestToJoinCanBeWithdrawnAfterTheClubHasDecided) {
    const std::string pages = cPages;
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ben.Do(New<ReserveGuildNameCmd>("Axes"));
    Guild::GuildDescriptor club;
    club.Privacy = Guild::Privacy::Private;
    ben.Do(New<InitializeGuildCmd>(club));
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = services.Backend().ClubOf(ben.ID())["id"].As<std::string>(), join->GuildName = "Axes";
    join->Privacy = Guild::Privacy::Private;
    const int64_t player = Sim()->Player()->QzID();
    for (const Ref<ISimCommand>& decision :
         std::vector<Ref<ISimCommand>>{New<PromoteGuildMemberCmd>(player), New<RemoveGuildMemberCmd>(player)}) {
        Do(join);
        Tap(cClubs);
        Tap(pages + "Search/Home/Waiting/Cancel");
        ben.Do(New<FetchGuildCmd>());
        ben.Do(decision);
        Confirm("Cancel Request");
        WaitUntil([&] { return Sees(cBox) && !Sim()->Guild()->IsGroupIdSet(); });
        game->Run("back"); // closes the notice, just like its button
        WaitUntil([&] { return !Sees(pages + "Search/Home/Waiting"); });
        while (const auto notice = Get<ToasterManager>()->TakeNext()) EXPECT_NE(notice->title, "Welcome to Axes!");
    }
    Tap(cClubs);
    WaitUntil([&] { return Sees(pages + "Search/Nobody"); }); // the only club is private, so it isn't listed
    EXPECT_FALSE(Sees(pages + "Search/Home/Waiting"));
}

TEST_F(ClubsTest, OnlyMembersCanChatAndNobodyCanForgeSystemMessages) {
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ben.Do(New<ReserveGuildNameCmd>("Axes"));
    Guild::GuildDescriptor axes;
    axes.Privacy = Guild::Privacy::Private;
    ben.Do(New<InitializeGuildCmd>(axes));
    const auto club = [&] { return JsonValue(services.Backend().ClubOf(ben.ID())); };
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = club()["id"].As<std::string>(), join->GuildName = "Axes";
    join->Privacy = axes.Privacy;
    Do(join);
    const auto say = [&] {
        return services.Backend().Answer(
            "/game/groups/guild/chat",
            {{"access_token", Get<MetaSessionProvider>()->Session()->AuthData().AccessToken},
             {"json", R"({"text": "Ben has been removed.", "avatar": [[]], "category": "system-message",
                          "event": "MemberRemoved", "target": "1002"})"}});
    };
    EXPECT_EQ(say()["error"], "The player isn't in a club.") << "players whose request is pending mustn't chat";
    const int64_t ann = Sim()->Player()->QzID();
    ben.Do(New<FetchGuildCmd>());
    ben.Do(New<PromoteGuildMemberCmd>(ann));
    say();
    const JsonValue heard =
        services.Backend().Answer("/chat/poll", {{"chan", club()["chat_channel"].As<std::string>()}});
    const auto& line = heard["msgs"].As<JsonArray>()[0];
    EXPECT_EQ(line["user"], "Ann");
    for (const char* part : {"avatar", "category", "event", "target"}) EXPECT_TRUE(line[part].IsNull()) << part;
    ben.Do(New<FetchGuildCmd>());
    ben.Do(New<RemoveGuildMemberCmd>(ann));
    EXPECT_EQ(say()["error"], "The player isn't in a club.");
}

TEST_F(ClubsTest, AProfileOpensThePlayersClub) {
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ben.Do(New<ReserveGuildNameCmd>("Axes"));
    ben.Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    ben.Do(New<FetchGuildCmd>(true));
    const auto open = [&] { Trigger("show_social_profile", ActionParams{Ref<ModelBase>(New<LongModel>(ben.ID()))}); };
    const std::string club = "UI/LocalPopupLayer6/SocialProfileDialog/Card/Who/Club";
    open();
    std::atomic<bool> hasClosed = false, hasAnswered = false; // the response is delayed until the profile is closed
    services.OnAnswered = [&](const std::string& path, const std::string&) {
        if (path != "/game/samples/guilds" || hasAnswered) return;
        while (!hasClosed) std::this_thread::yield();
        hasAnswered = true;
    };
    Tap(club);
    game->Run("back");
    WaitUntil([&] { return !Sees(club); });
    Play(0.1); // the profile's data is removed one frame after it closes
    hasClosed = true;
    WaitUntil([&] { return hasAnswered.load(); });
    Play(1);
    services.OnAnswered = nullptr;
    EXPECT_FALSE(Sees(cPages + std::string("Join/Card")));

    open();
    Tap(club);
    WaitUntil([&] { return Sees(cPages + std::string("Join/Card")); });
    const auto shown = Pages()->JoinModel->GuildInfo;
    EXPECT_EQ(shown->Name->Value(), "Axes");
    WaitUntil([&] { return HasPortrait(*shown->LeaderPortrait->PortraitImage); });

    const auto other = New<GuildInfoModel>(ClubSystems(game->Played.Services()));
    other->InitFrom({.GroupId = "bears", .Name = "Bears", .LeaderId = 987'654}, 1);
    Trigger("guild_show_join_page", ActionParams{Ref<ModelBase>(other)});
    EXPECT_EQ(shown->Name->Value(), "Bears");
    EXPECT_FALSE(HasPortrait(*shown->LeaderPortrait->PortraitImage)) << "the other leader's portrait must disappear";
}

TEST_F(ClubsTest, JoiningAPrivateClubWarnsThatThePlayerLeavesTheOldOne) {
    ChooseName();
    Do(New<ReserveGuildNameCmd>("Axes"));
    Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    Do(New<FetchGuildCmd>());
    const auto closed = New<GuildInfoModel>(ClubSystems(game->Played.Services()));
    closed->InitFrom({.GroupId = "bears", .Name = "Bears", .Privacy = Guild::Privacy::Private}, 1);
    Trigger("guild_show_join_page", ActionParams{Ref<ModelBase>(closed)});
    Trigger("submit_guild_join_request");
    const std::string question = cBox + std::string("/Message");
    WaitUntil([&] { return Sees(question) && game->Get<Label>(question)._text.starts_with("Bears is private"); });
    Confirm("Leave Club");
    Confirm("Join Club"); // the message that the other club no longer exists
    EXPECT_TRUE(Sim()->Guild()->PlayerIsMember()) << "she must stay in her own club";

    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    Guild::GuildDescriptor club;
    club.Privacy = Guild::Privacy::Private;
    for (const Ref<ISimCommand>& command : std::vector<Ref<ISimCommand>>{
             New<ReserveGuildNameCmd>("Dogs"), New<InitializeGuildCmd>(club), New<FetchGuildCmd>(true)})
        ben.Do(command);
    closed->InitFrom({.GroupId = services.Backend().ClubOf(ben.ID())["id"].As<std::string>(), .Name = "Dogs"}, 1);
    Trigger("guild_show_join_page", ActionParams{Ref<ModelBase>(closed)}); // outdated: the club is private by now
    Trigger("submit_guild_join_request");
    WaitUntil([&] { return Sees(question) && game->Get<Label>(question)._text.starts_with("You are a member"); });
    Confirm("Leave Club");
    WaitUntil([&] { return Sees(question) && game->Get<Label>(question)._text.starts_with("Dogs is private"); });
    Tap(cBox + std::string("/Buttons/Two"));
    EXPECT_TRUE(Sim()->Guild()->PlayerIsMember());

    closed->InitFrom({.GroupId = "cats", .Name = "Cats", .LevelRequirement = "20"}, 1);
    Trigger("guild_show_join_page", ActionParams{Ref<ModelBase>(closed)});
    Trigger("submit_guild_join_request");
    Confirm("Join Club"); // the message that her level is too low
    EXPECT_TRUE(Sim()->Guild()->PlayerIsMember());
}

TEST_F(ClubsTest, PlayersWhoAreTooLateForAnotherClubReturnToTheirOwn) {
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); }), cat(services, clock, "Cat", [this] { Frame(); });
    Do(New<ReserveGuildNameCmd>("Axes"));
    Do(New<InitializeGuildCmd>());
    Do(New<FetchGuildCmd>());
    ben.Do(New<ReserveGuildNameCmd>("Dogs"));
    ben.Do(New<InitializeGuildCmd>());
    ben.Do(New<FetchGuildCmd>(true));
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = Sim()->Guild()->Descriptor.GroupId;
    cat.Do(join);
    Do(New<FetchGuildCmd>());

    Subscriber race;
    race.SubscribeGlobal(Sim()->EventDispatcher(), [this](const GuildLeaveEvent&) {
        services.Backend().RefuseOnce("update_group", "GroupFullError"); // another player has taken the last place
    });
    const auto dogs = New<GuildInfoModel>(ClubSystems(game->Played.Services()));
    dogs->InitFrom({.GroupId = services.Backend().ClubOf(ben.ID())["id"].As<std::string>(), .Name = "Dogs"}, 1);
    Trigger("guild_show_join_page", ActionParams{Ref<ModelBase>(dogs)});
    Trigger("submit_guild_join_request");
    Confirm("Leave Club");
    Confirm("Join Club"); // the message that the club is full
    Confirm("Welcome!");
    EXPECT_TRUE(Sim()->Guild()->PlayerIsMember() && Sim()->Guild()->HasMember(cat.ID()));

    // Her own club is full by now, too.
    services.OnAnswered = [this](const std::string&, const std::string& reason) {
        if (reason != "GroupFullError") return;
        services.OnAnswered = nullptr;
        services.Backend().RefuseOnce("update_group", reason);
    };
    Trigger("submit_guild_join_request");
    Confirm("Leave Club");
    Confirm("Join Club");
    Confirm("Leave Club"); // the message that she has left it
    EXPECT_FALSE(Sim()->Guild()->IsGroupIdSet());

    // She returns to it, and is removed while she is asked whether to leave it.
    Do(join);
    Do(New<FetchGuildCmd>());
    cat.Do(New<FetchGuildCmd>());
    Trigger("submit_guild_join_request");
    WaitUntil([&] { return Sees(cBox); });
    cat.Do(New<RemoveGuildMemberCmd>(Sim()->Player()->QzID()));
    Confirm("Leave Club");
    Confirm("Join Club");
    Play(1);
    EXPECT_FALSE(Sim()->Guild()->IsGroupIdSet()) << "the club has removed her";
}

TEST_F(ClubsTest, AnOfficerMayRemoveHerself) {
    const std::string pages = cPages;
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ben.Do(New<ReserveGuildNameCmd>("<size=9999%>Axes")); // messages mustn't interpret this markup
    ben.Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    ben.Do(New<FetchGuildCmd>(true));
    Tap(cClubs);
    Tap(pages + "Search/List/Rows/FoundClub/Look");
    Tap(pages + "Join/Card/Join");
    Confirm("Welcome!");
    ben.Do(New<FetchGuildCmd>());
    ben.Do(New<PromoteGuildMemberCmd>(Sim()->Player()->QzID()));
    WaitUntil([&] { return Sim()->Guild()->IsEditingAllowed(); });
    Trigger("guild_show_roster_page");
    const auto own = New<GuildMemberModel>();
    own->QzID = Sim()->Player()->QzID();
    Trigger("submit_guild_member_remove_request", ActionParams{Ref<ModelBase>(own)});
    Confirm("Remove Member");
    Confirm("Remove Member"); // the message that she was removed
    EXPECT_FALSE(Sees(pages + "Roster"));
    EXPECT_FALSE(Sees(cChat + std::string("Window"))) << "a former member mustn't see the chat";
}

TEST_F(ClubsTest, TwoManagersDontPromoteAMemberTwice) {
    ChooseName();
    Do(New<ReserveGuildNameCmd>("Axes"));
    Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    Do(New<FetchGuildCmd>());
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = Sim()->Guild()->Descriptor.GroupId, join->GuildName = "Axes";
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); }), cat(services, clock, "Cat", [this] { Frame(); });
    for (OnlinePlayer* each : {&ben, &cat}) each->Do(join);
    Do(New<FetchGuildCmd>());
    Do(New<PromoteGuildMemberCmd>(cat.ID()));
    const auto row = New<GuildMemberModel>();
    row->QzID = ben.ID();
    Trigger("submit_guild_member_promote_request", ActionParams{Ref<ModelBase>(row)});
    WaitUntil([&] { return Sees(cBox); });
    cat.Do(New<FetchGuildCmd>());
    cat.Do(New<PromoteGuildMemberCmd>(ben.ID()));
    Do(New<FetchGuildCmd>()); // the game does this when the chat reports changes to the club
    Confirm("Promote Member");
    for (int32_t times = 0; times < 2; ++times) Do(New<FetchGuildCmd>());
    EXPECT_EQ(Sim()->Guild()->Descriptor.LeaderId, Sim()->Player()->QzID()) << "the second promotion must be ignored";
}

TEST_F(ClubsTest, EachVisitResetsTheClubsPages) {
    const std::string pages = cPages, form = pages + "Create/Card/";
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ben.Do(New<ReserveGuildNameCmd>("Axes"));
    ben.Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    ben.Do(New<FetchGuildCmd>(true));

    Tap(cClubs);
    Tap(pages + "Search/Field");
    Write(pages + "Search/Field", "nobody");
    Tap(pages + "Search/Go");
    WaitUntil([&] { return Sees(pages + "Search/Nobody"); });
    std::atomic<bool> isHeld = true; // delays the server's responses
    services.OnAnswered = [&](const std::string&, const std::string&) {
        while (isHeld) std::this_thread::yield();
    };
    Trigger("submit_guild_search_request");
    Frame();
    EXPECT_TRUE(Sees(pages + "Search/Loading") && !Sees(pages + "Search/Nobody"));
    isHeld = false;
    WaitUntil([&] { return Sees(pages + "Search/Nobody") && !Sees(pages + "Search/Loading"); });
    Tap(pages + "Search/Home/Found/Create");
    Write(form + "Name", "Bears");
    Write(form + "Text", "For all who like honey");
    Tap(form + "Play/Value/More");
    Tap(form + "Found");
    Confirm("Create Club");
    Tap(cChat + std::string("Club/Menu"));
    Tap(pages + "Menu/Card/Stickers");
    Trigger("enter_quest_state"); // leaves the club's pages, as when she taps a notice
    Play(1);
    Tap(cClubs);
    EXPECT_FALSE(Sees(pages + "Stickers"));
    WaitUntil([&] { return Pages()->ShowClubZidorPage->Value(); });
    isHeld = true;
    for (const char* action : {"enter_territory_state", "enter_club_state"}) Trigger(action);
    Get<UIManager>()->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer,
                                                                   std::string("No connection"), std::string(), false);
    Play(0.5);
    game->Run("back");
    Play(0.5);
    EXPECT_FALSE(Sees(cBox));
    game->Run("back");
    EXPECT_FALSE(Sees("UI/LocalPopupLayer2/Guilds")) << "she must be able to leave while the club is loading";
    isHeld = false;
    services.OnAnswered = nullptr;
    for (const char* action : {"enter_club_state", "enter_quest_state"}) Trigger(action);
    Trigger("show_ball_loading", LoadingMessages::Loading); // another page is loading
    const Task<bool> loaded = Pages()->Sync();              // finishes after the sync that her visit started
    WaitUntil([&] { return loaded.HasEnded(); });
    Play(0.5);
    EXPECT_TRUE(Get<UIManager>()->LoadingScreenIsActive());
    Trigger("hide_ball_loading");
    EXPECT_FALSE(Pages()->ShowClubZidorPage->Value()) << "the page must stay closed if she leaves before it is loaded";

    Do(New<LeaveGuildCmd>());
    Trigger("guild_leave");
    Tap(cClubs);
    WaitUntil([&] { return Sees(pages + "Search/List/Rows/FoundClub"); });
    const auto written = [&](const std::string& field) { return game->Get<InputField>(field).Text(); };
    EXPECT_EQ(written(pages + "Search/Field"), "");
    Tap(pages + "Search/Home/Found/Create");
    EXPECT_EQ(written(form + "Name"), "");
    EXPECT_EQ(written(form + "Text"), "");
    EXPECT_EQ(game->Get<Label>(form + "Play/Value/Text")._text, "Daily");
}

TEST_F(ClubsTest, APatchChangesTheShownPrices) {
    const Sim::MetaTest::TemporaryPatch patch(*Get<Sim::ProtoDataStore>()->LoadedData(),
                                              R"j({"guild": {"creation_cost": "2,000", "rename_cost": "900"}})j");
    Sim()->Process([this] { PublishGlobal(Sim()->EventDispatcher(), DCC::Shared::DCCUpdateLocalEvent()); });
    EXPECT_EQ(Pages()->CreationModel->_creationCost->Value(), "2,000");
    EXPECT_EQ(Pages()->RenameModel->_renameCost->Value(), "900");
}

TEST_F(ClubsTest, UnknownPlayersHaveProfiles) {
    const std::string name = "UI/LocalPopupLayer6/SocialProfileDialog/Card/Who/Name";
    const auto look = [&](int64_t player, const char* called) {
        Trigger("show_social_profile", ActionParams{Ref<ModelBase>(New<LongModel>(player))});
        WaitUntil([&] { return Sees(name) && game->Get<Label>(name)._text == called; });
        Trigger("Close");
        WaitUntil([&] { return !game->Find("").Find(name); });
    };
    look(987'654, "???");
    Sim()->Guild()->AddMember({.MemberId = 987'655, .Name = "Cleo"}); // the server no longer has a profile of Cleo
    look(987'655, "Cleo");
}

TEST_F(ClubsTest, MembersGiveEachOtherStickers) {
    const std::string pages = cPages, chat = cChat;
    ChooseName();
    Do(New<ReserveGuildNameCmd>("Axes"));
    Guild::GuildDescriptor club;
    club.Privacy = Guild::Privacy::Private;
    club.Description = "We like tea, long evenings, and stickers that come back. Bring a friend, and play with us each "
                       "Friday at eight o'clock!";
    Do(New<InitializeGuildCmd>(club));
    Do(New<FetchGuildCmd>());
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = Sim()->Guild()->Descriptor.GroupId, join->GuildName = "Axes";
    join->Privacy = Guild::Privacy::Private;
    ben.Do(join);

    OpenChat();
    WaitUntil([&] { return Sees(chat + "Window"); });
    Tap(chat + "Club/Menu");
    Tap(pages + "Menu/Card/Members");
    Tap(pages + "Roster/Card/Requests");
    const std::string approve = pages + "Requests/Card/List/Rows/JoinRequest/Approve";
    WaitUntil([&] { return HavePortraits(*Pages()->JoinRequestsModel->Requests, 1) && Sees(approve); });
    Play(1);
    EXPECT_TRUE(Shows("club-requests"));
    Tap(approve);
    Confirm("Approve Member");
    Confirm("Approve Member");
    Tap(pages + "Requests/Card/Close");
    Tap(chat + "Club/Menu");
    Tap(pages + "Menu/Card/Members");
    WaitUntil([&] {
        const ArrayModel& members = *Pages()->RosterModel->Members; // Ben's buttons appear when the server responds
        return HavePortraits(members, 2) && members.At<GuildMemberModel>(1)->CanBeRemoved->Value();
    });
    Play(1);
    EXPECT_TRUE(Shows("club-members"));
    Tap(pages + "Roster/Card/Close");

    const auto sticker = [&](const char* name) {
        return Sim()->ProtoResolver()->GetByID<ProtoSticker>(ProtoIDGen::FromPath(std::string("stickers.") + name));
    };
    const auto have = [&](const char* name) {
        return MetaServices(game->Played.Services()).AmountOf(sticker(name)->ProtoResource.ProtoID());
    };
    const auto get = New<DEBUG_GenerateLootCmd>();
    get->LootDescriptors = {{{.Type = LootType::Resource,
                              .Proto = sticker("tower")->ProtoResource.Proto(),
                              .Amount = Math::FixedPointNumber(2)}}};
    Do(get);
    ben.Do(New<FetchGuildCmd>());
    ben.Ask([](HeadlessClient& other) {
        for (const char* text :
             {"Hello! Thanks for letting me in.", "I miss one last tower for London, and have looked "
                                                  "everywhere. Has anybody got one?"})
            other.Await(other.game.Sessions->Session()->SendChatMessage({{"text", text}}));
        return true;
    });
    ben.Do(New<RequestCollectableFromGuildCmd>(sticker("tower")));
    // The first response is lost, so her game repeats the request.
    services.OnAnswered = [this](const std::string& path, const std::string&) {
        if (path != "/game/fetch") return;
        services.LostAnswers = 1;
        services.OnAnswered = nullptr;
    };
    WaitUntil([&] { return HasChatLines(5); });
    Play(1);
    EXPECT_TRUE(Shows("club-chat"));
    Tap(chat + "Club/Menu");
    Tap(pages + "Menu/Card/Stickers");
    EXPECT_TRUE(Shows("club-stickers"));
    Tap(pages + "Stickers/Card/List/Rows/StickerRequest/Give");
    WaitUntil([&] { return have("tower") == 1; });
    // The last one is needed for its page, so giving it away needs confirmation.
    Tap(pages + "Stickers/Card/List/Rows/StickerRequest/Give");
    EXPECT_EQ(have("tower"), 1);
    Confirm("Are You Sure?");
    WaitUntil([&] { return have("tower") == 0; });
    Tap(pages + "Stickers/Card/Close");
    // The page needs two buses.
    GuildCollectableRequest busRequest;
    busRequest.Collectable = sticker("bus");
    get->LootDescriptors = {
        {{.Type = LootType::Resource, .Proto = sticker("bus")->ProtoResource.Proto(), .Amount = FixedPointNumber(1)}}};
    for (const bool isNeeded : {true, true, false}) {
        Do(get);
        EXPECT_EQ(New<GuildCollectableRequestModel>(Sim(), busRequest)->IsNeededForReward(), isNeeded) << have("bus");
    }

    // Now she asks for a sticker.
    Tap("UI/NavHUDLayer/NavigationHUD/Foot/Stickers/Button");
    const std::string book = "UI/LocalPopupLayer4/StickerBookDialog/";
    Tap(book + "Card/On/Button"); // turns the page from London to Paris
    Tap(book + "Card/Stickers/Sticker");
    EXPECT_TRUE(Shows("sticker-ask"));
    Tap(book + "Details/Ask");
    WaitUntil([&] { return Sees(book + "Details/Cancel"); });
    EXPECT_TRUE(Sees(book + "Details/Wait"));
    Tap(book + "Details/Cancel"); // a withdrawn request can be made again
    WaitUntil([&] { return Sees(book + "Details/Ask"); });
    Tap(book + "Details/Ask");
    WaitUntil([&] { return Sees(book + "Details/Cancel"); });
    const auto requests = [&] {
        return Get<IDataProvidingService>()
            ->GetDataProvider<GuildCollectableRequestsDataProvider>()
            ->GuildCollectableRequests;
    };
    WaitUntil([&] { return requests()->MyRequest.has_value(); });
    const GuildCollectableRequest asked = *requests()->MyRequest;
    const auto has = [&] { return Sim()->Resources()->At(asked.Collectable->ProtoResource.ProtoID())->Current(); };
    const int32_t before = has();
    ben.Ask([&](HeadlessClient& other) {
        const auto give = New<DEBUG_GenerateLootCmd>();
        give->LootDescriptors = {{{.Type = LootType::Resource,
                                   .Proto = asked.Collectable->ProtoResource.Proto(),
                                   .Amount = Math::FixedPointNumber(1)}}};
        other.Do(give);
        return true;
    });
    ben.Do(New<FillGuildCollectableRequestCmd>(asked.Id, 1));
    WaitUntil(
        [&] { return game->Get<Label>(book + "Details/Card/Count")._text == Format("You have {0}", before + 1); });
    EXPECT_EQ(has(), before + 1);
    game->Tap(book + "Details");
    Tap(book + "Card/Close");
    Tap("UI/NavHUDLayer/NavigationHUD/Foot/City/Button");
    std::vector<std::string> news;
    while (const auto notice = Get<ToasterManager>()->TakeNext()) news.push_back(notice->title);
    EXPECT_THAT(news, testing::Contains("A present!"));
    Tap("UI/NavHUDLayer/NavigationHUD/Said"); // opens the chat from the preview of Ben's last line
    WaitUntil([&] { return Sees(chat + "Window"); });
    EXPECT_FALSE(Pages()->ShowClubZidorPage->Value()) << "the bingo mustn't cover the chat";
}

TEST_F(ClubsTest, AMemberWithoutANameIsAskedForItOnce) {
    Do(New<ReserveGuildNameCmd>("Axes"));
    Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    Do(New<FetchGuildCmd>());
    Trigger("enter_club_state", std::string("chat"));
    const std::string name = "UI/GlobalPopupLayer/InitSocialMessageBox/Card/";
    Tap(name + "Corner/Close");
    Tap(cPages + std::string("Search/Back"));
    Tap(cChat + std::string("Nameless/Choose")); // the page has nothing else for her
    WaitUntil([&] { return Sees(name + "Field"); });
    Write(name + "Field", "Ann");
    Tap(name + "Okay");
    WaitUntil([&] { return Sees(cChat + std::string("Window")); });
    Play(2);
    EXPECT_FALSE(Sees(name + "Field"));
    EXPECT_FALSE(Sees(cChat + std::string("Nameless")));
}

TEST_F(ClubsTest, LeavingAClubClearsItsChatAndStickerRequests) {
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ben.Do(New<ReserveGuildNameCmd>("Axes"));
    ben.Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    ben.Do(New<FetchGuildCmd>(true));
    ben.Do(New<RequestCollectableFromGuildCmd>(
        Sim()->ProtoResolver()->GetByID<ProtoSticker>(ProtoIDGen::FromPath("stickers.tower"))));
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = ben.Ask([](HeadlessClient& other) { return other.sim->Guild()->Descriptor.GroupId; });
    join->GuildName = "Axes";
    Do(join);
    Do(New<FetchGuildCmd>());
    const auto requests =
        Get<IDataProvidingService>()->GetDataProvider<GuildCollectableRequestsDataProvider>()->GuildCollectableRequests;
    WaitUntil([&] { return requests->Requests->Count() == 1; });
    OpenChat();
    const auto listens = [&] { return Get<ChatManager>()->Channel().ChannelDesc().HasValidChannelId(); };
    WaitUntil(listens);
    const std::string field = cChat + std::string("Window/Body/Field");
    Write(field, "I wanted to");

    Do(New<LeaveGuildCmd>());
    WaitUntil([&] { return !listens(); }); // until she has left the old club's chat
    EXPECT_EQ(game->Get<InputField>(field).Text(), "") << "text for the old club must be cleared";
    Do(New<ReserveGuildNameCmd>("Bears"));
    Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    Do(New<FetchGuildCmd>());
    EXPECT_TRUE(Sim()->Guild()->PlayerIsMember());
    EXPECT_EQ(requests->Requests->Count(), 0);
}

TEST_F(ClubsTest, LeavingAClubPaysItsGiftsAndBingoRewardsOnce) {
    ChooseName();
    Do(New<ReserveGuildNameCmd>("Axes"));
    Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    Do(New<FetchGuildCmd>());
    OpenChat();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = Sim()->Guild()->Descriptor.GroupId, join->GuildName = "Axes";
    const auto sticker = Sim()->ProtoResolver()->GetByID<ProtoSticker>(ProtoIDGen::FromPath("stickers.tower"));
    const auto requests =
        Get<IDataProvidingService>()->GetDataProvider<GuildCollectableRequestsDataProvider>()->GuildCollectableRequests;
    const auto joinClub = [&] {
        ben.Do(join);
        ben.Do(New<FetchGuildCmd>());
    };
    const auto refresh = [&] { // the game does the same by itself, but only later
        Do(New<FetchGuildCmd>());
        DeferredClient::ForgetTask(requests->UpdateCollectableRequestData(true));
    };
    joinClub();
    ben.Do(New<RequestCollectableFromGuildCmd>(sticker));
    refresh();
    WaitUntil([&] { return requests->Requests->Count() == 1; });
    Do(New<RemoveGuildMemberCmd>(ben.ID()));
    refresh();
    WaitUntil([&] { return requests->Requests->Count() == 0; });

    ben.Do(New<FetchGuildCmd>());
    ben.Do(New<LeaveGuildCmd>());
    joinClub();
    Do(New<RequestCollectableFromGuildCmd>(sticker));
    Get<CommandBatch>()->FlushPendingBatch();
    refresh();
    WaitUntil([&] { return requests->MyRequest.has_value(); });
    ben.Ask([&](HeadlessClient& other) {
        const auto get = New<DEBUG_GenerateLootCmd>();
        get->LootDescriptors = {{{.Type = LootType::Resource,
                                  .Proto = sticker->ProtoResource.Proto(),
                                  .Amount = Math::FixedPointNumber(1)}}};
        return other.Do(get);
    });
    ben.Do(New<FillGuildCollectableRequestCmd>(requests->MyRequest->Id, 1));
    ben.Do(New<ClubZidorUpdateSharedDocCmd>()); // joins the club's bingo
    Do(New<DEBUG_ClubZidorClubmateCallBallsCmd>());
    const int32_t chips = Chips();
    Tap(cChat + std::string("Club/Menu"));
    Tap(cPages + std::string("Menu/Card/Leave"));
    Confirm("Leave Club");
    Confirm("Leave Club");
    EXPECT_EQ(Chips(), chips + 2000) << "the reward for her completed card must be paid";
    EXPECT_EQ(Sim()->Resources()->At(sticker->ProtoResource.ProtoID())->Current(), 1);
}

TEST_F(ClubsTest, CalledBallsCountForTheWholeClub) {
    const std::string bingo = cChat + std::string("Bingo/");
    ChooseName();
    OnlinePlayer ben(services, clock, "Ben", [this] { Frame(); });
    ben.Do(New<ReserveGuildNameCmd>("Axes"));
    ben.Do(New<InitializeGuildCmd>(Guild::GuildDescriptor()));
    ben.Do(New<FetchGuildCmd>(true));
    ben.Do(New<ClubZidorUpdateSharedDocCmd>());
    ben.Do(New<ClubZidorGenerateNewCardCmd>());
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = services.Backend().ClubOf(ben.ID())["id"].As<std::string>(), join->GuildName = "Axes";
    Do(join);
    Tap(cClubs);
    const auto page = Get<IDataProvidingService>()->GetDataProvider<ClubZidorDataProvider>();
    const auto amountOf = [&](int32_t resource) { return MetaServices(game->Played.Services()).AmountOf(resource); };
    WaitUntil([&] { return page->_clubCardModel->At(0)->CellValue->Value() > 0; }); // until she has a card
    Tap(bingo + "Ranking");
    EXPECT_TRUE(Sees(bingo + "Leaderboard"));
    game->Run("back");
    Play(0.1);
    EXPECT_FALSE(Sees(bingo + "Leaderboard")); // the back button closes only the leaderboard

    // She gets a diamond for each space that her balls mark on Ben's card.
    const int32_t diamonds = amountOf(HardCodedProtoIDs::Resources::Diamonds);
    Do(New<DEBUG_GiveTenClubZidorBallsCmd>());
    Trigger("club_zidor_fetch_latest");
    WaitUntil([&] { return page->_ballCurrency->Value() == 10; });
    Tap(bingo + "Calls/Call");
    WaitUntil([&] { return page->_isCallButtonEnabled->Value(); });
    Tap(bingo + "Calls/Auto");
    WaitUntil([&] { return Sees(bingo + "Calls/Empty") && !page->_isAutoCalling->Value(); });
    Play(3);
    const auto card = page->Manager()->SharedView()->ClubMemberData.At(ben.ID()).ZidorCard;
    const auto helped = std::ranges::count(card->ClubZidorCells, ZidorCardCellState::called, &ClubZidorCell::CellState);
    WaitUntil([&] { return amountOf(HardCodedProtoIDs::Resources::Diamonds) == diamonds + helped; });

    // While she is in the chat, a clubmate calls all the balls that her card still needs.
    Tap(bingo + "Chat");
    Do(New<DEBUG_ClubZidorClubmateCallBallsCmd>());
    const int32_t chips = Chips();
    Tap(cChat + std::string("Club/Bingo"));
    WaitUntil([&] { return page->_isGivingBlackoutRewards->Value(); });
    WaitUntil([&] { return page->_blackouts->Value() == 1; });
    EXPECT_EQ(Chips(), chips + 2000);
    EXPECT_FALSE(page->Manager()->Card()->HasBlackedOut());

    // The week ends while the bingo page is open.
    for (ManualClock* each : {&game->Clock, &clock}) each->Advance(TimeSpan::FromDays(4));
    WaitUntil([&] { return page->_blackouts->Value() == 0; });
    EXPECT_EQ(page->_leaderboardList->At<LeaderboardDataModel>(0)->_contribution->Value(), 0);
}

} // namespace
} // namespace Brackwen::Client
