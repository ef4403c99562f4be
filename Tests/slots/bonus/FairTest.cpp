#include "core/localization/LocalizedString.h"
#include "engine/device/Files.h"
#include "engine/testing/Pictures.h"
#include "slots/FaultLog.h"
#include "slots/bonus/FairMachine.h"
#include "slots/bonus/boost/BetTierSlider.h"
#include "slots/reels/ReelSetStrategy.h"
#include "slots/wins/AWinCelebrationStrategy.h"

// Plays boosted spins and bonus picks by touch.
namespace ZodaDerira2::Testing {
namespace {

bool LooksLikePicture(FairMachine& fair, const std::string& name) {
    // The button's sparkles differ in every frame, so they are hidden before the picture is taken.
    fair.Player().Find(FairMachine::cSpin + std::string("/Sparkles")).SetActive(false);
    return LooksLike(InProject("Tests/pictures/" + name + ".png"), fair.Picture());
}

constexpr const char* cBoostedReels =
    R"("ReelsBySymbolIndex": [[0, 1, 2], [1, 4, 3], [2, 1, 4], [3, 0, 1], [0, 1, 2]])";
constexpr const char* cBoostedWin = R"("TotalWin": 500, "PLW": [0, 500, 7], "UnboostedPLW": [0, 200, 7],
    "BoostSubSymbolOverlay": [[0, 0, 0], [0, 1, 0], [0, 0, 2]])";

TEST(FairMachineTest, DraggingTheHandleChangesTheBet) {
    FairMachine fair([](SlotStage& stage) {
        stage.Host->Level = 3;
        stage.Host->BetUnlockLevels = {1, 1, 1, 1, 4, 8};
    });
    const auto pull = [&](float up) {
        fair.Player().Press("Panel/GameRoot/Machine/Tray/Handle");
        fair.Player().Drag({0, up});
        fair.Player().Release();
        fair.Play(1);
        return fair.Bet() + Format(" at {0}", fair.Find("Tray/Handle").Place.position.y);
    };
    EXPECT_EQ(fair.Bet(), "BET: 1,000");
    EXPECT_EQ(pull(-300), "BET: 100 at -92");
    EXPECT_EQ(pull(62), "BET: 500 at -34");
    EXPECT_EQ(pull(20), "BET: 500 at -34"); // the drag is too short to change the bet
    EXPECT_EQ(pull(300), "BET: 1,000 at 24");
    EXPECT_EQ(fair.TextAt("Tray/Icon3/Lock/Level"), "8");
    EXPECT_TRUE(LooksLikePicture(fair, "slot-bet-tiers"));

    fair.Host->Level = 8;
    fair.Play(0.1f);
    EXPECT_EQ(fair.TextAt("Tray/Icon3/Lock/Level"), "");
    EXPECT_EQ(pull(300), "BET: 5,000 at 82");
    fair.Tap(FairMachine::cBet + std::string("/Minus"));
    fair.Play(1);
    EXPECT_EQ(pull(0), "BET: 2,000 at 24");
    fair.Api.DispatchEvent(CoreEvents::LOCK_UI_CONTROLS);
    EXPECT_EQ(pull(300), "BET: 2,000 at 24");

    fair.Api.DispatchEvent(CoreEvents::BETBOOSTER_CELEBRATETIER, 1);
    fair.Play(0.5);
    const SceneObject& emblem = fair.Find("Tray/Emblem1");
    EXPECT_TRUE(emblem.IsActive());
    auto& slider = *fair.View().Owner().GetBelow<BetTierSlider>();
    for (const bool isSeen : {false, true}) slider.Owner().SetActive(isSeen);
    fair.Play(0.1);
    EXPECT_FALSE(emblem.IsActive()) << "the emblem must be hidden when its celebration is interrupted";
}

TEST(FairMachineTest, ABoostAddsSymbolsAndChips) {
    const FaultLog faults;
    FairMachine fair;
    auto& reels = fair.Get<Strategies::ReelSetStrategy>("Reels");
    const auto badges = [&] {
        std::string all;
        for (const auto& reel : reels.SlotReelStrategies)
            for (const auto* symbol : reel->VisibleSymbols())
                for (const char* badge : {"Badge1", "Badge2", "Badge3"})
                    if (symbol->SlotSymbolObject->Find(badge))
                        all += Format("{0} on {1}{2} ", badge, symbol->ReelIndex, symbol->RowIndex);
        return all;
    };
    fair.SetSpinReply(cBoostedWin, cBoostedReels);
    fair.Player().Tap(FairMachine::cSpin);
    EXPECT_TRUE(fair.WaitForText("BoostText", "Adding Extra Wilds!")); // shown in the first spin of a higher tier
    EXPECT_EQ(reels.ActiveReel, "WildReels");
    EXPECT_EQ(badges(), "Badge3 on 11 Badge3 on 22 ");
    fair.Play(1.2);
    EXPECT_TRUE(LooksLikePicture(fair, "slot-boost"));
    EXPECT_TRUE(fair.WaitForText("Boosted/TotalWin/TotalWinAmount", "500"));
    EXPECT_EQ(fair.TextAt("Boosted/BaseAndBoostWin/BaseWin/UnboostedWinAmount"), "200");
    EXPECT_EQ(fair.TextAt("Boosted/BaseAndBoostWin/BoostedWin/BoostedWinAmount"), "300");
    fair.Play(4);
    EXPECT_EQ(fair.Host->Claimed, 500);
    EXPECT_FALSE(fair.View().Owner().Find("Boosted"));

    fair.SetSpinReply(R"("TotalWin": 300, "PLW": [0, 300, 7])", cBoostedReels); // a reply without a boost
    fair.Player().Tap(FairMachine::cSpin);
    EXPECT_TRUE(fair.WaitForText("BoostText", "Extra Wilds Coming Up!"));
    EXPECT_EQ(badges(), "");
    EXPECT_TRUE(fair.WaitForText("Win/ChipWinAmount", "300"));
    EXPECT_EQ(faults.All(), "");
}

TEST(FairMachineTest, BellsFillThePot) {
    FairMachine fair;
    EXPECT_EQ(fair.TextAt("Pot/Amount"), "12,000");
    fair.SetSpinReply(R"("TotalWin": 0, "BonusAccumulatorOnUpdate": [12500])");
    fair.Player().Tap(FairMachine::cSpin);
    EXPECT_TRUE(fair.WaitForText("Pot/Amount", "12,500"));
}

TEST(FairMachineTest, AJackpotIsShownAndPaid) {
    const FaultLog faults;
    FairMachine fair;
    EXPECT_EQ(fair.TextAt("Jackpots/Grand/Amount"), "1,200,000");
    fair.SetSpinReply(
        R"("TotalWin": 0, "Progressive": [{"Active": [{"OnWin2": [{"Conventional": [{"JackpotWinAmount": 1200000, "PossibleWinLevel": [2]}]}]}]}])");
    fair.Player().Tap(FairMachine::cSpin);
    EXPECT_TRUE(fair.WaitForText("JackpotWon/Amount", "1,200,000"));
    EXPECT_TRUE(fair.WaitForText("JackpotWon/Amount", ""));
    fair.SetSpinReply(R"("TotalWin": 0)");
    fair.Play(1);
    fair.Player().Tap(FairMachine::cSpin);
    fair.Play(4);
    EXPECT_EQ(fair.Host->Claimed, 1200000);
    EXPECT_EQ(faults.All(), "");
}

constexpr const char* cPick =
    R"("TotalWin": 0, "Pick": {"Primary": {"FS": [3]}, "Alternates": [{"Sym": [1]}, {"Sym": [4]}]},
    "Free": {"NumFreeSpins": 3, "NumFreeSpinsFromStandard": 1, "NumFreeSpinsFromBoost": 2, "BoostTier": 3, "RequiredWager": 1000})";
