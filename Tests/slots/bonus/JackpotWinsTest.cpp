#include "slots/bonus/JackpotMachine.h"
#include "slots/bonus/jackpots/NTierProgressiveContainer.h"
#include "slots/bonus/jackpots/ProgressiveAdapterStrategy.h"
#include "slots/bonus/jackpots/ProgressiveWinCelebrationContainer.h"

// Each jackpot must be paid exactly once, no matter how its celebration ends.
namespace ZodaDerira2::Testing {
namespace {

struct Winner : JackpotMachine {
    void ReceiveReply(const char* json) {
        stage.Game().Models.Receive(JsonValue::Parse(json).As<JsonObject>(), "test/spin", {});
    }

    // Loads the classic jackpots. The machine's first reply reports a win of 9000.
    void LoadJackpots() {
        stage.Call("Jackpots Init");
        stage.Call("Jackpots LoadAssets");
    }
    void AddCelebration() {
        stage.Host->Templates.Add(
            "_tolvanex/_feature/classicprogressives/Large",
            stage.ReadTemplate(
                R"({"name": "Won", "components": [{"type": "ProgressiveWinCelebrationContainer", "totalCountUpTime": 2}]})"));
    }
    // Celebrates the win in the last reply. If "ProgressiveWinAmount" is set, celebrates that win, too.
    void ShowWins() {
        auto& jackpots = stage.Get<Strategies::ProgressiveAdapterStrategy>("Jackpots");
        jackpots.StartRoutine(jackpots.ProcessSpinEnd());
        jackpots.StartRoutine(jackpots.ShowProgressiveWinCelebration());
        stage.Play(0.2);
    }
    ProgressiveWinCelebrationContainer* Celebration() {
        return stage.Api.Owner().GetBelow<ProgressiveWinCelebrationContainer>();
    }

    // Adds the panel that shows and pays N-tier jackpots, and reports a win of 70.
    void AddPanel() {
        AddPools();
        panel = stage
                    .ReadTemplate(R"({"name": "Panel", "children": [
            {"name": "Text", "components": [{"type": "Label"}]}, {"name": "Copy", "components": [{"type": "Label"}]},
            {"name": "Won", "active": false, "children": [{"name": "Amount", "components": [{"type": "Label"}]}]}],
            "components": [{"type": "NTierProgressiveContainer", "WinContainer": "Won", "WinAmount": "Won/Amount:Label",
                            "ProgressiveTextObjects": [{"ProgressiveId": "A",
                                                        "TextObject": ["Text:Label", "Copy:Label"]}]}]})")
                    ->Instantiate(&stage.Api.Owner());
        stage.Play(0.3);
        stage.Game().Models.AddModel("NTierProgressiveWinModelStrategy");
        ReportWin(70);
    }
    void ReportWin(int32_t amount) {
        ReceiveReply(Format(R"({{"PossibleJackpotStrike": [{{"Level": 1, "WinAmount": {0}}}]}})", amount).c_str());
    }
    void InvokeWin() {
        stage.Api.DispatchEvent("InvokeJackpotWin");
        stage.Play(2.6);
    }
    void Collect() { stage.Api.DispatchEvent("CollectJackpotWin"); }
    bool IsPanelOpen() { return panel->Find("Won")->IsActive(); }

    void Leave() { stage.Api.DestroyGame(); }

    Ref<SceneObject> panel;
};

