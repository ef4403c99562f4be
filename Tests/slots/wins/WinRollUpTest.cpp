#include "slots/scripts/ScriptStage.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Testing {
namespace {

TEST(WinRollUpTest, ScriptsCelebrateWithTheStrategysFunctions) {
    ScriptStage stage(
        R"(
function InitSkipButtonForWinCelebration() panel = Celebrate.WinCelebrationPanel LogWarning("{0} {1}", panel.Name, panel.ActiveSelf) end
function WinCelebrationRollUpPlay()
  panel:SetActive(true)
  for level, least in ipairs({0, 10, 30, 60}) do assert(Celebrate.WinThresholds[level - 1] == least) end
  Celebrate:PlaySoundEffectFadingMusic(Celebrate:GetRandomSoundName(3))
  Celebrate:CreateWinDooberUsingChipEffectEventHandler(1, 500)
  Wait(0.5)
end)",
        R"(, "Strategies": {"Celebrate": {"Type": "WinCelebrationRollUpStrategy",
                                                        "MetaData": {"BundleName": "test", "TemplatePathName": "Panel"}}})",
        "", [](SlotStage& s) { s.Host->Templates.Add("test/Panel", s.ReadTemplate(R"({"name": "Rollup"})")); });
    stage.Api.DispatchEvent(CoreEvents::INIT_COMPLETE); // wins are only paid after this event
    stage.Play(0.05);
    std::string sound;
    stage.Api.RegisterEvent(CoreEvents::SOUND_EVENT,
                            [&](const Value& data) { sound = data.As<SoundEventData>().SoundName; });
    stage.Call("Celebrate Init");
    EXPECT_EQ(stage.Take(), "Rollup False\n");
    EXPECT_NEAR(stage.Call("Celebrate Play"), 0.5, 0.05);
    EXPECT_EQ(sound, "ChipWinHuge");
    stage.Play(3);
    EXPECT_EQ(stage.Host->Claimed, 500);
    stage.Take();
    stage.Call("Celebrate ClearEffects"); // the script doesn't define this function
    stage.Play(0.1);
    EXPECT_NE(stage.Take().find("not a function"), std::string::npos);
}

TEST(WinRollUpTest, MayBeDestroyedWhileAScriptWaitsForIt) {
    ScriptStage stage("function InitSkipButtonForWinCelebration() Wait(0.2) end "
                      "function Begin() Yield(Celebrate, 'Init', {}) end "
                      "function End() DestroyViewStrategyByName('Celebrate') end",
                      R"(, "Strategies": {"Celebrate": {"Type": "WinCelebrationRollUpStrategy"}})");
    stage.Api.StartRoutine(stage.Script()->Run("Begin"));
    stage.Play(0.1);
    stage.Ask("End");
    stage.Play(0.2);
}

} // namespace
} // namespace ZodaDerira2::Testing
