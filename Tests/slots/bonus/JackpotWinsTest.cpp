#include "slots/bonus/JackpotMachine.h"
#include "slots/bonus/jackpots/NTierProgressiveContainer.h"
#include "slots/bonus/jackpots/ProgressiveAdapterStrategy.h"
#include "slots/bonus/jackpots/ProgressiveWinCelebrationContainer.h"

// The player gets each jackpot exactly once, whatever happens to the show.
namespace ZodaDerira2::Testing {
namespace {

struct Winner : JackpotMachine {
    void Reply(const char* json) {
        stage.Game().Models.Receive(JsonValue::Parse(json).As<JsonObject>(), "test/spin", {});
    }

    // Adds a jackpot for which the bet must be high enough. The machine's first reply says that 9000 were won.
    void Prepare() {
        stage.Call("Jackpots Init");
        stage.Call("Jackpots LoadAssets");
    }
    void AddShow() {
        stage.Host->Templates.Add(
            "_tolvanex/_feature/classicprogressives/Large",
            stage.Read(
                R"({"name": "Won", "components": [{"type": "ProgressiveWinCelebrationContainer", "totalCountUpTime": 2}]})"));
    }
    void Begin() { // shows what the last spin has won, and "ProgressiveWinAmount" if it is set
        auto& jackpots = stage.Get<Strategies::ProgressiveAdapterStrategy>("Jackpots");
        jackpots.StartRoutine(jackpots.ProcessSpinEnd());
        jackpots.StartRoutine(jackpots.ShowProgressiveWinCelebration());
        stage.Play(0.2);
    }
    ProgressiveWinCelebrationContainer* Shown() {
        return stage.Api.Owner().GetBelow<ProgressiveWinCelebrationContainer>();
    }

    // Adds the panel that shows and pays a jackpot that depends on the bet, and lets the player win 70.
    void AddPanel() {
        AddHost();
        panel = stage
                    .Read(R"({"name": "Panel", "children": [
            {"name": "Text", "components": [{"type": "Label"}]}, {"name": "Copy", "components": [{"type": "Label"}]},
            {"name": "Won", "active": false, "children": [{"name": "Amount", "components": [{"type": "Label"}]}]}],
            "components": [{"type": "NTierProgressiveContainer", "WinContainer": "Won", "WinAmount": "Won/Amount:Label",
                            "ProgressiveTextObjects": [{"ProgressiveId": "A",
                                                        "TextObject": ["Text:Label", "Copy:Label"]}]}]})")
                    ->Instantiate(&stage.Api.Owner());
        stage.Play(0.3);
        stage.Game().Models.AddModel("NTierProgressiveWinModelStrategy");
        Win(70);
    }
    void Win(int32_t amount) {
        Reply(Format(R"({{"PossibleJackpotStrike": [{{"Level": 1, "WinAmount": {0}}}]}})", amount).c_str());
    }
    void Invoke() {
        stage.Api.DispatchEvent("InvokeJackpotWin");
        stage.Play(2.6);
    }
    void Collect() { stage.Api.DispatchEvent("CollectJackpotWin"); }
    bool IsPanelOpen() { return panel->Find("Won")->IsActive(); }

    void Leave() { stage.Api.DestroyGame(); }

    Ref<SceneObject> panel;
};