TEST(JackpotWinsTest, ArePaidExactlyOnce) {
    struct Case {
        const char* name;
        void (*play)(Winner&);
        int64_t claimed;
    };
    const Case cases[] = {
        {"there is no celebration", [](Winner& w) { w.ShowWins(); }, 9000},
        {"the next reply has no win", [](Winner& w) { w.ShowWins(), w.ReceiveReply("{}"), w.ShowWins(); }, 9000},
        {"the next reply has a win of the same amount",
         [](Winner& w) {
             w.ShowWins();
             w.ReceiveReply(R"({"Progressive": [{"Active": [{"OnWin2": [{"Conventional": [
                            {"JackpotWinAmount": 9000, "PossibleWinLevel": [2]}]}]}]}]})");
             w.ShowWins();
         },
         18000},
        {"the celebration isn't interrupted",
         [](Winner& w) {
             w.AddCelebration(), w.ShowWins();
             w.Celebration()->StartCountup(), w.stage.Play(1);
             EXPECT_EQ(w.stage.Host->Claimed, 0) << "the chips mustn't be paid before the amount has been counted up";
             w.stage.Play(1.2);
             EXPECT_EQ(w.stage.Host->Claimed, 9000);
             w.Celebration()->AnimationEnded(), w.stage.Play(0.1);
             EXPECT_FALSE(w.Celebration());
         },
         9000},
        {"the celebration is destroyed",
         [](Winner& w) {
             w.AddCelebration(), w.ShowWins(), w.stage.world.Destroy(w.Celebration()->Owner()), w.stage.Play(0.1);
         },
         9000},
        {"the player leaves while the amount is counted up",
         [](Winner& w) { w.AddCelebration(), w.ShowWins(), w.Celebration()->StartCountup(), w.Leave(); }, 9000},
        {"two wins are celebrated",
         [](Winner& w) {
             w.AddCelebration(), w.stage.Game().Values.Set("ProgressiveWinAmount", int64_t{70}), w.ShowWins();
             w.Celebration()->StartCountup(), w.stage.Play(2.1), w.Celebration()->AnimationEnded(), w.stage.Play(0.1);
             w.Leave();
         },
         9070},

        {"the player collects the win", [](Winner& w) { w.AddPanel(), w.InvokeWin(), w.Collect(); }, 70},
        {"the player collects the win twice, before it is shown",
         [](Winner& w) {
             w.AddPanel(), w.stage.Api.DispatchEvent("InvokeJackpotWin"), w.stage.Play(0.1);
             w.Collect(), w.Collect(), w.stage.Play(4);
             EXPECT_FALSE(w.IsPanelOpen());
         },
         70},
        {"the win is invoked again",
         [](Winner& w) {
             w.AddPanel(), w.InvokeWin();
             EXPECT_TRUE(w.IsPanelOpen());
             w.Collect(), w.stage.Play(1.1);
             EXPECT_FALSE(w.IsPanelOpen());
             w.InvokeWin(), w.Collect();
         },
         70},
        {"the panel is hidden before it shows the win",
         [](Winner& w) {
             w.AddPanel(), w.stage.Api.DispatchEvent("InvokeJackpotWin"), w.stage.Play(0.1);
             for (const bool isSeen : {false, true}) w.panel->SetActive(isSeen);
             EXPECT_TRUE(w.IsPanelOpen());
             w.Collect();
         },
         70},
        {"another stage has a panel, too",
         [](Winner& w) {
             w.AddPanel(), w.InvokeWin(), w.Collect();
             w.panel->Instantiate(&w.stage.Api.Owner()), w.stage.Play(0.3);
             w.InvokeWin(), w.Collect();
         },
         70},
        {"the player leaves before collecting the win", [](Winner& w) { w.AddPanel(), w.InvokeWin(), w.Leave(); }, 70},
        {"the next spin wins nothing",
         [](Winner& w) {
             w.AddPanel(), w.InvokeWin(), w.Collect(), w.stage.Play(1.1);
             w.ReceiveReply("{}"), w.InvokeWin();
             EXPECT_FALSE(w.IsPanelOpen());
             EXPECT_EQ(w.stage.Game().Models.Get<ModelStrategies::NTierProgressiveWinModelStrategy>()->WinAmount, 0);
         },
         70},
        {"the next win comes before the first is collected",
         [](Winner& w) { w.AddPanel(), w.InvokeWin(), w.ReportWin(5), w.InvokeWin(), w.Collect(); }, 75},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Winner winner;
        winner.LoadJackpots();
        each.play(winner);
        EXPECT_EQ(winner.stage.Host->Claimed, each.claimed);
    }
}

TEST(JackpotWinsTest, ThePanelShowsWhatTheBetCanWin) {
    Winner winner;
    winner.AddPanel();
    winner.SelectBet(2);
    winner.stage.Play(0.3);
    for (const char* label : {"Text", "Copy"}) EXPECT_EQ(winner.panel->Find(label)->Get<Label>()->_text, "30") << label;
}

} // namespace
} // namespace ZodaDerira2::Testing
