// Tests the dialogs outside of rounds: settings and name, mail, news, feedback, and the choice between two accounts.
#include "client/boot/ScriptedGame.h"
#include "client/fixtures/CityPicture.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/login/LoginInstaller.h"
#include "core/events/Publish.h"
#include "engine/TestWorld.h"
#include "engine/device/Files.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "features/account/AccountConflictDataProvider.h"
#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "features/account/NameRules.h"
#include "features/connectivity/ConnectivityPresentationModel.h"
#include "features/consent/TermsOfServiceDataProvider.h"
#include "features/feedback/FeedbackDataProvider.h"
#include "features/mail/MailDataProvider.h"
#include "features/news/MOTDDataProvider.h"
#include "features/popups/Popup.h"
#include "features/settings/NotificationPermissionDataProvider.h"
#include "features/settings/SettingsDataProvider.h"
#include "features/tutorial/TutorialEvents.h"
#include "game/EnvConfig.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/leagues/LeagueCommands.h"
#include "game/mail/Mailbox.h"
#include "game/messages/MOTDManager.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/OneTimeRewards.h"
#include "game/tutorial/TutorialCommands.h"
#include "runtime/io/Files.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/root/UIManager.h"
#include "screens/ui/toasts/ToasterManager.h"
#include "session/SessionEvents.h"
#include "session/accounts/PhoneSdks.h"
#include "session/offline/OfflineMessages.h"
#include "simulation/ISimulationProvider.h"

using Qz::Engine::Testing::TestFolder;

namespace Brackwen::Client {
namespace {

struct SystemDialogsTest : testing::Test {
    const Dictionary<int32_t, std::string> originalTexts = LocalizedString::Table().Texts();
    TestFolder folder;
    std::function<void(Container&)> addServices = [](Container&) {}; // set by tests that need other services
    std::optional<ScriptedGame> game;

    ~SystemDialogsTest() override {
        game.reset();
        for (const auto& [id, text] : originalTexts) LocalizedString::Table().FindOrAdd(id, text);
    }
    void Start() {
        game.emplace(GameSettings{.data = Engine::InProject("Data"),
                                  .installed = "installed",
                                  .player = folder.path,
                                  .install = [this](Container& services) {
                                      InstallLogin(services);
                                      // The reference pictures show this version.
                                      services.Resolve<Config::QzConfig>()->SetValue("bundleVersion", "0.1");
                                      addServices(services);
                                  }});
        game->Play(5);
        const auto toasts = Get<ToasterManager>();
        toasts->PauseToasters(toasts); // notices would appear in the pictures
    }

