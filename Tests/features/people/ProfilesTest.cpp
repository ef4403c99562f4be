// Tests player profiles: the player's own portrait, badges and title, the list of friends, and other players' profiles.
#include "client/fixtures/CityPicture.h"
#include "client/fixtures/GameFixture.h"
#include "engine/testing/Pictures.h"
#include "features/people/PortraitSelectDataProvider.h"
#include "features/people/ProfileDataProviders.h"
#include "features/people/TitleSelectDataProvider.h"
#include "game/adventures/AdventureManager.h"
#include "game/player/FriendsList.h"
#include "game/player/PlayerCommands.h"
#include "game/tutorial/TutorialCommands.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {
namespace {

struct ProfilesTest : GameFixture {
    ProfilesTest() {
        Start().Play(5);
        Service<Config::QzConfig>()->SetValue("bundleVersion", "0.1"); // appears in screenshots
        HideToasts();
        game->Find("UI/NavHUDLayer/NavigationHUD/Foot/Bonus").SetActive(false); // its animation would alter screenshots
        const auto name = New<SetPlayerNameCmd>();
        name->Name = "Ann";
        Do(name);
        Do(New<DEBUG_DisableFTUECmd>());
        game->Play(1);
    }

    template<class T> Ref<T> Service() { return game->Played.Services().Resolve<T>(); }
    template<class T> Ref<T> Provider() { return Service<IDataProvidingService>()->GetDataProvider<T>(); }
    bool IsShown(const char* dialog) { return Service<UIManager>()->StackPanelManager->IsPanelActive(dialog); }
    void Trigger(const char* action, const Value& param = {}) {
        Service<UIActionRegistry>()->TriggerAction(action, param);
        game->Play(0.8);
    }
    void Tap(const std::string& path) {
        game->Tap(path);
        game->Play(0.8);
    }
    bool Shows(const char* picture) {
        return LooksLike(Engine::InProject("Tests/pictures/") + picture + ".png", CityPicture(*game));
    }
    static int32_t Option(const char* name) { return ProtoIDGen::FromPath(std::string("portrait_options.") + name); }
};

constexpr const char* cSettings = "UI/LocalPopupLayer5/SettingsDialog/Card/";
constexpr const char* cPortraitDialog = "UI/LocalPopupLayer6/PortraitSelectDialog/";

} // namespace

