#include "slots/FaultLog.h"
#include "slots/scripts/CourseMachine.h"
#include "slots/scripts/LuaGameScriptsManager.h"
#include "slots/stages/Sequence.h"

namespace ZodaDerira2::Testing {
namespace {

// Lines of a script, and the results that they return while the machine is idle and the paytable is open.
constexpr std::pair<const char*, const char*> cQuestions[] = {
    {"return Reel0:VisibleSymbols().Count .. Reel0:NotVisibleSymbols().Count", "32"},
    {"return Reel1:GetSlotSymbol(0).CurrentSymbolName", "cherry"},
    {"return Reel0:GetSlotSymbol(-5) == nil and Reel0:Contains('plum') and Reel0:IsReelStopped()", "True"},
    {"local s = Reel0:GetSlotSymbol(0) s:DisplaySymbol(2, 0, 0, true) local name = s.CurrentSymbolName "
     "s:DisplaySymbol('cherry', 0, 0, true) return name .. s.CurrentSymbolName",
     "plumcherry"},
    {"local s = Symbol01 s:SetSymbolVisibility('plum', true) return s.SymbolDictionary['plum'].ActiveSelf and "
     "s.GetParentStrategy == Reel0",
     "True"},
    {"return WagerController.getTotalWager()", "500"},
    {"DispatchEvent('CHANGE_WAGER', WagerController.eWagerType.eBetDecrease, 'eWagerType') return "
     "WagerController._currentBet._totalBet .. WagerController._previousBet._totalBet",
     "200500"},
    {"DispatchEvent('CHANGE_WAGER', WagerController.eWagerType.eBetMax, 'eWagerType') return "
     "WagerController.findBetByIndex(WagerController.getCurrentWagerPerLineIndex())._totalBet",
     "500"},
    {"return Paytable.SliderDialog.cardIndex", "0"},
    {"local d = Paytable.SliderDialog local a, b = SceneObject('A'), SceneObject('B') d.cards = {a, b} d.cards = {b} "
     "return d.cards.Count .. d.cards[0].Name .. tostring(a.ActiveSelf)",
     "1Bfalse"},
    {"return SerializeModel(GetDA2Model('SpinMetaDataModelStrategy')):match('%[\"cherry\".-%]')",
     R"(["cherry","lemon","plum"])"},
};

TEST(CourseTest, AScriptControlsAMachineFromSpinToWin) {
    const FaultLog faults;
    std::string questions;
    for (size_t i = 0; i < std::size(cQuestions); ++i)
        questions += Format("function Question{0}() {1} end\n", i, cQuestions[i].first);
    CourseMachine stage(questions);
    const auto playUntil = [&](const std::string& state) {
        for (int32_t i = 0; i < 1000 && stage.Game().CurrentState != state; ++i) stage.Player().Play(0.01);
        return stage.Game().CurrentState;
    };
    for (const auto& [chest, won] : {std::pair("Chest1", 500), {"Chest3", 600}}) {
        ASSERT_EQ(playUntil("Rest"), "Rest");
        stage.Player().Tap("Panel/GameRoot/StrategyNode/SpinButton");
        ASSERT_EQ(playUntil("Pick"), "Pick");
        stage.Player().Play(0.2);
        stage.Player().Tap(std::string("Panel/GameRoot/") + chest);
        ASSERT_EQ(playUntil("Rest"), "Rest");
        EXPECT_EQ(stage.Host->Claimed, won);
        stage.Play(0.1);
        EXPECT_FALSE(stage.View().Owner().Find("Chest2"));
    }
    EXPECT_EQ(faults.All(), "");
    stage.Host->Replies.Remove("spin"); // the next spin fails, and must not repeat the previous win
    stage.Player().Tap("Panel/GameRoot/StrategyNode/SpinButton");
    EXPECT_EQ(playUntil("Play"), "Play");
    EXPECT_EQ(playUntil("Rest"), "Rest");
    const auto sequence = New<Sequence>(Words{"call Reel0 VisibleSymbols"}, stage.View().Strategies());
    EXPECT_NE(faults.All().find("does not exist on Strategy"), std::string::npos)
        << "only scripts can call VisibleSymbols";
    stage.Call("Paytable ShowPaytable");
    stage.Play(0.5);
    const auto script = stage.Game().Service<LuaGameScriptsManager>().GetScript(LuaGameScriptsManager::cGameScript);
    for (size_t i = 0; i < std::size(cQuestions); ++i)
        EXPECT_EQ(script->Call(Format("Question{0}", i)).ToString(), cQuestions[i].second) << cQuestions[i].first;
}

} // namespace
} // namespace ZodaDerira2::Testing
