// Tests the tutorial's content and the player's progress through it.
#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/tutorial/IFTUEManager.h"
#include "game/tutorial/TutorialCommands.h"
#include "game/tutorial/TutorialEvents.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "runtime/tasks/Delay.h"
#include "runtime/tasks/SynchronizationContext.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr std::string_view cContent = R"j({
    "resources": {"stamina": {"soft_limit": 999, "hard_limit": 999}, "gold": {"soft_limit": 9, "hard_limit": 9}},
    "misc": {"meta_sim": {"last_initial_ftue_sequence": "ftue_sequence.second"}},
    "ftue": {"talking_head_list": {"default": {"icon": "ada"}}, "auto_start_sequences": ["ftue_sequence.first"],
             "ordered_ftue_sequences": ["ftue_sequence.first", "ftue_sequence.second"]},
    "ftue_sequence": {
        "first": {"sequence": [
            {"name": "start"}, {"name": "a"}, {"name": "b", "is_checkpoint": true}, {"name": "c", "delay": "1m 30s"},
            {"name": "d", "effects": [
                {"type": "show_conversation", "script": [{"left": {"message": "^Hi^"}}, {"right": {"message": "^Bye^"}, "show_scrim": true}],
                 "on_complete": [{"type": "advance_ftue"}]},
                {"type": "block_interaction"},
                {"type": "constrain_input", "allowed_subtargets": ["x"], "allowed_subtarget": "y"},
                {"type": "start_ftue_step", "target": "ActiveStep.Sequence.Proto.GetFTUEStep('b')"}]},
            {"name": "e", "effects": [
                {"type": "wait", "on": "CalledBall == 7"}, {"type": "wait", "on": "CalledBall == 8", "timeout_ms": 500},
                {"type": "wait_for_action", "action_name": "play", "timeout_ms": 500},
                {"type": "wait_for_target", "target": "GetTarget('door')", "timeout_ms": 500},
                {"type": "delay", "duration": "1s"}, {"type": "hide_ftue"}]},
            {"name": "f", "effects": [{"type": "grant_loot", "loot": {"roll_strategy": "SelectAll", "table_entries": [
                {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 50}]}}]}]},
        "second": {"sequence": [{"name": "start"}, {"name": "end"}]}},
    "meta_sim_commands": {"ftue_grant_loot": {"requirement": {"exp": "!Command.IsGranted(Sim)"}}}
})j";

const Ref<ProtoDataRoot>& Root() {
    static const Ref<ProtoDataRoot> sRoot = CompileWithAllCommands(cContent);
    return sRoot;
}
template<class T = ProtoFTUESequence> Ref<T> Find(const char* path) {
    return Root()->GetByID<T>(ProtoIDGen::FromPath(path));
}

struct TutorialTest : testing::Test {
    const MetaWorld world{Root()};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<ProtoFTUESequence> first = Find("ftue_sequence.first"), second = Find("ftue_sequence.second");

    TutorialTest() { world.player->SetSim(sim); }
    template<class Command> void Send(const Ref<ProtoFTUESequence>& sequence, int32_t index) const {
        const auto command = New<Command>();
        command->ProtoSequenceRef = sequence;
        command->StepIndex = index;
        world.Handle(command);
    }
    std::string ActiveSteps() const {
        std::string names;
        for (const Ref<ProtoFTUEStep>& step : sim->ActiveFTUESteps()) names += step->Name + ' ';
        return names;
    }
};

TEST_F(TutorialTest, StartsAutomaticallyAndAdvancesStepByStep) {
    EXPECT_EQ(ActiveSteps(), "start ");
    Send<EndFTUEStepCmd>(first, 0);
    EXPECT_TRUE(sim->HasSeenFTUESequence(first));
    Send<StartFTUEStepCmd>(first, 3);
    Send<StartFTUEStepCmd>(first, 99);
    EXPECT_EQ(ActiveSteps(), "c ");
    EXPECT_TRUE(sim->IsOnFTUEStep(first, "c") && !sim->IsFTUEStepComplete(first, "c"));
    EXPECT_TRUE(sim->IsFTUEStepComplete(first, "b"));
    EXPECT_FALSE(sim->IsOnFTUESequence(second) || sim->HasSeenFTUESequence(second) || sim->FTUEComplete());
    EXPECT_FALSE(sim->IsOnFTUEStep(first, "nowhere"));
    Send<StartFTUEStepCmd>(second, 0);
    world.Handle(New<EndAllFTUEStepsCmd>());
    EXPECT_TRUE(sim->FTUEComplete());
    EXPECT_TRUE(sim->HasReachSequenceInFTUESession(first, "c"));
    EXPECT_FALSE(sim->HasReachSequenceInFTUESession(first, "d"));
}

