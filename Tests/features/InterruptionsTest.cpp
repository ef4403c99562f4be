// Plays the same routes through the game twice, and interrupts them in the same places: the phone sleeps, for example,
// or the player opens another page. In the first run, the game is interrupted only after all files and responses have
// arrived. In the second run, it is interrupted just after a tap, while they are still pending. Both runs must end on
// the same page with the same resources.
//
//     QZ_SEED=7 QZ_RUNS=50 ./qz_features_tests --gtest_filter='InterruptionsTest.*'          # random routes
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/GameFixture.h"
#include "client/fixtures/HeldLine.h"
#include "client/fixtures/TestStore.h"
#include "engine/render/PixelFiles.h"
#include "engine/ui/Selectable.h"
#include "game/clubs/GuildCommands.h"
#include "game/player/PlayerCommands.h"
#include "game/resources/ResourceInventory.h"
#include "game/tutorial/TutorialCommands.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "service/LocalServices.h"

#include <filesystem>
#include <map>
#include <random>

namespace Brackwen::Client {
namespace {

using Amounts = std::map<std::string, int32_t>; // amounts of the player's resources by name
using Seen = std::vector<std::string>;          // the page and its dialogs, then the buttons that can be tapped

struct Route {
    std::string name;
    std::vector<std::string> taps;
};
struct Plan {
    std::string route;
    size_t tap; // index of the tap that is interrupted
    std::string interruption;
    std::string other = "a quest"; // route whose first button opens "another page"
    double moment = 0.1;           // seconds from the tap to the interruption
};

// Add a route for each new page. A route starts in the city, and leads to something that is slow or can only be claimed
// once. The test returns to the city by itself.
std::vector<Route> AllRoutes() {
    const std::string hud = "UI/HUDLayer/MetaHUD/Top/", lobby = "UI/NavHUDLayer/NavigationHUD/",
                      roundels = lobby + "Roundels/Column/", quests = "UI/FullScreenOverlayLayer/Quests/",
                      store = "UI/LocalPopupLayer3/StoreDialog/Pages/TabSlot/Page/Tab/List/All/Items/ItemSlot/Item/",
                      pass = "UI/LocalPopupLayer4_5/SeasonPassDialog/Body/",
                      album = "UI/LocalPopupLayer4/StickerBookDialog/Card/",
                      chat = "UI/FullScreenOverlayLayer/GuildChat/", club = "UI/LocalPopupLayer2/Guilds/",
                      box = "UI/GlobalPopupLayer/GenericMessageBox/Card/Buttons/One";
    return {
        {"the store's gift", {hud + "Gift", store + "Buy", "UI/CelebrationLayer/SimpleRewardsDialog/Collect"}},
        {"the album", {lobby + "Foot/Stickers/Button", album + "Ask"}},
        {"a star", {lobby + "Foot/Stickers/Button", album + "Foot/Collect"}},
        {"a letter",
         {lobby + "Side/Mail", "UI/LocalPopupLayer2/MailboxPanel/Card/News/Letters/Rows/Row",
          "UI/LocalPopupLayer3/Message/Card/Collect"}},
        {"the season pass",
         {roundels + "Pass/PassRoundel/Disc/Open", pass + "List/Rows/MileStones/MileStone/Free/Shown/Ready/Now/Claim"}},
        {"the golden pass",
         {roundels + "Pass/PassRoundel/Disc/Open", pass + "Golden", "UI/LocalPopupLayer5/Offer/Buy/Price"}},
        {"an offer",
         {lobby + "Carousel/Pages/Row/EventCard/Frame",
          "UI/LocalPopupLayer5/RollingOfferPopup/Card/Steps/Container/Step/Buy"}},
        {"an event's cards",
         {roundels + "Events/EventRoundel/Disc", "UI/LocalPopupLayer4/Page/Body/Foot/Play", GameFixture::cCards}},
        {"a quest", {lobby + "Foot/Quests/Button", quests + "List/Rows/Quest/Go"}},
        {"a quest's box", {lobby + "Foot/Quests/Button", quests + "Prizes/Boxes/Prize/Closed"}},
        {"the hourly bonus", {lobby + "Foot/Bonus/Ready"}},
        {"the settings", {lobby + "Side/Settings", "UI/LocalPopupLayer5/SettingsDialog/Card/Player/Portrait"}},
        {"a slot machine",
         {lobby + "Side/Games", "UI/LocalPopupLayer2/MinigameSelectDialog/Card/List/Options/Option/Play"}},
        {"a member's club",
         {lobby + "Foot/Clubs/Button", chat + "Bingo/Chat", chat + "Club/Menu", club + "Menu/Card/Members",
          club + "Roster/Card/List/Rows/Member/Face", "UI/LocalPopupLayer6/SocialProfileDialog/Card/Who/Club"}},
        {"the club's settings",
         {lobby + "Foot/Clubs/Button", chat + "Bingo/Chat", chat + "Club/Menu", club + "Menu/Card/Edit",
          club + "Edit/Card/Save", box}},
        {"the way out of the club",
         {lobby + "Foot/Clubs/Button", chat + "Bingo/Chat", chat + "Club/Menu", club + "Menu/Card/Leave", box}},
    };
}

// Returns whether a resource or button changes over time, such as loyalty points, a hint or the daily quests.
bool ChangesWithTime(const std::string& name) {
    return name == "lp" || name.ends_with("/Bet/Tip") || name.find("/Quests/List/Rows/") != name.npos;
}

const std::vector<Plan> cUsualPlans{
    {"the store's gift", 1, "the finger taps twice"},
    {"a letter", 2, "the network is slow"},
    {"the season pass", 1, "the phone sleeps for 2 minutes"},
    {"the golden pass", 1, "the player goes home"},
    {"an offer", 1, "the game ends, and starts again"},
    {"a member's club", 5, "the player goes home"},
    {"the way out of the club", 4, "the player goes on to another page"},
};

Amounts Sum(Amounts all, const Amounts& more, int32_t times = 1) {
    for (const auto& [name, amount] : more) all[name] += times * amount;
    std::erase_if(all, [](const auto& each) { return each.second == 0; });
    return all;
}

std::string Difference(const Seen& expected, const Seen& seen) {
    std::string all;
    for (const std::string& each : expected)
        if (std::ranges::find(seen, each) == seen.end()) all += "\n  no longer " + each;
    for (const std::string& each : seen)
        if (std::ranges::find(expected, each) == expected.end()) all += "\n  but " + each;
    return all;
}

struct InterruptionsTest : GameFixture {
    struct Interruption {
        std::string name;
        bool isForBoth; // false: only interrupts the second run
        bool endsRoute;
        std::function<void()> interrupt;
    };
    struct Outcome {
        std::string missing;   // buttons that couldn't be tapped
        Seen afterwards, home; // seen after the interruption, and then in the city
        Amounts won;
        bool hasEndedEarly = false;
    };