TEST_F(ProfilesTest, APlayerChoosesPortraitBadgeAndFrameTogether) {
    const auto profile = [this] {
        return Service<SocialPlayerManager>()->FindProfile(Sim()->Player()->QzID()).Result();
    };
    EXPECT_EQ(profile()->PortraitKey, Sim()->Player()->Portrait().PortraitKey);
    Tap("UI/NavHUDLayer/NavigationHUD/Side/Settings");
    Tap(cSettings + std::string("Player/Portrait"));
    EXPECT_TRUE(Shows("portraits"));
    const auto portraits = Provider<PortraitSelectDataProvider>();
    const auto pick = [&](const Ref<PortraitSelectModel>& page, const char* name) {
        for (const Ref<ModelBase>& each : *page->Options)
            if (each.Cast<PortraitOptionModel>()->Proto->ProtoID() == Option(name))
                return Trigger("Select", ActionParams{each, Ref<ModelBase>(page)});
        FAIL() << name;
    };
    pick(portraits->PortraitSelection, "female_2");
    Tap(cPortraitDialog + std::string("Card/Tabs/Badges"));
    EXPECT_FALSE(portraits->ShowBadge->Value());
    pick(portraits->BadgeSelection, "badge_1");
    pick(portraits->BadgeSelection, "badge_2"); // this badge is locked
    EXPECT_TRUE(Shows("badge-locked"));
    Tap(cPortraitDialog + std::string("Details"));
    Tap(cPortraitDialog + std::string("Card/Tabs/Frames"));
    pick(portraits->FrameSelection, "frame_1");
    EXPECT_TRUE(Shows("frames"));
    Tap(cPortraitDialog + std::string("Card/Tabs/Portraits"));
    Trigger("sort_by_order_acquired", ActionParams{Ref<ModelBase>(portraits->PortraitSelection)});

    int32_t changes = 0;
    Subscriber watch;
    watch.SubscribeGlobal(Sim()->EventDispatcher(), [&](const Sim::Meta::PlayerPortraitChangedEvent&) { ++changes; });
    Tap(cPortraitDialog + std::string("Card/Submit"));
    EXPECT_EQ(changes, 1);
    const Sim::Meta::PlayerPortrait& own = Sim()->Player()->Portrait();
    EXPECT_EQ(own.PortraitKey, Option("female_2"));
    EXPECT_EQ(profile()->PortraitKey, own.PortraitKey) << "clubs and scoreboards show the new portrait, too";
    EXPECT_EQ(own.BadgeKey, Option("badge_1"));
    EXPECT_EQ(own.FrameKey, Option("frame_1"));
    EXPECT_TRUE(own.BadgeSet);
    EXPECT_FALSE(IsShown("PortraitSelectDialog"));
    EXPECT_TRUE(Shows("settings-profile"));
    EXPECT_EQ(Sim()->PortraitItems()->UnseenPortraitItems(ePortraitOptionType::Frame), 0);

    Tap(cSettings + std::string("Badges/All"));
    Trigger("select_none", ActionParams{Ref<ModelBase>(Provider<PortraitSelectDataProvider>()->BadgeSelection)});
    Trigger("Submit");
    EXPECT_FALSE(Sim()->Player()->Portrait().BadgeSet);
    Tap(cSettings + std::string("Badges/Own/Badge"));
    EXPECT_TRUE(Sim()->Player()->Portrait().BadgeSet) << "a tap on the badge must select it";
    Tap(cSettings + std::string("Badges/All"));
    const auto badges = Provider<PortraitSelectDataProvider>()->BadgeSelection;
    pick(badges, "badge_3");
    Tap("UI/LocalPopupLayer5/PortraitSelectDialog/Details/Card/Goto");
    EXPECT_FALSE(IsShown("PortraitSelectDialog"));

    for (const auto& casino : Sim()->AdventureManager()->GetAdventures()[0]->AllPoints())
        Sim()->Process([&] { casino->SetStars(casino->Proto()->MaxStars()); });
    badges->UpdatePips();
    const auto canClaim = [](const Ref<ModelBase>& each) {
        return each.Cast<PortraitOptionModel>()->CanClaim->Value();
    };
    EXPECT_EQ(std::ranges::count_if(*badges->Options, canClaim), 1) << "only the world tour's badge can be claimed";
}