constexpr const char* cLids = "Panel/GameRoot/Machine/Chests/Lid";

std::string RequestsFrom(const FairMachine& fair, size_t from) {
    std::string names;
    for (const RequestData& request : std::span(fair.Host->Requests).subspan(from))
        names += request.BasePath.substr(request.BasePath.find('/') + 1) + " ";
    return names;
}

TEST(FairMachineTest, PickingAChestWinsFreeSpins) {
    const FaultLog faults;
    FairMachine fair;
    fair.Host->Replies.Add("fair/PickClaimFreeSpins", "{}");
    fair.SetSpinReply(cPick, R"("ReelsBySymbolIndex": [[0, 5, 2], [1, 5, 3], [2, 5, 3], [3, 0, 1], [0, 1, 2]])");
    fair.Player().Tap(FairMachine::cSpin);
    ASSERT_TRUE(fair.WaitForState("Pick"));
    fair.Play(0.5);
    fair.SetSpinReply(R"("TotalWin": 70, "PLW": [0, 70, 7])");
    const size_t sent = fair.Host->Requests.size();
    fair.Player().Tap(FairMachine::cSpin); // ignored, because the player has to pick first
    fair.Player().Tap(cLids + std::string("1"));
    fair.Player().Tap(cLids + std::string("0")); // ignored, because the player has already picked
    fair.Play(1.5);
    EXPECT_TRUE(LooksLikePicture(fair, "slot-pick"));
    EXPECT_TRUE(fair.WaitForText("Chests/Plaque/PlaqueSpins", "+3 free spins!"));
    EXPECT_EQ(fair.TextAt("Chests/Plaque/PlaqueWild"), "");
    EXPECT_TRUE(fair.WaitForState("Free"));
    EXPECT_EQ(fair.Bet(), "BET: 1,000");
    EXPECT_TRUE(fair.WaitForText("Total", "Free spins won 210!"));
    EXPECT_EQ(RequestsFrom(fair, sent), "PickClaimFreeSpins spin spin spin ");
    EXPECT_TRUE(fair.WaitForState("Idle"));
    EXPECT_EQ(fair.Bet(), "BET: 5,000");
    EXPECT_EQ(fair.Host->Claimed, 210);
    EXPECT_EQ(faults.All(), "");
    fair.Play(0.3); // otherwise, the tap would count for the free spins
    fair.Tap(FairMachine::cSpin);
    EXPECT_EQ(fair.Host->Balance, 2000);
}