    std::vector<Interruption> AllInterruptions() {
        return {
            {"the network is slow", false, false, [this] { Wait(5); }},
            {"the phone shows two pictures a second", false, false, [this] { Wait(4, 0.5); }},
            {"the finger taps twice", false, false, [this] { _network->Release(), Wait(0.1), TapAgain(); }},
            {"the phone sleeps for 2 minutes", true, false, [this] { Sleep(TimeSpan::FromMinutes(2)); }},
            {"the phone sleeps for 9 hours", true, true, [this] { Sleep(TimeSpan::FromHours(9)); }},
            {"the game ends, and starts again", true, true, [this] { StartInCity(); }},
            {"the player goes home", true, true, [this] { TurnBack(); }},
            {"the player goes on to another page", true, true, [this] { TurnBack(), TapOnceShown(_other); }},
        };
    }

    // Setup.

    void Prepare() { // creates a player who can claim something on each page
        Engine::WriteFileWhole(folder.path + "/player/preferences.json",
                               JsonValue(JsonObject{{EnginePrefsDrivenConfig::cHasDismissedEarlyLogin_PrefKey, 1},
                                                    {EnginePrefsDrivenConfig::cConfirmedAge_PrefKey, 42}})
                                   .ToJson());
        data = folder.path + "/data";
        install = [this](Container& container) {
            _network = Testing::HeldLine::Install(container);
            Testing::TestStore::Install(container);
        };
        StartAt(startsAt);
        const auto name = New<SetPlayerNameCmd>();
        name->Name = "Ann";
        const auto review = New<SetAppReviewStateCmd>(); // prevents the request for a review
        review->NextShowTime = Sim()->Now() + TimeSpan::FromDays(30);
        SendCommands({New<DEBUG_DisableFTUECmd>(), New<DEBUG_GainPlayerLevelCmd>(4), name, review});
        const Amounts gifts{{"gold", 40},
                            {"pass_point", 30},
                            {"sticker_tower", 1},
                            {"sticker_bus", 2},
                            {"sticker_croissant", 2},
                            {"sticker_beret", 2},
                            {"sticker_accordion", 1}};
        for (const auto& [resource, amount] : gifts) Get(resource, amount);
        Wait(2); // until the lobby has looked for a club
        Guild::GuildDescriptor club;
        club.Description = "We like tea";
        SendCommands({New<ReserveGuildNameCmd>("Axes"), New<InitializeGuildCmd>(club), New<FetchGuildCmd>(true)});
        for (int32_t visit = 0; visit < 2; ++visit) StartInCity(); // each start shows different popups
        CloseAll();
        std::filesystem::create_directory(folder.path + "/prepared");
        for (const char* each : {"/player", "/services"})
            std::filesystem::rename(folder.path + each, folder.path + "/prepared" + each);
    }
    void SendCommands(std::initializer_list<Ref<ISimCommand>> commands) {
        for (const Ref<ISimCommand>& command : commands) {
            const auto dispatcher = game->Played.Services().Resolve<DeferredClient::CommandDispatcher>();
            const Task<bool> done = dispatcher->CheckAndDispatchAsync(command);
            while (!done.HasEnded()) Wait(0.1);
            EXPECT_TRUE(done.Result()) << command.AsObject()->ToString();
        }
    }
    void StartAsPreparedPlayer() {
        for (const char* each : {"/player", "/services"}) {
            std::filesystem::remove_all(folder.path + each);
            std::filesystem::copy(folder.path + "/prepared" + each, folder.path + each,
                                  std::filesystem::copy_options::recursive);
        }
        StartAt(startsAt);
    }
    void StartAt(DateTime now) {
        _clock.emplace(now);
        _services.emplace(*_clock, folder.path + "/services", installed);
        _services->WriteData(data);
        StartInCity();
    }
    void StartInCity() {
        if (_network) _network->Release();
        _log.reset();
        startsAt = _clock->UtcNow();
        Start();
        _log.emplace(Utils::LoggingLevel::Error); // created after Start(), because Start() replaces the logger
        while (!IsInLobby()) Wait(0.1);
        _network->HoldFilesOf(dynamic_cast<ShippedAssetLoader&>(*game->Played.Services().Resolve<IAssetLoader>()));
        HideToasts(); // toasts would cover buttons for a moment
        WaitUntilQuiet();
        GoHome();
    }
    void CloseAll() {
        startsAt = _clock->UtcNow();
        _log.reset();
        Close();
        _services.reset();
    }