TEST_F(ProfilesTest, ATitleConsistsOfUnlockedWords) {
    Tap("UI/NavHUDLayer/NavigationHUD/Side/Settings");
    EXPECT_EQ(Text(cSettings + std::string("Player/Honour/Text")), "Lucky Dauber");
    Tap(cSettings + std::string("Player/Honour"));
    const auto titles = Provider<TitleSelectDataProvider>();
    const int32_t last = titles->PreTitleList->TitleOptions->Count() - 1;
    Trigger("pre_selection_changed", IntParam{last});
    EXPECT_FALSE(titles->CanSubmit->Value());
    EXPECT_TRUE(Shows("title"));
    Trigger("submit_player_title");
    Tap("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    EXPECT_TRUE(IsShown("TitleSelectPanel"));
    Trigger("title_see_unlock_requirements", ActionParams{titles->PreTitleList->TitleOptions->Items().back()});
    EXPECT_EQ(Text("UI/GlobalPopupLayer/GenericMessageBox/Card/Message"), "Reach level 12");
    Tap("UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    Trigger("pre_selection_changed", IntParam{last}); // already selected
    Tap("UI/LocalPopupLayer6/TitleSelectPanel/Card/Before/Above");
    EXPECT_EQ(titles->SelectedPreTitleIndex->Value(), last - 1);
    Trigger("post_selection_changed", IntParam{1});
    Tap("UI/LocalPopupLayer6/TitleSelectPanel/Card/After/Words/Container/Title"); // the word above the selected one
    EXPECT_EQ(titles->SelectedPostTitleIndex->Value(), 0);
    game->Press("UI/LocalPopupLayer6/TitleSelectPanel/Card/After/Below"); // the arrow covers a part of the words
    game->Drag({0, 200});
    game->Release();
    game->Play(1);
    EXPECT_GT(titles->SelectedPostTitleIndex->Value(), 1);
    Trigger("randomize_title");
    EXPECT_TRUE(titles->CanSubmit->Value());
    const std::string chosen =
        titles->SelectedPreTitle->Title->Value() + " " + titles->SelectedPostTitle->Title->Value();
    EXPECT_EQ(titles->PreTitleList->TitleOptions->At<PlayerTitleOptionModelData>(titles->SelectedPreTitleIndex->Value())
                  ->Title->Value(),
              titles->SelectedPreTitle->Title->Value());
    Trigger("submit_player_title");
    EXPECT_FALSE(IsShown("TitleSelectPanel"));
    EXPECT_EQ(Sim()->Player()->Title(), chosen);
}

TEST_F(ProfilesTest, FriendsAreInTheMailbox) {
    const auto friends = New<FriendsListReceivedCmd>();
    friends->FriendsList = {JsonObject{{"name", "Bea"}, {"id", 5}}, JsonObject{{"name", "Cem"}, {"id", 6}}};
    Do(friends);
    Tap("UI/NavHUDLayer/NavigationHUD/Side/Mail");
    const std::string card = "UI/LocalPopupLayer2/MailboxPanel/Card/";
    EXPECT_FALSE(game->Find(card + "Friends").IsActive());
    game->Find(card + "Tabs").Children().back()->Name = "Second";
    Tap(card + "Tabs/Second");
    EXPECT_TRUE(Shows("mail-friends"));
}

TEST_F(ProfilesTest, OtherPlayersHaveProfiles) {
    OpenCardDialog();
    Tap("UI/LocalPopupLayer2/PreZidorDialog/Body/Room/Scoreboard");
    EXPECT_TRUE(Shows("scoreboard"));
    const std::string rows = "UI/LocalPopupLayer5/ScoreboardDialog/Card/View/List";
    Trigger("show_social_profile", ActionParams{Ref<ModelBase>(New<LongModel>(42))});
    game->Play(1);
    EXPECT_EQ(Text("UI/LocalPopupLayer6/SocialProfileDialog/Card/Who/Name"), "Ann") << "the new name must be shown";
    Trigger("Close");
    Tap(rows + "/Row");
    EXPECT_TRUE(Shows("profile"));
    const auto other = Provider<SocialProfileDataProvider>()->ProfilePage->Profile;
    EXPECT_FALSE(other->Name->Value().empty());

    const auto known = New<SocialPlayerProfile>(int64_t{7} << 40);
    known->Name = "Bea", known->GroupId = "g1", known->GroupName = "Axis";
    for (int32_t i = 1; i <= 7; ++i) known->Badges.push_back("portrait_options.badge_" + std::to_string(i));
    known->Badges.emplace_back("portrait_options.lost");
    const auto proto = Service<IProtoResolver>()->GetByID<ProtoStat>(ProtoIDGen::Of("stats.won_in_london"));
    for (const char* casino : {"campaign_1_3", "campaign_1_1"})
        known->Stats.Add(std::string("casino_largest_win_") + casino, {proto, 25000});
    other->Init(*known);
    game->Play(0.3);
    EXPECT_TRUE(Shows("profile-badges"));
    EXPECT_EQ(other->Badges->Count(), 7);
    EXPECT_EQ(other->RecentBadges->Count(), 5);
    EXPECT_EQ(other->RecentBadges->At<PortraitOptionModel>(0)->Proto->ProtoID(), Option("badge_7"));
    EXPECT_EQ(other->BiggestWinAmount->Value(), "25,000");
    EXPECT_EQ(other->BiggestWinLocation->Value(), "London") << "of two equal wins, the first one must be shown";
    EXPECT_TRUE(other->InGuild->Value());
    Trigger("Close");
    EXPECT_FALSE(IsShown("SocialProfileDialog"));
}

} // namespace Brackwen::Client