    Container& Services() { return game->Played.Services(); }
    template<class T> Ref<T> Get() { return Services().Resolve<T>(); }
    UIActionRegistry& Actions() { return *Get<UIActionRegistry>(); }
    BrackwenStackPanelManager& Panels() { return *Get<UIManager>()->StackPanelManager; }
    Ref<MetaSimulation> Sim() { return Get<ISimulationProvider<MetaSimulation>>()->Sim(); }
    int32_t Chips() { return Sim()->Resources()->Chips()->Current(); }
    std::string Text(const std::string& path) { return game->Get<Label>(path)._text; }
    bool IsOpen(const char* dialog) { return Panels().IsPanelActive(dialog); }
    void Tap(const std::string& path, double seconds = 1) {
        game->Tap(path);
        game->Play(seconds);
    }
    void Do(const Ref<ISimCommand>& command) {
        DeferredClient::ForgetTask(Get<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(command));
        game->Play(0.5);
    }
    template<class T> void Open(const char* dialog, const Ref<IIntent>& intent) {
        Panels().ActivatePanel(dialog, UILayerId::LocalPopupLayer6, {{&TypeOf<T>(), intent}});
        game->Play(1);
    }
    bool Shows(const char* picture) {
        return LooksLike(Engine::InProject("Tests/pictures/") + picture + ".png", CityPicture(*game));
    }
};

constexpr const char* cMailbox = "UI/LocalPopupLayer2/MailboxPanel/Card/";

// Simulates an unreachable server: no new mail arrives, and nothing can be claimed.
struct UnreachableMailClient final : Object, IMailClient {
    Task<std::vector<Ref<Message>>> GetMailAsync() override {
        return FailedTask<std::vector<Ref<Message>>>(std::make_exception_ptr(IOException("Nobody answers.")));
    }
    Task<int32_t> GetUnreadCountAsync() override { return CompletedTask(1); }
    Task<> MarkReadAsync(Ref<Message>) override { return CompletedTask(); }
    Task<> ClaimAttachmentsAsync(Ref<Message>) override { return CompletedTask(); }
    Task<> DeleteAsync(Ref<Message>) override {
        ++deleted;
        return CompletedTask();
    }
    int deleted = 0;
};

} // namespace

TEST(NameRulesTest, FindTheFaultOfAName) {
    const auto rules = [](const char* json, const char* region) {
        const std::string_view text = json;
        return NameRules(New<DataAsset>(std::vector<uint8_t>(text.begin(), text.end())), region, {3, 12});
    };
    const NameRules shipped = rules(ReadTextFile(Engine::InProject("Data/QzFilter/config.json")).c_str(), "");
    const std::pair<const char*, const char*> cases[] = {{"Ann", ""},
                                                         {"Zoë 2", ""},
                                                         {"Łukasz", ""},
                                                         {"Ștefan", ""},
                                                         {"Nguyễn", ""},
                                                         {"Jean-Luc", ""},
                                                         {"O’Neill", ""},
                                                         {"", "TooShort"},
                                                         {"Al", "TooShort"},
                                                         {"Annabella Lee", "TooLong"},
                                                         {"a<b>c", "InvalidCharacters"},
                                                         {" Ann", "InvalidPrefix"},
                                                         {"ADMIN Ann", "InvalidPrefix"},
                                                         {"Ann ", "InvalidSuffix"},
                                                         {"12 34", "AllNumeric"},
                                                         {"Ann  B", "MultiSpace"}};
    for (const auto& [name, fault] : cases) {
        EXPECT_EQ(shipped.FaultOf(name), fault) << name;
        EXPECT_EQ(NameRules::MessageFor(fault).has_value(), *fault != 0);
    }
    const char* regions = R"({"default": {"name_numeric": "^[0-9]+$", "name_illegal_prefix": "^x"},
                              "DE": {"name_illegal_prefix": "^y", "name_multi_space": "("},
                              "JP": {"name_numeric": null}})";
    const DeferredClient::Testing::LogWatch log; // the invalid pattern "(" is logged
    EXPECT_EQ(rules(regions, "DE").FaultOf("xaver"), "");
    EXPECT_EQ(rules(regions, "DE").FaultOf("yves"), "InvalidPrefix");
    EXPECT_EQ(rules(regions, "DE").FaultOf("123"), "AllNumeric");
    EXPECT_EQ(rules(regions, "FR").FaultOf("xaver"), "InvalidPrefix");
    EXPECT_EQ(rules(regions, "JP").FaultOf("123"), "");
    EXPECT_EQ(rules("no json", "").FaultOf("123"), "");
}

