#include "slots/scripts/ScriptStage.h"

namespace ZodaDerira2::Testing {
namespace {

TEST(ScriptsTest, AStateOfAScriptPlaysABonus) {
    ScriptStage stage(R"(
function OnLamp(n) Wait(0.2) DispatchEvent("Lit", n + 1, "long") end
function Bonus()
  RegisterForEvent("Lamp", OnLamp)
  Wait(0.5) SetWritableModelValue("Lives", 3, "int")
  DispatchEvent("Lamp", 3.5, "int")
  Actions.RunJsonSequence("Entry", "Shine")
  DispatchEvent("CHANGE_STATE", "Idle")
end)",
                      R"(, "Strategies": {"Reels": {"Type": "BaseViewStrategy"}},
                         "ExternalSequences": {"Shine": ["wait Reels Wait 0.3"]},
                         "States": {"InitState": {"Transition": {"Go": "Bonus"}}, "Idle": {}})");
    std::map<std::string, std::pair<double, Value>> heard;
    double now = 0;
    for (const std::string event : {"Lamp", "Lit"})
        stage.Api.RegisterEvent(event, [&, event](const Value& data) { heard[event] = {now, data}; });
    stage.Api.DispatchEvent(CoreEvents::CHANGE_STATE, std::string("Go"));
    while (now < 3 && stage.Game().CurrentState != "Idle") stage.Play(0.01), now += 0.01;
    EXPECT_EQ(stage.Game().Values.Get<int32_t>("Lives"), 3);
    EXPECT_NEAR(heard["Lamp"].first, 0.5, 0.03);
    EXPECT_EQ(heard["Lamp"].second, Value(4));
    EXPECT_NEAR(heard["Lit"].first, 0.7, 0.05);
    EXPECT_EQ(heard["Lit"].second, Value(int64_t{5}));
    EXPECT_NEAR(now, 0.8, 0.1);
    EXPECT_EQ(stage.Take(), "");
}

// Scripts may come from strangers. Each of these gets an error in the log, and the machine goes on.
TEST(ScriptsTest, HostileScriptsAreEnded) {
    const std::pair<const char*, const char*> cScripts[] = {
        {"io.open('/etc/passwd')", "global 'io'"},
        {"os.execute('true')", "field 'execute'"},
        {"os.remove('x')", "field 'remove'"},
        {"require('x')", "global 'require'"},
        {"dofile('x')", "global 'dofile'"},
        {"debug.getregistry()", "global 'debug'"},
        {"package.loadlib('x', 'y')", "global 'package'"},
        {"assert(load('\\27Lua', 'x', 'b'))", "attempt to load a binary chunk"},
        {"while true do end", "runs for too long"},
        {"while true do pcall(function() while true do end end) end", "runs for too long"},
        {"while true do local c = coroutine.wrap(function() while true do end end) pcall(c) end", "runs for too long"},
        {"while true do Log('x') end", "runs for too long"},
        {"return ('a'):rep(200):find(('a*'):rep(50) .. 'b')", "runs for too long"},
        {"local t = {} while true do t[#t + 1] = ('x'):rep(1e6) .. #t end", "not enough memory"},
        {"local t, i = {}, 6e7 while i > 1 do local ok, x = pcall(string.rep, 'x', i) if ok then t[#t + 1] = x else i "
         "= i // 2 end end "
         "YieldFunc(function() DispatchEvent('None', 'x') end)",
         "not enough memory"}, // the game needs some for this
        {"return ('x'):rep(1e9)", "too long"},
        {"return (''):rep(1e18)", "too long"},
        {"table.insert(setmetatable({}, {__len = function() return 1e15 end}), 1, 1)", "length of its own"},
        {"table.move({}, 1, 1e15, 2)", "too many"},
        {"setmetatable({}, {__gc = function() while true do end end})", "finalizers"},
        {"getmetatable('').__index.rep = nil", "index a boolean"},
        {"error(setmetatable({}, {__tostring = error}))", "table"},
        {"local function f() return f() + 1 end f()", "too many calls"},
        {"setmetatable(_G, {__newindex = error, __index = error}) nothing = 1", "bad argument"},
        {"local t = {} t.t = t SerializeModel(t)", "part of itself"},
        {"RegisterForEvent('Loop', function() DispatchEvent('Loop') end) DispatchEvent('Loop')", "overflow"},
    };
    std::string source = "function Answer() return 5 end\n";
    for (size_t i = 0; i < std::size(cScripts); ++i)
        source += "function F" + std::to_string(i) + "() " + cScripts[i].first + " end\n";
    ScriptStage stage(source);
    for (size_t i = 0; i < std::size(cScripts); ++i) {
        stage.Run("F" + std::to_string(i), 1);
        const std::string log = stage.Take();
        EXPECT_NE(log.find(cScripts[i].second), log.npos) << cScripts[i].first << "\n" << log.substr(0, 300);
    }
    EXPECT_EQ(stage.Ask("Answer"), "5"); // the script still works
}

// The machine's end closes the interpreter, also if a script asks for it, and one waits.
TEST(ScriptsTest, AScriptMayEndItsMachine) {
    ScriptStage stage(R"(
function Hold() RegisterForEvent("Later", function() LogWarning("heard") end) Wait(0.1) LogWarning("alive") end
function Leave() DispatchEvent("Bye") Wait(0.1) LogWarning("alive") end)");
    stage.Api.RegisterEvent("Bye", [&](const Value&) { stage.Api.DestroyGame(); });
    const auto script = stage.Script();
    script->Start(script->Function("Hold"));
    script->Start(script->Function("Leave"));
    stage.Api.DispatchEvent("Later");
    stage.Play(0.5);
    EXPECT_EQ(stage.Take(), "");
}

} // namespace
} // namespace ZodaDerira2::Testing
