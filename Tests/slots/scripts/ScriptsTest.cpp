#include "slots/scripts/ScriptStage.h"

namespace ZodaDerira2::Testing {
namespace {

TEST(ScriptsTest, AScriptFunctionRunsAsAState) {
    ScriptStage stage(R"(
function OnLamp(n) Wait(0.2) DispatchEvent("Lit", n + 1, "long") end
function Bonus()
  RegisterForEvent("Lamp", OnLamp)
  Wait(0.5) SetWritableModelValue("Lives", 3, "int")
  DispatchEvent("Lamp", 3.5, "int")
  Actions.RunJsonSequence("Entry", "Shine")
  Actions.RunJsonSequence("Entry", "Rest")
  DispatchEvent("CHANGE_STATE", "Idle")
end)",
                      R"(, "Strategies": {"Reels": {"Type": "BaseViewStrategy"}},
                         "ExternalSequences": {"Shine": ["wait Reels Wait 0.3"], "Rest": []},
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

// If no routine waits for a request, all routines continue even if the request fails.
TEST(ScriptsTest, ARequestWithoutAnAnswerStopsTheRoutineThatWaitsForIt) {
    const struct {
        const char *first, *second; // lines of a sequence
        bool continues;
    } cCases[] = {
        {"wait Script YieldFunc Report", "group Script Wait", false},
        {"call Script YieldFunc Report", "wait Script Wait 0.2", false},
        {"wait Script YieldFunc ReportWithin", "group Script Wait", false},
        {"continue Script YieldFunc Report", "wait Script Wait 0.2", true},
        {"call Script YieldFunc Listen", "wait Script DispatchEvent Seen", true},
        {"call Network GenericRequest lost", "continue Script YieldFunc Succeed", false},
        {"continue Network GenericRequest lost", "wait Script Wait 0.2", true},
    };
    for (const auto& [first, second, continues] : cCases) {
        ScriptStage stage(
            R"(
function Report() SendGenericNetworkRequest("lost") end
function ReportWithin() YieldFunc(Report) end
function Listen() RegisterForEvent("Seen", Report) end
function Succeed() Wait(0.1) SendGenericNetworkRequest("known") end)",
            Format(
                R"(, "Strategies": {{"Script": {{"Type": "JSONToLuaStrategy"}}, "Network": {{"Type": "NetworkAdapter"}}}},
                             "States": {{"InitState": {{"Transition": {{"Go": "Ask"}}}}, "Done": {{}}, "Ask": {{
                                 "EnterSequence": ["{0}", "{1}", "wait Script Wait 0.2", "wait Script SendStateTransition OnDone"],
                                 "Transition": {{"OnDone": "Done"}}}}}})",
                first, second));
        stage.Host->Replies["known"] = "{}";
        stage.Api.DispatchEvent(CoreEvents::CHANGE_STATE, std::string("Go"));
        stage.Play(8);
        EXPECT_EQ(stage.Game().CurrentState, continues ? "Done" : "Ask") << first;
    }
}

TEST(ScriptsTest, ScriptsRetryFailedRequestsAfterFiveSeconds) {
    ScriptStage stage(R"(
function Ask() SendGenericNetworkRequest("lost") end
function OnTapped() RegisterForEvent("NETWORK_REQUEST_FAILED", Ask) Ask() end
function Begin() RegisterForEvent("Tapped", OnTapped) end)");
    stage.Run("Begin");
    stage.Api.DispatchEvent("Tapped");
    stage.Play(11);
    EXPECT_EQ(stage.Host->Requests.size(), 3u);
}

// Scripts may come from untrusted sources. Each script below causes an error in the log, and the machine continues.
TEST(ScriptsTest, HostileScriptsAreStopped) {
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
        {"local t, s = {}, ('x'):rep(1e3) while true do t[#t + 1] = s:rep(1e3) end", "not enough memory"},
        {"local t = {} for _, s in ipairs {('x'):rep(1e3), 'x'} do local i = 2e4 while i > 1 do "
         "local ok, x = pcall(string.rep, s, i) if ok then t[#t + 1] = x else i = i // 2 end end end "
         "while true do YieldFunc(function() DispatchEvent('None', 'x') end) for n = 1, 20 do t[#t + 1] = {n} end end",
         "not enough memory"}, // the memory runs out inside the game's own functions
        {"return ('x'):rep(1e9)", "too long"},
        {"return (''):rep(1e18)", "too long"},
        {"table.insert(setmetatable({}, {__len = function() return 1e15 end}), 1, 1)", "runs for too long"},
        {"table.move({}, 1, 1e15, 2)", "runs for too long"},
        {"local s = ('x'):rep(1e7) while true do local t = s .. 'a' end", "runs for too long"},
        {"while true do local t = (''):rep(1e8) end", "runs for too long"},
        {"local t = {} for i = 1, 1e5 do t[i] = i * 7919 % 1000 end while true do table.sort(t) end",
         "runs for too long"},
        {"local t = {} while true do table.insert(t, 1, 1) end", "runs for too long"},
        {"local s = ('a'):rep(1e7) while true do s:find('b', 1, true) end", "runs for too long"},
        {"return ('a'):rep(1e6):find('[' .. ('b'):rep(1e6) .. ']')", "runs for too long"},
        {"local s = '[' .. ('1,'):rep(1e5) .. '1]' while true do json.parse(s) end", "runs for too long"},
        {"local s = ('a=1 '):rep(1e5) while true do load(s) end", "runs for too long"},
        {"local function f() pcall(f) pcall(f) end f()", "runs for too long"},
#if !__has_feature(address_sanitizer)
        // Only the time limit stops this script, and the limit is much longer with the address sanitizer.
        {"local s, t = ('x'):rep(2e7), ('x'):rep(2e7) while s == t do end", "runs for too long"},
#endif
        {"setmetatable({}, {__gc = function() while true do end end})", "finalizers"},
        {"getmetatable('').__index.rep = nil", "index a boolean"},
        {"error(setmetatable({}, {__tostring = error}))", "table"},
        {"local function f() return f() + 1 end f()", "too many nested calls"},
        {"setmetatable(_G, {__newindex = error, __index = error}) nothing = 1", "bad argument"},
        {"local t = {} t.t = t SerializeModel(t)", "part of itself"},
        {"local t = {} for i = 1, 60 do t = {t, t} end SerializeModel(t)", "runs for too long"},
        {"local l = LuaList() l:Add(l) SerializeModel(l)", "contain itself"},
        {"local l, t = LuaList(), {} t[1] = l l:Add(t) SerializeModel(l)", "nested too deeply"},
        {"local l = LuaList() local top = l for i = 1, 200 do l:Add(LuaList()) l = l[0] end SerializeModel(top)",
         "nested too deeply"},
        {"for i = 1, 2000 do reply.a = {} reply = reply.a end", "nested too deeply"},
        {"Object.Destroy(SceneObject('Box').Root)", "isn't the machine's own"},
        {"Actions.DestroyEngineObject(SceneObject('Box').Root:GetComponent('GameApi'))", "isn't the machine's own"},
        {"local box for i = 1, 5000 do box = SceneObject('Box', box) end", "nested too deeply"},
        {"local function tower() local top = SceneObject('Box') local low = top for i = 1, 60 do low = "
         "SceneObject('Box', low) end return top, low end local _, low = tower() tower():SetParent(low)",
         "nested too deeply"},
        {"local t = {} while true do t[#t + 1] = Texture2D.WhiteTexture t[#t]:Resize(2048, 2048) end",
         "not enough memory"},
        {"local l, s = LuaList(), ('x'):rep(4e6) while true do l:Add(s) WaitEndOfFrame() end", "not enough memory"},
        {"local s = ('x'):rep(4e6) for i = 1, 1e9 do SetWritableModelValue('Text' .. i, s) WaitEndOfFrame() end",
         "not enough memory"},
        {"local s = ('x'):rep(4e6) while true do SceneObject('Box').name = s WaitEndOfFrame() end",
         "not enough memory"},
        {"('x'):rep(1e6):gsub('x', ('y'):rep(1e3))", "not enough memory"},
        {"for i = 1, 1e9 do GetPlayerPrefsManager():SetString('Text' .. i, ('x'):rep(1e5)) end", "stored too much"},
        {"RegisterForEvent('Loop', function() DispatchEvent('Loop') end) DispatchEvent('Loop')", "causes itself"},
    };
    std::string source = "function Answer() return 5 end\n";
    for (size_t i = 0; i < std::size(cScripts); ++i)
        source += "function F" + std::to_string(i) + "() " + cScripts[i].first + " end\n";
    ScriptStage stage(source);
    stage.Script()->SetGlobal("reply", JsonValue::Parse("{}"));
    for (size_t i = 0; i < std::size(cScripts); ++i) {
        stage.Run("F" + std::to_string(i), 1);
        const std::string log = stage.Take();
        EXPECT_NE(log.find(cScripts[i].second), log.npos) << cScripts[i].first << "\n" << log.substr(0, 300);
        stage.Game().Values.Clear(); // frees the memory of the values that the script has stored
        for (const auto& made : std::vector(stage.Game().View->Children()))
            if (made->Name.starts_with("xxx")) stage.world.DestroyNow(*made);
    }
    EXPECT_EQ(stage.Ask("Answer"), "5"); // the script still works
    stage.Start();                       // a restarted machine also works
    stage.Play(0.2);
    EXPECT_EQ(stage.Ask("Answer"), "5");
}

// Each endless function is stopped once and not called again. At most one of them is stopped per frame.
TEST(ScriptsTest, EndlessFunctionsDontRunInEachFrame) {
    ScriptStage stage(R"(
function Begin()
  for i = 1, 3 do SceneObject("Box").Transform:SetUpdateCallback(function() while true do end end) end
  SceneObject("Box").Transform:SetUpdateCallback(function() seen = (seen or 0) + 1 end)
end
function Seen() return seen end)");
    stage.Run("Begin");
    const auto ended = [&] {
        size_t count = 0;
        const std::string log = stage.Take();
        for (size_t at = 0; (at = log.find("runs for too long", at)) != log.npos; ++at) ++count;
        return count;
    };
    EXPECT_LE(ended(), 1u);
    for (int frame = 0; frame < 4; ++frame) {
        stage.Frame();
        EXPECT_LE(ended(), 1u);
    }
    stage.Play(0.1);
    EXPECT_EQ(ended(), 0u);
    EXPECT_NE(stage.Ask("Seen"), "");
}

// The interpreter closes when the machine ends, even if a script ends the machine while another script is waiting.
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