TEST(FairMachineTest, TextsOfTheBonusAreTranslated) {
    const auto translate = [](const char* text, const char* translation) {
        LocalizedString::Table().Load(Format("\"{0}\",\"{1}\"", LocalizedString::ComputeHash(text), translation));
    };
    FairMachine fair;
    translate("Adding Extra Wilds!", "Mehr Joker!");
    translate("Open a chest!", "Öffne eine Truhe!");
    fair.SetSpinReply(cPick);
    fair.Player().Tap(FairMachine::cSpin);
    EXPECT_TRUE(fair.WaitForText("BoostText", "Mehr Joker!"));
    EXPECT_TRUE(fair.WaitForText("StrategyNode/Betsicle/Messages/Text", "Öffne eine Truhe!"));
    for (const char* text : {"Adding Extra Wilds!", "Open a chest!"}) translate(text, text);
}

// If a player leaves without picking, the pick is offered again when the player returns. In this test, the prize is a
// wild symbol instead of free spins.
TEST(FairMachineTest, AnUnfinishedPickIsOfferedAgain) {
    FairMachine fair([](SlotStage& stage) {
        std::string& state = stage.Host->Replies["fair/state"];
        state.insert(
            1,
            R"("Pick": {"Primary": {"Sym": [4]}, "Alternates": [{"FS": [5]}, {"Sym": [9]}, {"Sym": [0]}, {"Sym": [1]}]}, )");
        stage.Host->Replies.Add("fair/PickClaimSymbolAsWild", "{}");
    });
    fair.Player().Tap(cLids + std::string("2"));
    EXPECT_TRUE(fair.WaitForText("Chests/Plaque/PlaqueWild", "It's wild now!"));
    std::string prizes;
    for (const char* prize : {"Prize0", "Prize1", "Prize2", "PlaquePrize"})
        prizes += fair.Get<Strategies::SlotSymbolStrategy>(prize).CurrentSymbolName + " ";
    // Symbol 9 doesn't exist, and symbol 1 would need a fourth chest.
    EXPECT_EQ(prizes, "FreeSpin cherry clover clover ");
    fair.Call("Picker SendPickClaimRequest"); // must not send a second request
    EXPECT_EQ(RequestsFrom(fair, 1), "PickClaimSymbolAsWild ");
    EXPECT_TRUE(fair.WaitForState("Idle"));
}

TEST(FairMachineTest, ARemovedChestCannotBePicked) {
    FairMachine fair;
    fair.Host->Replies.Add("fair/PickClaimFreeSpins", "{}");
    fair.SetSpinReply(cPick);
    fair.View().RemoveStrategy("Chest0");
    fair.Tap(FairMachine::cSpin);
    ASSERT_TRUE(fair.WaitForState("Pick"));
    fair.Play(0.5);
    fair.Tap(cLids + std::string("0")); // the lid of the removed chest
    EXPECT_EQ(fair.Game().CurrentState, "Pick");
    fair.Tap(cLids + std::string("1"));
    EXPECT_TRUE(fair.WaitForState("Free"));
}

