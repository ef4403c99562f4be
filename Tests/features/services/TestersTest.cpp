// Tests the debug tools, which testers open and use by touch.
#include "client/fixtures/GameFixture.h"
#include "engine/ui/Canvas.h"
#include "game/EnvConfig.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/ui/root/UIManager.h"

namespace Brackwen::Client {
namespace {

struct TestersTest : GameFixture {
    static constexpr const char* cRows = "UI/GlobalPopupLayer/DebugDialog/Card/Tools/Rows/";

    void StartAsTester() {
        Start().Play(3);
        game->Played.Services().Resolve<Sim::GlobalContexts::Env>()->Config.IsDebugEnv = true;
        Do(New<DEBUG_DisableFTUECmd>());
        HideToasts();
    }
    void OpenTools() {
        Pointer& input = game->Played.Device().Input;
        for (int32_t finger = 0; finger < 3; ++finger)
            input.Press(finger, {200.0f + 100 * static_cast<float>(finger), 9});
        game->Play(0.1);
        for (int32_t finger = 0; finger < 3; ++finger)
            input.Release(finger, {200.0f + 100 * static_cast<float>(finger), 9});
        game->Play(1);
    }
    void Press(const std::string& section, const std::string& label) {
        for (const auto& button : game->Find(cRows + section + "/Buttons").Children()) {
            if (!button->Find("Text") || button->Find("Text")->Get<Label>()->_text != label) continue;
            const Vec2 place = LocalToScreen(*button, button->Area.Center());
            game->Played.Device().Input.Press(0, place);
            game->Frame();
            game->Played.Device().Input.Release(0, place);
            return game->Play(0.5);
        }
        FAIL() << "there must be a button with the text " << label;
    }
    Ref<Sim::ZidorSim> Round() { return game->Played.Services().Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim(); }
};

TEST_F(TestersTest, CanCheatInARound) {
    StartAsTester();
    OpenTools();
    EXPECT_FALSE(game->Find(std::string(cRows) + "Round").IsActive()) << "tools for rounds must be hidden in the city";
    game->Run("back \n wait 1");
    OpenCardDialog();
    game->Tap(cCards);
    for (int32_t i = 0; i < 200 && !Round(); ++i) game->Play(0.1);
    ASSERT_TRUE(Round());
    game->Play(8);
    OpenTools();
    Press("Round", "Taps place powerups");
    EXPECT_EQ(Text(std::string(cRows) + "Round/State"), "Power up ON");
    Press("Round", "End the round");
    game->Run("back");
    for (int32_t i = 0; i < 200 && !IsOpen("UI/LocalPopupLayer/AwardsDialog"); ++i) game->Play(0.1);
    EXPECT_TRUE(IsOpen("UI/LocalPopupLayer/AwardsDialog"));
}

} // namespace
} // namespace Brackwen::Client
