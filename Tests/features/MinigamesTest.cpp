#include "client/fixtures/IndexOf.h"
#include "client/fixtures/RoundFixture.h"
#include "core/numbers/FixedPointNumber.h"
#include "features/minigames/MinigameDialogs.h"
#include "features/minigames/MinigameSelectDataProvider.h"
#include "features/minigames/SlotsGameApiContract.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/minigames/SlotsManager.h"
#include "screens/frame/ManuallyPumpedCommandQueue.h"
#include "screens/ui/actions/ActionParams.h"
#include "slots/model/JsonPlace.h"

namespace Brackwen::Client {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

struct TestSlots final : Object, ISlotsEngine {
    void StartSlots(const std::string& gameID) override { running = gameID; }
    void StopSlots() override { running.clear(); }
    bool CloseDialog() override { return false; }
    std::string running;
};

struct MinigamesTest : FeatureFixture {
    MinigamesTest() {
        container->AddInstance(RefTo(ui));
        container->AddInstance<ISlotsEngine>(slots);
        container->AddSingle<SlotsGameApiContract>();
        RecordActions({"highlight_back_button", "minigame_select_closed", "minigame_animation_finished",
                       "slots_bet_level_changed", "drevask_strip_camera_zoom_out", "loot_vomit", "increment_HUD_chips",
                       "enter_store_state_to_chips"});
    }
    void Play(double seconds) { // also finishes pending loads
        for (; seconds > 0; seconds -= 0.1) {
            for (const auto& load : std::exchange(loader->Waiting, {})) load();
            stage.Play(0.1);
        }
    }
    Ref<MinigameIntent> Intent(const Ref<ProtoMinigame>& minigame) const {
        const auto intent = New<MinigameIntent>();
        intent->Proto = minigame;
        intent->MetaSim = sim;
        return intent;
    }
    void Open(const char* panel, const Type& provider, const Ref<IIntent>& intent = {}) {
        ui->StackPanelManager->ActivatePanel(panel, UILayerId::LocalPopupLayer2, {{&provider, intent}});
        Play(1);
    }
    bool IsOpen(const char* panel) const { return ui->StackPanelManager->IsPanelActive(std::string(panel)); }
    // Makes later commands wait for AnswerAll().
    void DelayCommands() {
        server = container->Resolve<DeferredClient::CommandDispatcher>();
        container->Remove<DeferredClient::CommandDispatcher>();
        container->AddInstance(New<DeferredClient::CommandDispatcher>(handlers, queue, nullptr));
    }
    void AnswerAll() {
        while (queue->AnyQueued()) {
            const auto request = queue->Dequeue();
            request.outcome.SetResult(server->CheckAndDispatchAsync(request.command).Result());
        }
        Play(0.1);
    }
    Ref<Resource> Chips() const { return sim->Resources()->Chips(); }
    void SetChips(int32_t amount) {
        sim->Process([&] { Chips()->SetStackCount(amount); });
    }

    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<ProtoMinigame> fruit = GameContent<ProtoMinigame>("minigames.chips");
    const Ref<TestSlots> slots = New<TestSlots>();
    const Ref<DeferredClient::ManuallyPumpedCommandQueue> queue = New<DeferredClient::ManuallyPumpedCommandQueue>();
    Ref<DeferredClient::CommandDispatcher> server;
};

TEST_F(MinigamesTest, TheListOpensAMachineAndStaysBehindIt) {
    Open("MinigameSelectDialog", TypeOf<MinigameSelectDataProvider>());
    EXPECT_TRUE(stage.LooksLike("minigames"));
    const auto list = Data()->GetDataProvider<MinigameSelectDataProvider>();
    const auto diamondMine = list->MinigameOptions->At<MinigameOptionModel>(
        IndexOf<MinigameOptionModel>(*list->MinigameOptions, "diamonds"));
    EXPECT_FALSE(diamondMine->IsUnlocked->Value());
    EXPECT_EQ(diamondMine->LockedReason->Value(), "Reach level 5 to dig.\n");

    Actions()->TriggerAction("download_minigame", ActionParams{Ref<ModelBase>(diamondMine)});
    EXPECT_EQ(diamondMine->Status->Value(), 1);
    Play(0.6);
    EXPECT_EQ(diamondMine->Status->Value(), 2);

    sim->Process([&] { sim->Resources()->At(HardCodedProtoIDs::Resources::Vouchers)->SetStackCount(7); });
    Play(0.1);
    EXPECT_EQ(list->NumVouchers->Value(), 7) << "the list updates its vouchers while it is open";
    stage.Tap("LocalPopupLayer2/MinigameSelectDialog/Card/List/Options/Option/Play");
    Play(1);
    EXPECT_EQ(slots->running, "brisvanechips");
    BrackwenStackPanelManager& panels = *ui->StackPanelManager;
    const int32_t store = panels.ActivateGenericMessageBox(UILayerId::LocalPopupLayer3, "Store", "", true);
    Play(1);
    EXPECT_EQ(slots->running, "");
    EXPECT_FALSE(list->IsListShown->Value()) << "the list stays hidden while the store covers the machine";
    panels.DeactivatePanel(UILayerId::LocalPopupLayer3, store);
    Play(1);
    EXPECT_EQ(slots->running, "brisvanechips");
    EXPECT_TRUE(sim->SlotsManager()->IsSlotMachineRunning(fruit));
    Take();
    list->OnBackButtonPressed(); // also reaches the machine's dialog
    Play(1);
    EXPECT_THAT(Take(), ElementsAre("highlight_back_button", "increment_HUD_chips"))
        << "the camera doesn't zoom out while the list is open";
    EXPECT_EQ(slots->running, "");
    EXPECT_TRUE(IsOpen("MinigameSelectDialog"));
    list->OnBackButtonPressed();
    Play(1);
    EXPECT_FALSE(IsOpen("MinigameSelectDialog"));
    EXPECT_THAT(Take(), ElementsAre("minigame_select_closed", "drevask_strip_camera_zoom_out"));
}

TEST_F(MinigamesTest, TheReelsGetTheirSpinsFromThePlayersSimulation) {
    Open("SlotsMinigameDialog", TypeOf<SlotsMinigameDataProvider>(), Intent(fruit));
    const auto contract = container->Resolve<SlotsGameApiContract>();
    contract->Init(stage.Game.Routines);
    std::vector<std::string> answers;
    const auto sendRequest = [&](const char* path) {
        stage.Game.Routines.Start(contract->PerformRequest(
            {.BasePath = path}, [&](const std::string& json) { answers.push_back(json); }, {}));
        Play(0.1);
    };
    sendRequest("v1/state");
    sendRequest("v1/unknown");
    ASSERT_EQ(answers.size(), 1u);
    EXPECT_TRUE(JsonValue::Parse(answers[0]).As<JsonObject>().Find("CostDescription"));
    EXPECT_EQ(contract->GetCurrencyBalance(), Chips()->Current());

    // Spins until the machine pays.
    bool hasWon = false;
    for (int spin = 0; spin < 50 && !hasWon; ++spin) {
        sendRequest("v1/spin");
        Take();
        contract->ClaimCurrency(0);
        EXPECT_EQ(std::ranges::count(Take(), "loot_vomit"), 1);
        hasWon = JsonValue::Parse(answers.back())["TotalWin"] != JsonValue(0);
    }
    EXPECT_TRUE(hasWon);
    const size_t count = answers.size();

    // If the player can't pay, the store opens and the reels still stop.
    SetChips(0);
    EXPECT_TRUE(contract->SpendCurrency(1, false));
    EXPECT_THAT(Take(), Contains("enter_store_state_to_chips"));
    sendRequest("v1/spin");
    EXPECT_THAT(Take(), Contains("increment_HUD_chips"))
        << "the HUD is updated, because it may have subtracted the bet already";
    ASSERT_EQ(answers.size(), count + 1);
    const auto paid = JsonValue::Parse(answers[count - 1]), refused = JsonValue::Parse(answers[count]);
    EXPECT_EQ(refused["ReelsBySymbolIndex"], paid["ReelsBySymbolIndex"]);
    EXPECT_NE(paid["TotalWin"], JsonValue(0));
    EXPECT_EQ(refused["TotalWin"], JsonValue(0));
    EXPECT_FALSE(Data()->GetDataProvider<SlotsMinigameDataProvider>()->CanAfford->Value());

    contract->Shutdown();
    EXPECT_THROW(contract->GetCurrencyBalance(), InvalidOperationException);
}

// The payout for the gems must be correct, even if the same spin wins a jackpot or the player changes the bet before
// the server responds.
TEST_F(MinigamesTest, GemsShowTheirPayoutForTheBetOfTheSpin) {
    const auto diamondMine = GameContent<ProtoMinigame>("minigames.diamonds");
    sim->Process([&] {
        sim->Player()->SetLevel(5);
        sim->Resources()->At(HardCodedProtoIDs::Resources::Vouchers)->SetStackCount(10'000);
    });
    DelayCommands();
    Open("SlotsMinigameDialog", TypeOf<SlotsMinigameDataProvider>(), Intent(diamondMine));
    const auto contract = container->Resolve<SlotsGameApiContract>();
    contract->Init(stage.Game.Routines);
    JsonValue answer;
    const auto sendRequest = [&](const char* path) {
        stage.Game.Routines.Start(contract->PerformRequest(
            {.BasePath = path}, [&](const std::string& json) { answer = JsonValue::Parse(json); }, {}));
    };
    sendRequest("v1/state"); // requested before the server has started the machine
    Play(2);
    AnswerAll();
    EXPECT_FALSE(answer.IsNull());
    const auto read = [&](const char* path) {
        const auto place = New<ZodaDerira2::JsonPlace>(answer)->Select(path);
        return place ? place->Get().As<int64_t>() : 0;
    };
    const auto jackpot = [&] { return read("ReelSpinEvents[0].PossibleJackpotStrike[0].BaseWinAmount"); };
    for (int spin = 0; spin < 1000 && jackpot() == 0; ++spin) {
        contract->SetWager(2, 5);
        sendRequest("v1/spin");
        contract->SetWager(0, 1);
        AnswerAll();
    }
    EXPECT_EQ(jackpot(), 25);
    EXPECT_EQ(read("CurrentMultiplier"), 5);
    EXPECT_EQ(read("PossibleScatterPayWin[0].Chips"), 30);
    EXPECT_EQ(read("TotalWin"), 30 + 125);
    contract->Shutdown();
}

TEST_F(MinigamesTest, ALateResultDoesntStartTheNextMachinesReels) {
    DelayCommands();
    Open("SlotsMinigameDialog", TypeOf<SlotsMinigameDataProvider>(), Intent(fruit));
    Actions()->TriggerAction("play_slots");
    ui->StackPanelManager->DeactivateAllPanels();
    Play(1);
    Open("SlotsMinigameDialog", TypeOf<SlotsMinigameDataProvider>(), Intent(fruit));
    RecordActions({"minigame_play_animation"});
    AnswerAll();
    EXPECT_THAT(Take(), Not(Contains("minigame_play_animation")));
}

TEST_F(MinigamesTest, TheHUDCountsASpinThatEndsWhileItsMachineCloses) {
    DelayCommands();
    Open("SlotsMinigameDialog", TypeOf<SlotsMinigameDataProvider>(), Intent(fruit));
    Actions()->TriggerAction("play_slots");
    ui->StackPanelManager->DeactivateAllPanels();
    Take();
    AnswerAll();
    EXPECT_THAT(Take(), Contains("increment_HUD_chips"));
}

TEST_F(MinigamesTest, DiceRollAndThenShowTheReward) {
    Open("BasicMinigameDialog", TypeOf<BasicMinigameDataProvider>(), Intent(fruit));
    const auto dice = Data()->GetDataProvider<BasicMinigameDataProvider>();
    EXPECT_TRUE(dice->SceneReady->Value());
    Actions()->TriggerAction("minigame_play_animation",
                             MinigameResultsParam{{FixedPointNumber(5), FixedPointNumber(9), FixedPointNumber(1)}});
    Play(3);
    EXPECT_THAT(Take(), Contains("minigame_animation_finished"));
    EXPECT_TRUE(stage.LooksLike("minigame-dice"))
        << "the dice show a five and a six, because six is the highest number on a die";

    dice->PostMinigame(
        {GeneratedLoot{.Type = LootType::Resource, .Proto = Chips()->Proto(), .Amount = FixedPointNumber(5)}});
    EXPECT_FALSE(dice->SceneReady->Value());
    Play(3);
    ASSERT_TRUE(IsOpen("SimpleRewardsDialog"));
    stage.Tap("CelebrationLayer/SimpleRewardsDialog/Collect");
    Play(3);
    EXPECT_FALSE(IsOpen("SimpleRewardsDialog"));
    EXPECT_TRUE(dice->SceneReady->Value());
    Actions()->TriggerAction("Close");
    Play(1);
    EXPECT_FALSE(IsOpen("BasicMinigameDialog"));
    EXPECT_EQ(stage.Game.Root().GetBelow<MinigameBase>(), nullptr);
}

} // namespace
} // namespace Brackwen::Client