TEST_F(TutorialTest, ResumesFromTheCheckpointInTheNextSession) {
    for (int32_t step = 0; step < 5; ++step) Send<EndFTUEStepCmd>(first, step);
    Send<StartFTUEStepCmd>(first, 5);
    Send<StartFTUEStepCmd>(first, 6);
    Send<StartFTUEStepCmd>(second, 1);
    sim->StartSession({});
    EXPECT_EQ(ActiveSteps(), "b end ");
    EXPECT_EQ(sim->FTUEStepCount(), 2) << "three of the five steps must be repeated";
}

TEST_F(TutorialTest, IsCompleteAfterItIsDisabled) {
    const auto round = New<ProtoScriptedZidorGame>();
    int32_t disabledEvents = 0;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const FTUEDisabledEvent&) { ++disabledEvents; });
    world.Handle(New<DEBUG_DisableFTUECmd>());
    EXPECT_EQ(disabledEvents, 1);
    EXPECT_TRUE(sim->FTUEComplete() && sim->HasCompletedScriptedGame(round));
    sim->StartSession({});
    EXPECT_TRUE(sim->FTUEComplete() && !sim->HasCompletedScriptedGame(round));
}

TEST_F(TutorialTest, GivesItsLootOnce) {
    const auto effect = first->GetFTUEStep("f")->Effects.at(0).Cast<GrantLootEffect>();
    for (int32_t times = 0; times < 2; ++times) world.Handle(New<FTUEGrantLootCmd>(effect));
    EXPECT_EQ(sim->Resources()->Chips()->Current(), 50);
}

TEST(TutorialContentTest, NextStepMayBeInTheNextSequence) {
    const auto ftue = Find<ProtoFTUE>("ftue");
    const auto first = Find("ftue_sequence.first"), second = Find("ftue_sequence.second");
    EXPECT_EQ(ftue->GetNextStep(first->Start())->Name, "a");
    EXPECT_EQ(ftue->GetNextStep(first->End()), second->Start());
    EXPECT_FALSE(ftue->GetNextStep(second->End()));
    EXPECT_EQ(first->GetFTUEStep("c")->Delay, TimeSpan::FromSeconds(90));
}

TEST(TutorialContentTest, ReportsInvalidTutorials) {
    const std::pair<const char*, const char*> cases[] = {
        {R"("ftue": {})", "Must define a talking head list"},
        {R"("ftue": {"talking_head_list": {"ada": {}}})", "No default talking head defined"},
        {R"("ftue_sequence": {"x": {"sequence": [{"name": "a"}]}})", "FTUE sequence is missing a 'start' step."},
        {R"("ftue_sequence": {"x": {"sequence": [{"name": "start"}, {}]}})", "Invalid entry in sequence list"},
        {R"("ftue_sequence": {"x": {"sequence": [{"name": "start"}, {"name": "start"}]}})",
         "Duplicate key 'start' in sequence list"},
        {R"("ftue_sequence": {"x": {"sequence": [{"name": "start", "event": "On_camera_ready"}]}})",
         "'On_camera_ready' is not a valid event. Valid events are:\nauto\n"},
        {R"("ftue_sequence": {"x": {"sequence": [{"effects": [{"type": "advance_ftu"}]}]}})",
         "ftue_sequence.x.sequence[0].effects[0] has an unknown type: 'advance_ftu'"},
    };
    for (const auto& [content, error] : cases) {
        testing::internal::CaptureStdout();
        EXPECT_FALSE(Compile("{" + std::string(content) + "}")) << content;
        EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr(error));
    }
}

// A tutorial manager that logs the actions of effects. Tests advance its clock.
struct Overlay final : Object, IFTUEManager {
    static void Describe(DescriptionOf<Overlay>& type) { type.Constructor<>(); }

    std::string log;
    ManualClock clock;
    Ref<ShowFTUEEffect> shown;
    Ref<Object> door;