    // Time.

    void Wait(double seconds, double frame = 0.1) {
        for (double left = seconds; left > 1e-4; left -= frame) {
            _clock->Advance(TimeSpan::FromSeconds(std::min(frame, left)));
            game->Frame(std::min(frame, left));
            _network->AwaitAnswers();
        }
    }
    void Sleep(TimeSpan time) {
        Main& client = game->Played.Client();
        client.OnFocusChanged(false), client.OnPauseChanged(true);
        // Uses another thread, because the main thread runs no timers while a phone sleeps.
        for (ManualClock* each : {&game->Clock, &*_clock}) std::thread([&] { each->Advance(time); }).join();
        client.OnPauseChanged(false), client.OnFocusChanged(true);
    }
    Seen WaitUntilQuiet() { // waits until no button has appeared or disappeared for a while
        const auto buttons = [this] {
            std::vector<std::pair<const void*, bool>> all;
            for (const auto* each : game->Find("").GetAllBelow<Engine::Selectable>(Engine::Among::Active))
                all.emplace_back(each, each->IsInteractable());
            return all;
        };
        auto last = buttons();
        for (int32_t quiet = 0, tries = 0; quiet < 4 && tries < 60; ++tries) {
            Wait(0.5, 0.25);
            auto now = buttons();
            quiet = now == last && Page().find("Loading") == std::string::npos ? quiet + 1 : 0;
            last = std::move(now);
        }
        return Look();
    }

    // The player's view and input.

