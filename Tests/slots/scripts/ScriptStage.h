#pragma once
// A slot machine that runs a test's game script, and collects the warnings and errors that are logged.
//
//     ScriptStage stage(R"(function Bonus() Wait(0.5) LogWarning("done") return 5 end)");
//     stage.Run("Bonus");                          // waits until the function ends; returns the elapsed seconds
//     EXPECT_EQ(stage.Take(), "done\n");
//     EXPECT_EQ(stage.Ask("Bonus"), "5");          // the function's result, or its error message
#include "slots/FaultLog.h"
#include "slots/SlotStage.h"
#include "slots/scripts/LuaGameScriptsManager.h"

namespace ZodaDerira2::Testing {

struct ScriptStage : FaultLog, SlotStage {
    // `stage` contains additional JSON members of the machine's only stage, and `shared` of the whole configuration.
    // Unless empty, both begin with a comma.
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
    // Returns the function's result, or the error message if it throws.
    std::string Ask(const std::string& function) {
        try {
            return Script()->Call(function).ToString();
        } catch (const Exception& e) {
            return e.Message();
        }
    }
};

} // namespace ZodaDerira2::Testing