TEST(JackpotWinsTest, AreTheWinnersOnce) {
    struct Case {
        const char* name;
        void (*course)(Winner&);
        int64_t claimed;
    };
    const Case cases[] = {
        {"the show isn't there", [](Winner& w) { w.Begin(); }, 9000},
        {"no other reply tells of one", [](Winner& w) { w.Begin(), w.Reply("{}"), w.Begin(); }, 9000},
        {"another reply tells of the same amount",
         [](Winner& w) {
             w.Begin();
             w.Reply(R"({"Progressive": [{"Active": [{"OnWin2": [{"Conventional": [
                            {"JackpotWinAmount": 9000, "PossibleWinLevel": [2]}]}]}]}]})");
             w.Begin();
         },
         18000},
        {"it is shown to the end",
         [](Winner& w) {
             w.AddShow(), w.Begin();
             w.Shown()->StartCountup(), w.stage.Play(1);
             EXPECT_EQ(w.stage.Host->Claimed, 0) << "it still counts";
             w.stage.Play(1.2);
             EXPECT_EQ(w.stage.Host->Claimed, 9000);
             w.Shown()->AnimationEnded(), w.stage.Play(0.1);
             EXPECT_FALSE(w.Shown());
         },
         9000},
        {"its object goes",
         [](Winner& w) { w.AddShow(), w.Begin(), w.stage.world.Destroy(w.Shown()->Owner()), w.stage.Play(0.1); }, 9000},
        {"the player leaves while it counts",
         [](Winner& w) { w.AddShow(), w.Begin(), w.Shown()->StartCountup(), w.Leave(); }, 9000},
        {"another one cuts in",
         [](Winner& w) {
             w.AddShow(), w.stage.Game().Values.Set("ProgressiveWinAmount", int64_t{70}), w.Begin();
             w.Shown()->StartCountup(), w.stage.Play(2.1), w.Shown()->AnimationEnded(), w.stage.Play(0.1);
             w.Leave();
         },
         9070},

        {"the player collects it", [](Winner& w) { w.AddPanel(), w.Invoke(), w.Collect(); }, 70},
        {"the player collects it immediately, and again",
         [](Winner& w) {
             w.AddPanel(), w.stage.Api.DispatchEvent("InvokeJackpotWin"), w.stage.Play(0.1);
             w.Collect(), w.Collect(), w.stage.Play(4);
             EXPECT_FALSE(w.IsPanelOpen());
         },
         70},
        {"it is invoked again",
         [](Winner& w) {
             w.AddPanel(), w.Invoke();
             EXPECT_TRUE(w.IsPanelOpen());
             w.Collect(), w.stage.Play(1.1);
             EXPECT_FALSE(w.IsPanelOpen());
             w.Invoke(), w.Collect();
         },
         70},
        {"the panel hides before it shows it",
         [](Winner& w) {
             w.AddPanel(), w.stage.Api.DispatchEvent("InvokeJackpotWin"), w.stage.Play(0.1);
             for (const bool isSeen : {false, true}) w.panel->SetActive(isSeen);
             EXPECT_TRUE(w.IsPanelOpen());
             w.Collect();
         },
         70},
        {"another stage has a panel, too",
         [](Winner& w) {
             w.AddPanel(), w.Invoke(), w.Collect();
             w.panel->Instantiate(&w.stage.Api.Owner()), w.stage.Play(0.3);
             w.Invoke(), w.Collect();
         },
         70},
        {"the player leaves before collecting it", [](Winner& w) { w.AddPanel(), w.Invoke(), w.Leave(); }, 70},
        {"the next spin wins nothing",
         [](Winner& w) {
             w.AddPanel(), w.Invoke(), w.Collect(), w.stage.Play(1.1);
             w.Reply("{}"), w.Invoke();
             EXPECT_FALSE(w.IsPanelOpen());
             EXPECT_EQ(w.stage.Game().Models.Get<ModelStrategies::NTierProgressiveWinModelStrategy>()->WinAmount, 0);
         },
         70},
        {"the next one comes before that",
         [](Winner& w) { w.AddPanel(), w.Invoke(), w.Win(5), w.Invoke(), w.Collect(); }, 75},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        Winner winner;
        winner.Prepare();
        each.course(winner);
        EXPECT_EQ(winner.stage.Host->Claimed, each.claimed);
    }
}

TEST(JackpotWinsTest, ThePanelShowsWhatTheBetCanWin) {
    Winner winner;
    winner.AddPanel();
    winner.Bet(2);
    winner.stage.Play(0.3);
    for (const char* label : {"Text", "Copy"}) EXPECT_EQ(winner.panel->Find(label)->Get<Label>()->_text, "30") << label;
}

} // namespace
} // namespace ZodaDerira2::Testing