    void ShowFTUE(const Ref<ShowFTUEEffect>& effect, const Context& context) override {
        shown = effect;
        log += effect->TalkingHeads.at(0)->Position + ':' +
               TextOf(effect->TalkingHeads.at(0)->Message->Evaluate(context)) + ' ';
    }
    void HideFTUE(const Ref<HideFTUEEffect>&) override { log += "hide "; }
    void UpdateOverlay(const Ref<UpdateFTUEOverlayEffect>&, const Context&) override {}
    void HideOverlay() override {}
    void SetExecutingEffect(bool status) override { log += status ? "[" : "] "; }
    void BlockInteraction(bool block) override { log += block ? "block" : "free"; }
    void ConstrainInput(const Ref<ConstrainInputEffect>& effect, const Context&) override {
        for (const std::string& name : effect->AllowedSubTargets) log += name;
    }
    void UnconstrainInput() override {}
    void SetSceneObjectActive(const Ref<SetSceneObjectActiveEffect>&, const Context&) override {}
    void SetVisible(const Ref<SetVisibleEffect>&, const Context&) override {}
    void ShowZidorFTUEPointer(const Ref<ShowZidorFTUEPointerEffect>&, const Context&) override {}
    void AdvanceFTUE(const Ref<ProtoFTUEStep>& current) override { log += "from " + current->Name; }
    void StartFTUEStep(const Ref<ProtoFTUEStep>& proto) override { log += "start " + proto->Name; }
    void EndFTUEStep(const Ref<ProtoFTUEStep>&) override {}
    void GrantLoot(const Ref<GrantLootEffect>&, const Context&) override {}
    void UnlockAdventurePoint(const Ref<UnlockAdventurePointEffect>&, const Context&) override {}
    void CompleteAdventurePoint(const Ref<CompleteAdventurePointEffect>&, const Context&) override {}
    void OpenDeepLink(const Ref<OpenDeepLinkEffect>&, const Context&) override {}
    Task<> WaitForDataAction(const Ref<WaitForDataActionEffect>&, const Context&) override { return action.GetTask(); }
    void TriggerDataAction(const Ref<TriggerDataActionEffect>&, const Context&) override {}
    bool TryGetObject(const Context& context, const Target& target, const std::string&, Ref<Object>& object,
                      bool) override {
        return target->TryEvaluate(context, object) && object;
    }
    std::vector<std::string> GetTargetNames() const override { return {}; }
    Ref<Object> GetTarget(const std::string&, int32_t) const override { return door; }
    Ref<DirectEventDispatcher> GetEventDispatcher() const override { return {}; }
    Task<> Delay(TimeSpan duration, bool) override { return Qz::Delay(clock, duration); }

    TaskCompletionSource<> action;
};

struct TutorialEffectsTest : testing::Test {
    SynchronizationContext frames;
    const SynchronizationContext::Scope scope{frames};
    const Ref<Overlay> overlay = New<Overlay>();
    const Ref<FTUEContext> context = New<FTUEContext>(nullptr, overlay);

    Task<> Run(const char* step) {
        context->ActiveStep = Find("ftue_sequence.first")->GetFTUEStep(step);
        return ExecuteAllSerial(context->ActiveStep->Effects, context, true);
    }
    void Wait(double seconds) {
        overlay->clock.Advance(TimeSpan::FromSeconds(seconds));
        for (int32_t i = 0; i < 5; ++i) frames.Pump();
    }
};

TEST_F(TutorialEffectsTest, RunOneAfterAnother) {
    EXPECT_TRUE(Run("d").HasSucceeded());
    EXPECT_EQ(overlay->log, "[left:Hi ] [block] [xy] [start b] ");
    overlay->log.clear();
    const Ref<ShowFTUEEffect> firstLine = overlay->shown;
    (void)ExecuteAllSerial(firstLine->OnClickBlocked, context, true);
    EXPECT_TRUE(overlay->shown->ShowScrim && overlay->shown->Narrative);
    (void)ExecuteAllSerial(overlay->shown->OnClickBlocked, context, true);
    EXPECT_EQ(overlay->log, "[right:Bye ] [from d] ");
}

TEST_F(TutorialEffectsTest, WaitForTheirConditionOrTimeout) {
    const Task<> running = Run("e");
    const auto finishedEffects = [&] { return std::ranges::count(overlay->log, ']'); };
    Wait(100);
    EXPECT_EQ(finishedEffects(), 0);
    context->CalledBall = 7;
    Wait(0);
    EXPECT_EQ(finishedEffects(), 1);
    Wait(0.5); // the wait for ball 8 times out
    EXPECT_EQ(finishedEffects(), 2);
    overlay->action.SetResult();
    overlay->door = context;
    Wait(0);
    EXPECT_EQ(finishedEffects(), 4);
    Wait(1);
    EXPECT_TRUE(running.HasSucceeded());
    EXPECT_THAT(overlay->log, HasSubstr("hide"));
    overlay->door = nullptr;
}

TEST(FTUEContextTest, IsEmptyAtFirst) {
    const auto context = New<FTUEContext>();
    EXPECT_FALSE(context->LootContainsResource() || context->GetTarget("x") || context->CardSpace);
    context->Loot = {{.Type = LootType::LootContainer}};
    EXPECT_TRUE(!context->LootContainsResource() && context->LootContainsLootContainer());
    EXPECT_EQ(ZidorCardSpace().PointerTarget(), "card_-1_space_0");
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
