#include "slots/wins/WinMessageStrategy.h"

#include "engine/ui/Label.h"
#include "runtime/types/Types.h"
#include "slots/SlotStage.h"
#include "slots/animation/AnimationControllerStrategy.h"
#include "slots/wins/WinMultiplierMessages.h"

namespace ZodaDerira2::Strategies {

// Records the names of animations instead of playing them.
class PlayNotes final : public AnimationControllerStrategy {
public:
    static void Describe(DescriptionOf<PlayNotes>& type);
    Routine Play(Words words) override {
        Notes += words[0] + " ";
        co_return;
    }
    std::string Notes;
};
QZ_STRATEGY(PlayNotes, AnimationControllerStrategy, (), ())

} // namespace ZodaDerira2::Strategies

namespace ZodaDerira2::Testing {
namespace {

using namespace Strategies;

TEST(WinMessageTest, TheMessageBarShowsWins) {
    SlotStage stage(R"({"Stages": {"Entry": {"Strategies": {
        "Bottom": {"Type": "AttachToAnchorStrategy"},
        "Bet": {"Type": "UIBetsicleAdapterStrategy", "Strategies": {"AttachToAnchor": "Bottom"},
                "MetaData": {"BundleName": "_common/zodaderira2", "AssetPath": "Prefabs/Betsicle/Betsicle"}},
        "Bar": {"Type": "MessageBarStrategy", "Strategies": {"BetsicleAdapter": "Bet"}},
        "Say": {"Type": "WinMessageStrategy", "Strategies": {"messageBarStrategies": ["Bar"]}},
        "Times": {"Type": "WinMultiplierMessageBarStrategy", "Strategies": {"MessageBar": "Bar"},
                  "MetaData": {"MessageText": "All wins x<total>"}}},
        "States": {"InitState": {"EnterSequence": ["wait Bet Init"]}}}}})");
    stage.Player().Play(0.5);
    const auto text = [&](const char* name) {
        const SceneObject* object = stage.View().Owner().Find(std::string("StrategyNode/Betsicle/Messages/") + name);
        return object && object->IsActive() ? object->Get<Label>()->_text : "(hidden)";
    };
    auto& say = stage.Get<WinMessageStrategy>("Say");
    stage.Game().Values.Set("TotalPayout", int64_t{1250});
    say.StartRoutine(say.ShowOutcomes());
    EXPECT_EQ(text("Text"), "Total Win: 1,250");
    say.StartRoutine(say.CyclePaylineOutcome({.line = 4, .chips = 250}));
    EXPECT_EQ(text("Line") + "; " + text("Total"), "Line 5 Pays: 250; Total Win: 1,250");
    say.StartRoutine(say.CyclePaylineOutcome({.line = 7}));
    EXPECT_EQ(text("Line"), "Line 5 Pays: 250");

    auto& times = stage.Get<WinMultiplierMessageBarStrategy>("Times");
    times.ShowMessage();
    EXPECT_EQ(text("Text"), "All wins x1");
    stage.Game().Values.Set("WinMultiplier", 1500);
    times.ShowMessage();
    EXPECT_EQ(text("Text"), "All wins x1.5K");
}

TEST(WinMessageTest, AnAnimationShowsTheMultiplier) {
    Types::Register({&TypeOf<PlayNotes>()});
    SlotStage stage(R"({"Stages": {"Entry": {"Strategies": {"Lamps": {"Type": "PlayNotes"},
        "Times": {"Type": "WinMultiplierAnimationStrategy", "Strategies": {"AnimationController": "Lamps"},
                  "MetaData": {"WinMultiplierThresholds": [2, 3, 5], "AnimationNames": ["Two", "Three"]}}},
        "States": {"InitState": {"EnterSequence": ["wait Times Init"]}}}}})");
    stage.Play(0.1);
    for (const int32_t multiplier : {0, 3, 3, 4, 5, 2}) {
        stage.Game().Values.Set("WinMultiplier", multiplier);
        stage.Call("Times Play");
    }
    EXPECT_EQ(stage.Get<PlayNotes>("Lamps").Notes, "Three Two ");
}

} // namespace
} // namespace ZodaDerira2::Testing