    std::vector<std::pair<std::string, Vec2>> Buttons() { // returns the buttons that can be tapped, and their positions
        std::vector<std::pair<std::string, Vec2>> all;
        for (const auto* button : game->Find("").GetAllBelow<Engine::Selectable>(Engine::Among::Active)) {
            const Vec2 place = LocalToScreen(button->Owner(), button->Owner().Area.Center());
            if (!button->IsInteractable() || !Engine::Rect{{}, game->Played.Device().Size}.Contains(place)) continue;
            const SceneObject* hit = game->Played.Device().Input.FindAt(place);
            if (!hit || !hit->IsBelow(button->Owner())) continue;
            std::string path = button->Owner().Name;
            for (const SceneObject* above = button->Owner().Parent(); above->Parent(); above = above->Parent())
                path = above->Name + "/" + path;
            all.emplace_back(path, place);
        }
        return all;
    }
    std::string Page() {
        const auto lobby = game->Played.Client().State().ActiveNavState().As<MetaGameState>();
        std::string page = "at " + (lobby ? TextOf(lobby->CurrentSubstate()) : "no page") + ":";
        for (const auto* panel : game->Played.Services().Resolve<UIManager>()->StackPanelManager->DisplayedPanels())
            if (!panel->AreActionsComplete()) page += " " + panel->PanelId; // otherwise, the panel is closing
        return page;
    }
    Seen Look() {
        Seen all{Page()};
        for (const auto& [path, place] : Buttons())
            if (!ChangesWithTime(path)) all.push_back("can tap " + path);
        return all;
    }
    Amounts Owned() {
        Amounts all;
        for (const auto& [id, resource] : *Sim()->Resources())
            if (!ChangesWithTime(resource->GetName())) all[resource->GetName()] = resource->Current();
        return all;
    }
    void TapAt(Vec2 place) {
        game->Played.Device().Input.Press(0, place), Wait(0.01);
        game->Played.Device().Input.Release(0, place), Wait(0.01);
    }
    void TapAgain() {
        if (_lastTap) TapAt(*_lastTap);
    }
    bool TapOnceShown(const std::string& wanted) { // waits for the button to appear
        _lastTap.reset();
        for (int32_t tries = 0; tries < 20; ++tries, Wait(0.2))
            for (const auto& [path, place] : Buttons())
                if (path == wanted) return _lastTap = place, TapAt(place), true;
        return false;
    }
    bool IsReadyInCity() { // returns whether the city's buttons can be tapped
        return Page() == cCity && std::ranges::count(Look(), std::string(cQuests));
    }
    Seen GoHome() {
        for (int32_t tries = 0; tries < 12 && !IsReadyInCity(); ++tries, WaitUntilQuiet())
            if (Page() != cCity) game->Run("back");
        return Look();
    }
    // Returns to the city as fast as possible. Nothing may open after the player has turned back.
    void TurnBack() {
        for (int32_t tries = 0, calm = 0; tries < 60 && calm < 3; ++tries, Wait(0.1)) {
            if (tries == 30) _network->Release(); // some dialogs don't close before they receive a response
            if (Page() != cCity)
                game->Run("back"), calm = 2;
            else
                calm = calm == 2 || IsReadyInCity() ? calm + 1 : 0; // the player may be entering a casino
        }
    }

