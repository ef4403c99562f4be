#pragma once
// A slot machine that runs the test's own game script, and collects the faults that the script logs.
//
//     ScriptStage stage(R"(function Bonus() Wait(0.5) LogWarning("done") return 5 end)");
//     stage.Run("Bonus");                          // waits until the function has ended; returns the seconds
//     EXPECT_EQ(stage.Take(), "done\n");
//     EXPECT_EQ(stage.Ask("Bonus"), "5");          // the function's result, or the message of its error
#include "slots/FaultLog.h"
#include "slots/SlotStage.h"
#include "slots/scripts/LuaGameScriptsManager.h"

namespace ZodaDerira2::Testing {

struct ScriptStage : FaultLog, SlotStage {
    // `stage` holds further members of the machine's only stage, and begins with a comma.
    explicit ScriptStage(const std::string& script, const std::string& stage = "", const std::string& shared = "",
                         const std::function<void(SlotStage&)>& prepare = {})
        : SlotStage(R"({"Stages": {"Entry": {"LuaConfig": {"Scripts": ["main"]})" + stage +
                        (stage.find("States") == stage.npos ? R"(, "States": {"InitState": {}}}})" : "}}") + shared +
                        "}",
                    [&](SlotStage& s) {
                        s.Host->Files.Add("test/main.lua", script);
                        if (prepare) prepare(s);
                    }) {
        Play(0.2);
        Api.DispatchEvent(CoreEvents::INIT_COMPLETE);
    }

    Ref<LuaScript> Script() { return Game().Service<LuaGameScriptsManager>().GetScript("gamescript"); }
    double Run(const std::string& function, double maxSeconds = 10) {
        const RoutineId running = Api.StartRoutine(Script()->Run(function));
        double seconds = 0;
        for (; world.Routines.IsRunning(running) && seconds < maxSeconds; seconds += 0.01) Play(0.01);
        return seconds;
    }
    // What the function returns, or the message it fails with.
    std::string Ask(const std::string& function) {
        try {
            return Script()->Call(function).ToString();
        } catch (const Exception& e) {
            return e.Message();
        }
    }
};

} // namespace ZodaDerira2::Testing