TEST_F(SystemDialogsTest, SettingsApplyImmediatelyAndTheNameIsKept) {
    Start();
    Tap("UI/NavHUDLayer/NavigationHUD/Side/Settings");
    const std::string box = "UI/GlobalPopupLayer/InitSocialMessageBox/Card/";
    EXPECT_FALSE(game->Find(box + "Okay").IsActive());
    game->Get<InputField>(box + "Field").Set("1234");
    game->Play(0.1);
    Tap(box + "Okay");
    Tap("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    EXPECT_EQ(game->Get<InputField>(box + "Field").Text(), "1234");
    game->Get<InputField>(box + "Field").Set("Ann");
    game->Play(0.1);
    EXPECT_TRUE(Shows("choose-name"));
    Tap(box + "Okay");
    EXPECT_FALSE(IsOpen("InitSocialMessageBox"));
    EXPECT_EQ(Sim()->Player()->Name(), "Ann");

    // A player who only needs to sign in keeps the name.
    AskForName(*Get<BrackwenStackPanelManager>(), {.IsAuthenticationOnly = true});
    game->Play(0.6);
    EXPECT_TRUE(Shows("sign-in"));
    Tap(box + "Corner/Close");

    const std::string card = "UI/LocalPopupLayer5/SettingsDialog/Card/";
    EXPECT_EQ(Text(card + "Player/Name"), "Ann");
    EXPECT_FALSE(game->Find(card + "Player/Rename").IsActive());
    game->Get<Engine::Slider>(card + "Lines/Music").Set(35);
    game->Play(0.5);
    EXPECT_EQ(Get<QzAudioManager>()->GetMusicVolume(), 0.35f);
    EXPECT_EQ(Get<Preferences>()->GetFloat("musicVolume"), 0.35f);
    EXPECT_TRUE(Shows("settings"));
    game->Run("back \n wait 1");
    EXPECT_FALSE(IsOpen("SettingsDialog"));
    const auto global = Get<IDataProvidingService>()->TryGetModel<StringModel>(DataKey{"_playerData", "PlayerName"});
    EXPECT_EQ(global->Value(), "Ann");

    Get<QzAudioManager>()->SetMusicVolume(0.53f);
    Actions().TriggerAction("show_settings");
    game->Play(0.5);
    EXPECT_EQ(game->Get<Engine::Slider>(card + "Lines/Music").Value(), 53);
}

TEST_F(SystemDialogsTest, ALettersRewardsCanBeCollectedOnce) {
    Start();
    Sim()->Mailbox().Messages()[0]->AttachLoot({{.Type = LootType::Resource}}); // a patch has removed this resource
    const int32_t chips = Chips();
    Tap("UI/NavHUDLayer/NavigationHUD/Side/Mail");
    EXPECT_TRUE(Shows("mailbox"));
    Tap(cMailbox + std::string("News/Letters/Rows/Row"));
    EXPECT_TRUE(Shows("letter"));
    const auto letters = Get<IDataProvidingService>()->GetDataProvider<MailDataProvider>()->Mailbox->_messages;
    for (int32_t times = 0; times < 2; ++times)
        Actions().TriggerAction("Collect", ActionParams{Ref<ModelBase>(letters->Items()[0])});
    game->Play(2);
    EXPECT_FALSE(IsOpen("Message"));
    EXPECT_EQ(Chips(), chips + 100);
    EXPECT_TRUE(Sim()->Mailbox().Messages().empty());
    EXPECT_TRUE(game->Find(cMailbox + std::string("News/Empty")).IsActive());
    Tap(cMailbox + std::string("Close"));
    EXPECT_EQ(Sim()->UnreadMailCount, 0);
    EXPECT_FALSE(game->Find("UI/NavHUDLayer/NavigationHUD/Side/Mail/Pip").IsActive());
    EXPECT_FALSE(Get<ToasterManager>()->HasNext()) << "the notice about the letter has become outdated";
}

TEST_F(SystemDialogsTest, NewLettersAppearInTheMailboxDuringTheGame) {
    Start();
    const OfflineMessages server = OfflineMessages::Of(folder.path);
    const auto send = [&](const char* title) {
        const JsonObject page{{"sticker_tower", 1}, {"sticker_bus", 2}};
        server.Add("mail:42", title, JsonObject{{"title", title}, {"rewards", page}});
    };
    const auto letters = [this] {
        return Get<IDataProvidingService>()->GetDataProvider<MailDataProvider>()->Mailbox->_messages->Items();
    };
    const std::string mail = "UI/NavHUDLayer/NavigationHUD/Side/Mail";
    Tap(mail);
    const size_t before = letters().size();
    Tap(cMailbox + std::string("Close"));
    send("first"); // arrives shortly before the player reopens the mailbox
    Tap(mail, 3);
    ASSERT_EQ(letters().size(), before + 1);

    for (const Ref<ModelBase>& letter : letters()) Actions().TriggerAction("Collect", ActionParams{letter});
    game->Play(3);
    ASSERT_TRUE(letters().empty());
    EXPECT_TRUE(game->Find("UI/NavHUDLayer/NavigationHUD/Foot/Stickers/Pip").IsActive());
    send("second"); // arrives while the mailbox is open
    game->Clock.Advance(TimeSpan::FromMinutes(5));
    game->Play(3);
    EXPECT_EQ(letters().size(), 1u);
    EXPECT_EQ(Sim()->UnreadMailCount, 1);
}

TEST_F(SystemDialogsTest, LettersOfTheLeagueShowTheClubsPrizes) {
    Start();
    Do(New<DEBUG_SendFakeLeagueEventMessagesCmd>()); // real clubs require a server
    const int32_t chips = Chips();
    Tap("UI/NavHUDLayer/NavigationHUD/Side/Mail");
    for (const char* dialog : {"LeagueEventEndReportDialog", "LeagueEventSeasonEndReportDialog"}) {
        const std::string card = std::string("UI/LocalPopupLayer3/") + dialog + "/Card/",
                          row = cMailbox + std::string("News/Letters/Rows/Row");
        const bool isSeason = card.find("Season") != std::string::npos;
        if (isSeason) {
            Tap(row + "/Collect"); // without opening the letter
        } else {
            Tap(row);
            Tap("UI/LocalPopupLayer3/League/Card/Show");
        }
        EXPECT_EQ(Text(card + "Places/Clubs/Club/Row/Name"), "Your club");
        Tap(card + "Places/On", 2);
        if (isSeason) EXPECT_TRUE(Shows("league-season-rewards"));
        Tap(card + "Prizes/On");
        Tap(card + "League/Okay");
    }
    EXPECT_EQ(Chips(), chips + 10000);
}

TEST_F(SystemDialogsTest, ALetterStaysIfItsRewardsCantBeCollected) {
    const auto mail = New<UnreachableMailClient>();
    addServices = [&](Container& services) {
        services.Remove<IMailClient>();
        services.AddInstance<IMailClient>(mail);
    };
    Start();
    Tap("UI/NavHUDLayer/NavigationHUD/Side/Mail");
    Tap(cMailbox + std::string("News/Letters/Rows/Row/Collect"));
    EXPECT_EQ(mail->deleted, 0);
    EXPECT_TRUE(game->Find(cMailbox + std::string("News/Letters/Rows/Row")).IsActive());
    game->Clock.Advance(TimeSpan::FromDays(31));
    game->Play(0.5);
    EXPECT_TRUE(game->Find(cMailbox + std::string("News/Empty")).IsActive()) << "the letter has expired";
}

TEST_F(SystemDialogsTest, NewsAreShownOnceAndNotToNewPlayers) {
    Start();
    const auto hasNews = [this] { return Sim()->MOTDManager()->HasFullMessageToDisplay(); };
    EXPECT_FALSE(hasNews()) << "new players see no news";
    Do(New<DEBUG_GainPlayerLevelCmd>(3));
    EXPECT_TRUE(hasNews());
    Open<MOTDDataProvider>("MOTDDialog", New<MOTDIntent>());
    Do(New<DEBUG_DisableFTUECmd>()); // the tutorial's arrow would move in the picture
    game->Play(4);
    EXPECT_TRUE(Shows("news"));
    const std::string card = "UI/LocalPopupLayer6/MOTDDialog/Card/";
    Tap(card + "List/Lines/Line");
    EXPECT_TRUE(Shows("news-message"));
    Tap(card + "Details/Back");
    const auto lines = [&] {
        return std::ranges::count_if(game->Find(card + "List/Lines").Children(),
                                     [](const auto& line) { return line->IsActiveSelf(); });
    };
    EXPECT_EQ(lines(), 3);
    EXPECT_FALSE(game->Find(card + "Filters/Clubs").IsActive()) << "there are no clubs without a network";
    EXPECT_EQ(Sim()->MOTDManager()->FullMessages().size(), 2u) << "two messages are left after the player has read one";
    Tap(card + "Filters/Tips");
    EXPECT_EQ(lines(), 3);
    Tap(card + "Banners/Pages/Banner/Face");
    EXPECT_FALSE(IsOpen("MOTDDialog"));
    EXPECT_TRUE(Get<IDataProvidingService>()->TryGetModel<BoolModel>(DataKey{"MetaGameData", "_showQuests"})->Value());
    EXPECT_FALSE(hasNews());
}

TEST_F(SystemDialogsTest, PlayersWhoGiveFewStarsAreAskedForFeedback) {
    Start();
    const std::string card = "UI/LocalPopupLayer6/FeedbackDialog/Card/";
    Open<FeedbackDataProvider>("FeedbackDialog", New<FeedbackIntent>());
    EXPECT_EQ(Sim()->Player()->AppReview.State, AppReviewState::ClosedAppReview);
    Tap(card + "Rate/Stars/Star2", 0.3);
    EXPECT_TRUE(Shows("rate-us"));
    Tap(card + "Rate/Send");
    for (const char* field : {"Name", "Email", "Words"}) {
        EXPECT_FALSE(game->Find(card + "Form/Send").IsActive());
        game->Get<InputField>(card + "Form/" + field).Set("a@b.example");
        game->Play(0.1);
    }
    EXPECT_TRUE(Shows("feedback"));
    Tap(card + "Form/Send");
    EXPECT_TRUE(game->Find(card + "Thanks").IsActive());
    Tap(card + "Thanks/Okay");
    EXPECT_FALSE(IsOpen("FeedbackDialog"));

    const DateTime soon = Sim()->Player()->AppReview.NextShowTime.ToDateTime();
    Open<FeedbackDataProvider>("FeedbackDialog", New<FeedbackIntent>());
    Tap(card + "Rate/Stars/Star5", 0.3);
    Tap(card + "Rate/Send");
    EXPECT_FALSE(IsOpen("FeedbackDialog"));
    EXPECT_GT(Sim()->Player()->AppReview.NextShowTime.ToDateTime(), soon + TimeSpan::FromDays(30));
}

TEST_F(SystemDialogsTest, ContentCanOpenSystemDialogsAsPopups) {
    Start();
    const auto lobby = New<PopupLobby>(RefTo(&Services()));
    const auto open = [&](const char* panel, PopupCategory category = PopupCategory::NotDefined) {
        const auto popup = New<ProtoPopup>();
        popup->Panel = panel;
        popup->UILayerID = "LocalPopupLayer6";
        popup->PopupCategory = category;
        New<Popup>(lobby, popup)->Show("session_start");
        game->Play(1);
        return Format("UI/LocalPopupLayer6/{0}/Card/", panel);
    };
    const std::string feedback = open("FeedbackDialog");
    EXPECT_FALSE(game->Find(feedback + "Thanks").IsActive());
    Tap(feedback + "Rate/Stars/Star2", 0.3);
    Tap(feedback + "Rate/Send");
    EXPECT_TRUE(game->Find(feedback + "Form").IsActive());
    Actions().TriggerAction("close_feedback");
    game->Play(1);

    const std::string name = open("InitSocialMessageBox"); // asks for a new name
    EXPECT_FALSE(game->Find(name + "Corner/Close").IsActive());
    game->Get<InputField>(name + "Field").Set("Ann");
    Panels().ActivateGenericMessageBox(UILayerId::LocalPopupLayer6, "One moment", "", true);
    game->Run("wait 1 \n back \n wait 1"); // the dialog returns with the name
    Tap(name + "Okay");
    EXPECT_FALSE(IsOpen("InitSocialMessageBox"));
    EXPECT_EQ(Sim()->Player()->Name(), "Ann");

    const std::string news = open("EconEQInforPopup", PopupCategory::EconEQ);
    EXPECT_EQ(Text(news + "Go/Text"), "Awesome!");
    Tap(news + "Close");
    EXPECT_FALSE(IsOpen("EconEQInforPopup"));
}

TEST_F(SystemDialogsTest, TheChosenAccountStaysSelected) {
    struct Network final : FacebookSDKManager {
        void Logout() override { ++logouts; }
        int32_t logouts = 0;
    };
    const auto network = New<Network>();
    addServices = [&](Container& services) {
        services.Remove<FacebookSDKManager>();
        services.AddInstance<FacebookSDKManager>(network);
    };
    Start();
    Do(New<DEBUG_DisableFTUECmd>()); // the tutorial's arrow would move in the picture
    const auto account = [](int64_t id, int32_t level, const char* lastPlayed) {
        return JsonObject{{"qzid", id}, {"chips", 12000}, {"diamonds", 7},           {"lp", 0},
                          {"xp", 60},   {"level", level}, {"lastPlayed", lastPlayed}};
    };
    Actions().TriggerAction("qzauth_profile_conflict",
                            JsonArray{account(42, 2, "1970-01-01 00:00:00Z"), account(7, 99, "never")});
    game->Play(1);
    const std::string card = "UI/LocalPopupLayer6/AccountConflictDialog/Card/";
    EXPECT_TRUE(Shows("two-accounts"));
    const auto accounts = Get<IDataProvidingService>()->GetDataProvider<AccountConflictDataProvider>()->AccountList;
    EXPECT_TRUE(accounts->At<PlayerAccountDataModel>(0)->Selected->Value());
    EXPECT_EQ(accounts->At<PlayerAccountDataModel>(1)->_xp->Max->AsInt(), 1);
    Actions().TriggerAction("login_with_selected_profile", ActionParams{Ref<ModelBase>(accounts->Items()[1])});
    EXPECT_FALSE(accounts->At<PlayerAccountDataModel>(0)->Selected->Value());
    Panels().ActivateGenericMessageBox(UILayerId::LocalPopupLayer6, "One moment", "", true);
    game->Run("wait 1 \n back \n wait 1");
    const auto again = Get<IDataProvidingService>()->GetDataProvider<AccountConflictDataProvider>()->AccountList;
    EXPECT_TRUE(again->At<PlayerAccountDataModel>(1)->Selected->Value()) << "the chosen account is still selected";
    Tap(card + "Close");
    EXPECT_FALSE(IsOpen("AccountConflictDialog"));
    EXPECT_EQ(network->logouts, 1) << "the player is signed out, and can choose another account next time";
}

TEST_F(SystemDialogsTest, ARestartIsOfferedAfterAMinuteWithoutAnAnswer) {
    struct Network final : Object, IConnectivityController {
        bool HasConnection() const override { return hasNetwork; }
        bool hasNetwork = false;
    };
    const auto network = New<Network>();
    Start();
    Services().Remove<IConnectivityController>();
    Services().AddInstance<IConnectivityController>(network);
    PublishGlobal(Sim::ClientEventDomains::Presentation(), AnswerDelayedEvent{true});
    for (const bool hasNetwork : {false, true}) {
        game->Play(1);
        const auto* reset = game->Find("").Find("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
        EXPECT_FALSE(reset && reset->IsActive()) << "no restart is offered without a network";
        network->hasNetwork = hasNetwork;
        game->Clock.Advance(TimeSpan::FromMinutes(1));
    }
    game->Play(1);
    Tap("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    EXPECT_EQ(game->Played.Client().RestartCount(), 1);
}

TEST_F(SystemDialogsTest, ThePlayerHasToAcceptNewTermsOnce) {
    using Keys = EnginePrefsDrivenConfig;
    Start();
    Do(New<DEBUG_DisableFTUECmd>()); // the tutorial's arrow would move in the picture
    struct Lobby final : Object, ILoadingState {
        int32_t NumberOfLoadSteps() const override { return 1; }
        int32_t NumberOfCompletedLoadSteps() const override { return 1; }
        bool Loaded() const override { return true; }
        Ref<Object> OnEnterTransitionIntent() const override { return nullptr; }
    };
    int32_t tutorialStarts = 0; // number of events that start the tutorials in the city
    Subscriber subscriber;
    subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                               [&](const CameraReadyEvent&) { ++tutorialStarts; });
    const auto ask = [&](int32_t version) {
        Get<Sim::GlobalContexts::Env>()->Config.AgreementsVersion = version;
        AskForAgreement(Services(), New<Lobby>());
        game->Play(1);
        return IsOpen("TermsOfServiceDialog");
    };
    EXPECT_FALSE(ask(0));
    EXPECT_TRUE(ask(3));
    const std::string card = "UI/GlobalPopupLayer/TermsOfServiceDialog/Card/";
    EXPECT_FALSE(Text(card + "Message").starts_with("Our terms have changed."));
    EXPECT_TRUE(Shows("terms"));
    Tap(card + "Accept");
    EXPECT_EQ(Get<Preferences>()->GetInt(Keys::cHasAcceptedTermsOfService_PrefKey), 3);
    EXPECT_EQ(Get<Preferences>()->GetInt(Keys::cConsentGDPR_PrefKey), 1);
    EXPECT_EQ(tutorialStarts, 1);
    EXPECT_FALSE(ask(3));
    EXPECT_TRUE(ask(4));
    EXPECT_TRUE(Text(card + "Message").starts_with("Our terms have changed."));
}

TEST_F(SystemDialogsTest, TheQuestionAboutNotificationsShowsItsReward) {
    Start();
    Do(New<DEBUG_DisableFTUECmd>()); // the tutorial's arrow would move in the picture
    std::string answers;
    const auto ask = [&](bool hasReward) {
        const auto question = New<NotificationPermissionIntent>();
        question->HeaderText = "Your chest is full!";
        question->MessageText = "Shall we tell you when it is time to collect?";
        question->Icon = "quests/chest_royal";
        question->OnOk = [&] { answers += "yes "; };
        question->OnNo = [&] { answers += "no "; };
        if (hasReward)
            question->AcceptPushNotesReward =
                Get<IProtoResolver>()
                    ->GetByID<ProtoNotificationSystemSettings>(ProtoIDGen::Of("notification_system_settings"))
                    ->AcceptPushNotesReward;
        Open<NotificationPermissionDataProvider>("NotificationPermissionDialog", question);
    };
    const std::string card = "UI/LocalPopupLayer6/NotificationPermissionDialog/Card/";
    ask(true);
    EXPECT_TRUE(Shows("notifications"));
    Tap(card + "Yes");
    EXPECT_TRUE(IsOpen("NotificationPermissionDialog")) << "the dialog stays until the reward has been shown";
    Tap(card + "Close");
    ask(false);
    Tap(card + "Yes");
    EXPECT_FALSE(IsOpen("NotificationPermissionDialog"));
    ask(false);
    Tap(card + "No");
    EXPECT_FALSE(IsOpen("NotificationPermissionDialog"));
    EXPECT_EQ(answers, "yes yes no ");
}

// Pending tasks may hold references to the services of a client that has ended. They mustn't keep these services alive.
TEST_F(SystemDialogsTest, WaitingTasksDontKeepAnEndedClientAlive) {
    Start();
    const auto sequencer = [&] { return Get<DeferredClient::ISequencer>(); };
    const WeakRef<DeferredClient::ISequencer> left = sequencer();
    DeferredClient::ForgetTask(sequencer()->SequencePresentation([held = sequencer()] {}));
    DeferredClient::ForgetTask(sequencer()->SequenceMeta([held = sequencer()] {}));
    game.reset();
    EXPECT_FALSE(left.IsAlive());
}

} // namespace Brackwen::Client