    Outcome FollowRoute(const Plan& plan, bool isCalm) {
        const auto routes = AllRoutes();
        const auto interruptions = AllInterruptions();
        const Interruption& interruption = *std::ranges::find(interruptions, plan.interruption, &Interruption::name);
        const std::vector<std::string> taps = std::ranges::find(routes, plan.route, &Route::name)->taps;
        _other = std::ranges::find(routes, plan.other, &Route::name)->taps[0];
        const Amounts before = Owned();
        const Ref<MetaSimulation> player = Sim();
        Outcome end;
        for (size_t i = 0; i < taps.size(); ++i) {
            const bool isNow = i == plan.tap;
            if (isNow && !isCalm) _network->Hold();
            if (!TapOnceShown(taps[i])) end.missing += "\n  can't tap " + taps[i];
            if (!isNow || isCalm)
                WaitUntilQuiet();
            else
                Wait(plan.moment);
            if (!isNow) continue;
            if (interruption.isForBoth || !isCalm) interruption.interrupt();
            _network->Release();
            end.afterwards = WaitUntilQuiet();
            if (!interruption.endsRoute) continue;
            const bool hasMessage =
                Page().find("GenericMessageBox") != std::string::npos; // a message box shows the result
            if (hasMessage) TapOnceShown(routes.back().taps.back()), WaitUntilQuiet();
            end.afterwards = Sim() == player ? Seen{Page()} : Seen(); // a restart may open different popups
            end.hasEndedEarly = true;
            break;
        }
        end.home = GoHome();
        end.won = Sum(Owned(), before, -1);
        return end;
    }
    std::string Compare(const Plan& plan, const Outcome& calm) {
        Outcome end = FollowRoute(plan, false);
        if (end.hasEndedEarly && end.won != calm.won) { // repeats the tap, in case the first one had no effect yet
            const Outcome again = FollowRoute({plan.route, plan.tap, "the player goes home"}, true);
            if (Sum(end.won, again.won) == calm.won) end.won = calm.won, end.home = again.home;
        }
        std::string all = (end.missing == calm.missing ? "" : end.missing) +
                          Difference(calm.afterwards, end.afterwards) + Difference(calm.home, end.home);
        if (end.won != calm.won)
            all += Format("\n  with {0}\n  and not {1}", testing::PrintToString(end.won),
                          testing::PrintToString(calm.won));
        return all + Errors();
    }
    std::string Errors() { // returns the errors since the last call
        std::string all;
        for (const std::string& error : _log->Messages()) // ignores binding errors of views in closing dialogs
            if (error.find("bytes of memory") == error.npos && !error.starts_with("Unable to bind to"))
                all += "\n  the log says " + error;
        _log.reset(), _log.emplace(Utils::LoggingLevel::Error);
        return all;
    }

    void Play(const std::vector<Plan>& plans, const std::string& seed) {
        std::vector<Outcome> calm;
        const DateTime start = startsAt;
        StartAsPreparedPlayer();
        for (const Plan& plan : plans) {
            calm.push_back(FollowRoute(plan, true));
            EXPECT_EQ(Errors(), "") << plan.route << ", " << plan.interruption;
            // In random plans, an earlier route may have used up what this route needs.
            if (&plans == &cUsualPlans) EXPECT_EQ(calm.back().missing, "") << plan.route;
        }
        CloseAll();
        startsAt = start;
        StartAsPreparedPlayer();
        for (size_t i = 0; i < plans.size(); ++i) {
            const Plan& plan = plans[i];
            const std::string difference = Compare(plan, calm[i]);
            if (difference.empty()) continue;
            WritePng("interrupted.png", game->Picture());
            ADD_FAILURE() << plan.route << ": " << Format("{0:F2}", plan.moment) << " s after tap " << plan.tap << ", "
                          << plan.interruption << " (" << plan.other << "). Then the player is" << difference
                          << "\nSee interrupted.png. To reproduce: " << seed;
            break;
        }
        CloseAll();
        startsAt = start;
    }

private:
    static constexpr const char *cCity = "at Territory:",
                                *cQuests = "can tap UI/NavHUDLayer/NavigationHUD/Foot/Quests/Button";
    std::optional<ManualClock> _clock; // the services' clock
    std::optional<Testing::LocalServices> _services;
    Ref<Testing::HeldLine> _network;
    std::optional<DeferredClient::Testing::LogWatch> _log;
    std::optional<Vec2> _lastTap; // empty if the button didn't appear
    std::string _other;           // path of the button that opens another page
};

} // namespace

TEST_F(InterruptionsTest, ChangeNeitherThePageNorTheAmounts) {
    Prepare();
    const char *const seed = std::getenv("QZ_SEED"), *const runs = std::getenv("QZ_RUNS");
    if (!seed) return Play(cUsualPlans, "no QZ_SEED");
    const std::vector<Route> routes = AllRoutes();
    const std::vector<Interruption> interruptions = AllInterruptions();
    for (int32_t run = std::stoi(seed), end = run + (runs ? std::stoi(runs) : 1); run < end; ++run) {
        std::mt19937 random(static_cast<uint32_t>(run));
        const auto oneOf = [&](const auto& all) { return all[random() % all.size()]; };
        std::vector<Plan> plans;
        for (const Route& route : routes) // keeps the order, because the last route leaves the club
            if (random() % 2)
                plans.push_back({route.name, random() % route.taps.size(), oneOf(interruptions).name,
                                 oneOf(routes).name, 0.05 * static_cast<double>(1 + random() % 5)});
        Play(plans, "QZ_SEED=" + std::to_string(run));
    }
}

} // namespace Brackwen::Client