TEST(FairMachineTest, HoldingSpinAfterAPickStartsAutoSpins) {
    FairMachine fair;
    const auto hold = [&] {
        fair.Player().Press(FairMachine::cSpin);
        fair.Play(1.1);
        fair.Player().Release();
    };
    fair.Host->Balance = 100'000;
    fair.Host->Replies.Add("fair/PickClaimSymbolAsWild", "{}");
    fair.SetSpinReply(
        R"("TotalWin": 0, "Pick": {"Primary": {"Sym": [1]}, "Alternates": [{"Sym": [1]}, {"Sym": [4]}]})");
    hold();
    ASSERT_TRUE(fair.WaitForState("Pick"));
    fair.Play(0.5);
    fair.Tap(cLids + std::string("0"));
    ASSERT_TRUE(fair.WaitForState("Idle"));
    fair.Play(1);
    hold();
    EXPECT_EQ(fair.Game().CurrentState, "AutoSpin");
}

// The player picks a chest during auto spins, while the host is unreachable.
TEST(FairMachineTest, APickIsSentAgainAfterANetworkError) {
    FairMachine fair;
    fair.SetSpinReply(cPick);
    fair.Player().Press(FairMachine::cSpin);
    ASSERT_TRUE(fair.WaitForState("Pick"));
    fair.Player().Release();
    fair.Play(0.5);
    const size_t sent = fair.Host->Requests.size();
    fair.Tap(cLids + std::string("0"));
    fair.Host->Replies.Add("fair/PickClaimFreeSpins", "{}");
    EXPECT_TRUE(fair.WaitForState("Free"));
    EXPECT_TRUE(RequestsFrom(fair, sent).starts_with("PickClaimFreeSpins PickClaimFreeSpins spin "));
}

// The connection is lost during the second pick. The free spins must continue automatically anyway, and the player must
// get exactly the three spins that were won.
TEST(FairMachineTest, FreeSpinsContinueAfterALostPickRequest) {
    FairMachine fair;
    fair.Host->Replies.Add("fair/PickClaimFreeSpins", "{}");
    fair.SetSpinReply(cPick);
    fair.Tap(FairMachine::cSpin);
    ASSERT_TRUE(fair.WaitForState("Pick"));
    fair.Play(0.5);
    fair.SetSpinReply(R"("TotalWin": 0, "Pick": {"Primary": {"FS": [3]}})");
    const size_t sent = fair.Host->Requests.size();
    fair.Tap(cLids + std::string("0"));
    ASSERT_TRUE(fair.WaitForState("Free"));
    fair.Play(0.5);
    fair.SetSpinReply(R"("TotalWin": 0)");
    fair.Host->Replies.Remove("fair/PickClaimFreeSpins");
    fair.Call("Picker SendPickClaimRequest", 1);
    fair.Host->Replies.Add("fair/PickClaimFreeSpins", "{}");
    EXPECT_TRUE(fair.WaitForState("Idle"));
    EXPECT_EQ(std::ranges::count(std::span(fair.Host->Requests).subspan(sent), "fair/spin", &RequestData::BasePath), 3);
}

// A boosted win must be paid exactly once, no matter how its celebration ends.
TEST(FairMachineTest, ABoostedWinIsPaidOnce) {
    struct Case {
        const char* name;
        std::function<void(FairMachine&)> before, during = [](FairMachine&) {};
        int64_t claimed = 500;
    };
    const auto nothing = [](FairMachine&) {};
    const Case cases[] = {
        {"the celebration isn't interrupted", nothing},
        {"the template is missing",
         [](FairMachine& fair) {
             fair.Screens.Provide("Bundles/_zidor/test/Prefabs/Boosted", [] { return std::nullopt; });
         }},
        {"the player leaves", nothing, [](FairMachine& fair) { fair.Api.DestroyGame(); }},
        {"the strategy is destroyed", nothing,
         [](FairMachine& fair) { fair.world.Destroy(fair.Get<AViewStrategy>("Celebrate").Owner()); }},
        {"the effects are cleared", nothing, [](FairMachine& fair) { fair.Call("Celebrate ClearEpicWinEffects"); }},
        {"another celebration interrupts it", nothing,
         [](FairMachine& fair) { fair.Call("Celebrate ForcePlay 1000 SMALL"); }, 1500},
    };
    for (const Case& c : cases) {
        FairMachine fair;
        c.before(fair);
        fair.Game().Values.Set("TotalPayout", int64_t{500});
        fair.Game().Values.Set("UnboostedPayout", int64_t{200});
        auto& celebrate = fair.Get<Strategies::AWinCelebrationStrategy>("Celebrate");
        celebrate.StartRoutine(celebrate.Play());
        fair.Play(1);
        c.during(fair);
        fair.Play(5);
        EXPECT_EQ(fair.Host->Claimed, c.claimed) << c.name;
    }
}

} // namespace
} // namespace ZodaDerira2::Testing
