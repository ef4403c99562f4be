// Two players take the same ways through the game, and both are interrupted: their phones sleep, or they go on to
// another page. One of them is interrupted just after a tap, while files and answers are still on their way, the other
// one only when everything has arrived. Both have to end in the same place, with the same amounts.
//
//     QZ_SEED=7 QZ_RUNS=50 ./qz_features_tests --gtest_filter='InterruptionsTest.*'          # chance chooses the ways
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

using Amounts = std::map<std::string, int32_t>; // of the player's resources
using Seen = std::vector<std::string>;          // the page with its dialogs, then what can be tapped

struct Way {
    std::string name;
    std::vector<std::string> taps;
};
struct Plan {
    std::string way;
    size_t tap; // the index of the tap that is interrupted
    std::string interruption;
    std::string other = "a quest"; // "another page" is the first page of this way
    double moment = 0.1;           // seconds from the tap to the interruption
};

// Add a way for each new page. It leads from the city to something that is slow, or that can only be claimed once. The
// test finds the way back by itself.
std::vector<Way> AllWays() {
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

// Whether something with this name changes with time: points, a hint, or the quests of a new day.
bool ComesWithTime(const std::string& name) {
    return name == "lp" || name.ends_with("/Bet/Tip") || name.find("/Quests/List/Rows/") != name.npos;
}

const std::vector<Plan> cUsualPlans{
    {"the store's gift", 1, "the finger taps twice"},
    {"a letter", 2, "the line is slow"},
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
        bool isForBoth; // otherwise only the player in the middle of a tap is interrupted
        bool endsWay;
        std::function<void()> come;
    };
    struct End {
        std::string missing; // the buttons that couldn't be tapped
        Seen there, home;
        Amounts won;
        bool isEarly = false;
    };

    std::vector<Interruption> AllInterruptions() {
        return {
            {"the line is slow", false, false, [this] { Wait(5); }},
            {"the phone shows two pictures a second", false, false, [this] { Wait(4, 0.5); }},
            {"the finger taps twice", false, false, [this] { _line->Release(), Wait(0.1), TapAgain(); }},
            {"the phone sleeps for 2 minutes", true, false, [this] { Sleep(TimeSpan::FromMinutes(2)); }},
            {"the phone sleeps for 9 hours", true, true, [this] { Sleep(TimeSpan::FromHours(9)); }},
            {"the game ends, and starts again", true, true, [this] { ComeBack(); }},
            {"the player goes home", true, true, [this] { TurnBack(); }},
            {"the player goes on to another page", true, true, [this] { TurnBack(), TapSoon(_other); }},
        };
    }

    // Preparations.

    void Prepare() { // a player with something to claim everywhere
        Engine::WriteFileWhole(folder.path + "/player/preferences.json",
                               JsonValue(JsonObject{{EnginePrefsDrivenConfig::cHasDismissedEarlyLogin_PrefKey, 1},
                                                    {EnginePrefsDrivenConfig::cConfirmedAge_PrefKey, 42}})
                                   .ToJson());
        data = folder.path + "/data";
        install = [this](Container& container) {
            _line = Testing::HeldLine::Install(container);
            Testing::TestStore::Install(container);
        };
        Open(startsAt);
        const auto name = New<SetPlayerNameCmd>();
        name->Name = "Ann";
        const auto review = New<SetAppReviewStateCmd>(); // the game won't ask her for one
        review->NextShowTime = Sim()->Now() + TimeSpan::FromDays(30);
        Order({New<DEBUG_DisableFTUECmd>(), New<DEBUG_GainPlayerLevelCmd>(4), name, review});
        const Amounts gifts{{"gold", 40},
                            {"pass_point", 30},
                            {"sticker_tower", 1},
                            {"sticker_bus", 2},
                            {"sticker_croissant", 2},
                            {"sticker_beret", 2},
                            {"sticker_accordion", 1}};
        for (const auto& [resource, amount] : gifts) Get(resource, amount);
        Wait(2); // until her lobby has looked for a club
        Guild::GuildDescriptor club;
        club.Description = "We like tea";
        Order({New<ReserveGuildNameCmd>("Axes"), New<InitializeGuildCmd>(club), New<FetchGuildCmd>(true)});
        for (int32_t visit = 0; visit < 2; ++visit) ComeBack(); // each start shows other popups
        Leave();
        std::filesystem::create_directory(folder.path + "/prepared");
        for (const char* each : {"/player", "/services"})
            std::filesystem::rename(folder.path + each, folder.path + "/prepared" + each);
    }
    void Order(std::initializer_list<Ref<ISimCommand>> commands) {
        for (const Ref<ISimCommand>& command : commands) {
            const auto dispatcher = game->Played.Services().Resolve<DeferredClient::CommandDispatcher>();
            const Task<bool> done = dispatcher->CheckAndDispatchAsync(command);
            while (!done.HasEnded()) Wait(0.1);
            EXPECT_TRUE(done.Result()) << command.AsObject()->ToString();
        }
    }
    void Begin() { // as the prepared player
        for (const char* each : {"/player", "/services"}) {
            std::filesystem::remove_all(folder.path + each);
            std::filesystem::copy(folder.path + "/prepared" + each, folder.path + each,
                                  std::filesystem::copy_options::recursive);
        }
        Open(startsAt);
    }
    void Open(DateTime now) {
        _clock.emplace(now);
        _services.emplace(*_clock, folder.path + "/services", installed);
        _services->WriteData(data);
        ComeBack();
    }
    void ComeBack() {
        if (_line) _line->Release();
        _log.reset();
        startsAt = _clock->UtcNow();
        Start();
        _log.emplace(Utils::LoggingLevel::Error); // after Start(), which replaces the logger
        while (!IsInLobby()) Wait(0.1);
        _line->HoldFilesOf(dynamic_cast<ShippedAssetLoader&>(*game->Played.Services().Resolve<IAssetLoader>()));
        HideNews(); // which would cover buttons for a moment
        Rest();
        GoHome();
    }
    void Leave() {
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
            _line->AwaitAnswers();
        }
    }
    void Sleep(TimeSpan time) {
        Main& client = game->Played.Client();
        client.OnFocusChanged(false), client.OnPauseChanged(true);
        // On another thread: while a phone sleeps, the main thread runs no timers.
        for (ManualClock* each : {&game->Clock, &*_clock}) std::thread([&] { each->Advance(time); }).join();
        client.OnPauseChanged(false), client.OnFocusChanged(true);
    }
    Seen Rest() { // until no button has come or gone for a while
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

    // What the player sees and does.

    std::vector<std::pair<std::string, Vec2>> Buttons() { // those that can be tapped, and where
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
            if (!panel->AreActionsComplete()) page += " " + panel->PanelId; // otherwise it is closing
        return page;
    }
    Seen Look() {
        Seen all{Page()};
        for (const auto& [path, place] : Buttons())
            if (!ComesWithTime(path)) all.push_back("can tap " + path);
        return all;
    }
    Amounts Owned() {
        Amounts all;
        for (const auto& [id, resource] : *Sim()->Resources())
            if (!ComesWithTime(resource->GetName())) all[resource->GetName()] = resource->Current();
        return all;
    }
    void TapAt(Vec2 place) {
        game->Played.Device().Input.Press(0, place), Wait(0.01);
        game->Played.Device().Input.Release(0, place), Wait(0.01);
    }
    void TapAgain() {
        if (_finger) TapAt(*_finger);
    }
    bool TapSoon(const std::string& wanted) { // waits until the button is there
        _finger.reset();
        for (int32_t tries = 0; tries < 20; ++tries, Wait(0.2))
            for (const auto& [path, place] : Buttons())
                if (path == wanted) return _finger = place, TapAt(place), true;
        return false;
    }
    bool CanGoOn() { // from the city to anywhere
        return Page() == cCity && std::ranges::count(Look(), std::string(cQuests));
    }
    Seen GoHome() {
        for (int32_t tries = 0; tries < 12 && !CanGoOn(); ++tries, Rest())
            if (Page() != cCity) game->Run("back");
        return Look();
    }
    // Goes home as fast as possible. Nothing may open any more once the player has turned back.
    void TurnBack() {
        for (int32_t tries = 0, calm = 0; tries < 60 && calm < 3; ++tries, Wait(0.1)) {
            if (tries == 30) _line->Release(); // some dialogs don't close before they have their answer
            if (Page() != cCity)
                game->Run("back"), calm = 2;
            else
                calm = calm == 2 || CanGoOn() ? calm + 1 : 0; // the player may be on the way to a casino
        }
    }

    End Go(const Plan& plan, bool isCalm) {
        const auto ways = AllWays();
        const auto interruptions = AllInterruptions();
        const Interruption& interruption = *std::ranges::find(interruptions, plan.interruption, &Interruption::name);
        const std::vector<std::string> taps = std::ranges::find(ways, plan.way, &Way::name)->taps;
        _other = std::ranges::find(ways, plan.other, &Way::name)->taps[0];
        const Amounts before = Owned();
        const Ref<MetaSimulation> player = Sim();
        End end;
        for (size_t i = 0; i < taps.size(); ++i) {
            const bool isNow = i == plan.tap;
            if (isNow && !isCalm) _line->Hold();
            if (!TapSoon(taps[i])) end.missing += "\n  can't tap " + taps[i];
            if (!isNow || isCalm)
                Rest();
            else
                Wait(plan.moment);
            if (!isNow) continue;
            if (interruption.isForBoth || !isCalm) interruption.come();
            _line->Release();
            end.there = Rest();
            if (!interruption.endsWay) continue;
            const bool isTold = Page().find("GenericMessageBox") != std::string::npos; // a message box tells the result
            if (isTold) TapSoon(ways.back().taps.back()), Rest();
            end.there = Sim() == player ? Seen{Page()} : Seen(); // after a restart, other popups may be open
            end.isEarly = true;
            break;
        }
        end.home = GoHome();
        end.won = Sum(Owned(), before, -1);
        return end;
    }
    std::string Compare(const Plan& plan, const End& calm) {
        End end = Go(plan, false);
        if (end.isEarly && end.won != calm.won) { // if the tap had no effect yet, the player taps again
            const End again = Go({plan.way, plan.tap, "the player goes home"}, true);
            if (Sum(end.won, again.won) == calm.won) end.won = calm.won, end.home = again.home;
        }
        std::string all = (end.missing == calm.missing ? "" : end.missing) + Difference(calm.there, end.there) +
                          Difference(calm.home, end.home);
        if (end.won != calm.won)
            all += Format("\n  with {0}\n  and not {1}", testing::PrintToString(end.won),
                          testing::PrintToString(calm.won));
        return all + Errors();
    }
    std::string Errors() { // since the last time
        std::string all;
        for (const std::string& error : _log->Messages()) // a view that appears while its dialog closes can't be bound
            if (error.find("bytes of memory") == error.npos && !error.starts_with("Unable to bind to"))
                all += "\n  the log says " + error;
        _log.reset(), _log.emplace(Utils::LoggingLevel::Error);
        return all;
    }

    void Play(const std::vector<Plan>& plans, const std::string& seed) {
        std::vector<End> calm;
        const DateTime start = startsAt;
        Begin();
        for (const Plan& plan : plans) {
            calm.push_back(Go(plan, true));
            EXPECT_EQ(Errors(), "") << plan.way << ", " << plan.interruption;
            // In random plans, an earlier way may have used up what this one needs.
            if (&plans == &cUsualPlans) EXPECT_EQ(calm.back().missing, "") << plan.way;
        }
        Leave();
        startsAt = start;
        Begin();
        for (size_t i = 0; i < plans.size(); ++i) {
            const Plan& plan = plans[i];
            const std::string difference = Compare(plan, calm[i]);
            if (difference.empty()) continue;
            WritePng("interrupted.png", game->Picture());
            ADD_FAILURE() << plan.way << ": " << Format("{0:F2}", plan.moment) << " s after tap " << plan.tap << ", "
                          << plan.interruption << " (" << plan.other << "). Then the player is" << difference
                          << "\nSee interrupted.png. To play it again: " << seed;
            break;
        }
        Leave();
        startsAt = start;
    }

private:
    static constexpr const char *cCity = "at Territory:",
                                *cQuests = "can tap UI/NavHUDLayer/NavigationHUD/Foot/Quests/Button";
    std::optional<ManualClock> _clock; // of the services
    std::optional<Testing::LocalServices> _services;
    Ref<Testing::HeldLine> _line;
    std::optional<DeferredClient::Testing::LogWatch> _log;
    std::optional<Vec2> _finger; // where the last tap was; empty if its button wasn't there
    std::string _other;          // the button that leads to another page
};

} // namespace

TEST_F(InterruptionsTest, LeadPlayersNowhereElse) {
    Prepare();
    const char *const seed = std::getenv("QZ_SEED"), *const runs = std::getenv("QZ_RUNS");
    if (!seed) return Play(cUsualPlans, "no QZ_SEED");
    const std::vector<Way> ways = AllWays();
    const std::vector<Interruption> interruptions = AllInterruptions();
    for (int32_t run = std::stoi(seed), end = run + (runs ? std::stoi(runs) : 1); run < end; ++run) {
        std::mt19937 random(static_cast<uint32_t>(run));
        const auto oneOf = [&](const auto& all) { return all[random() % all.size()]; };
        std::vector<Plan> plans;
        for (const Way& way : ways) // in this order, because the last way leaves the club
            if (random() % 2)
                plans.push_back({way.name, random() % way.taps.size(), oneOf(interruptions).name, oneOf(ways).name,
                                 0.05 * static_cast<double>(1 + random() % 5)});
        Play(plans, "QZ_SEED=" + std::to_string(run));
    }
}

} // namespace Brackwen::Client
