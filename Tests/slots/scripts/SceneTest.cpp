#include "engine/ui/Label.h"
#include "runtime/tasks/UnseenFailures.h"
#include "slots/bonus/JackpotMachine.h"
#include "slots/model/SpinModels.h"
#include "slots/scripts/ScriptStage.h"
#include "slots/scripts/ServiceFaces.h"

namespace ZodaDerira2::Testing {
namespace {

// A slot machine with a tagged coin. The coin has a button, a number on its face, and an inactive back.
struct ScriptSceneTest : testing::Test {
    static constexpr const char* cCoin = R"({"name": "Coin", "place": {"position": [10, 20], "depth": 3},
        "components": [{"type": "TagComponent", "Tag": "Coin"}, {"type": "BaseButton"}, {"type": "Label"}],
        "children": [{"name": "Face", "components": [{"type": "Label", "_text": "5"}]},
                     {"name": "Back", "active": false}]})";

    static void Prepare(SlotStage& stage) {
        stage.world.Inject = [](Component& part) { // the program translates labels in the same way
            auto* label = dynamic_cast<Label*>(&part);
            if (label && label->_text == "5") label->_text = "five";
        };
        stage.Host->Templates.Add("test/Coin", stage.ReadTemplate(cCoin));
        stage.Host->Pictures.Add(
            "test/White",
            New<Picture>("White", "White", "<svg xmlns='http://www.w3.org/2000/svg' width='4' height='4'/>"));
        const auto root = stage.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot");
        stage.ReadTemplate(cCoin)->Instantiate(root.Get());
    }
    // Runs each line as a function of the same script, and checks its result.
    static void Expect(std::initializer_list<std::pair<const char*, const char*>> lines) {
        std::string script = "local coin\n";
        int32_t count = 0;
        for (const auto& [line, answer] : lines)
            script += Format("function F{0}() coin = coin or GetObjectWithTag('Coin') {1} end\n", count++, line);
        ScriptStage stage(script, "", "", &Prepare);
        count = 0;
        for (const auto& [line, answer] : lines) {
            EXPECT_EQ(stage.Ask(Format("F{0}", count++)), answer) << line;
            stage.Play(0.02);
        }
    }
};

TEST_F(ScriptSceneTest, ScriptsMoveAndChangeObjects) {
    Expect({
        {"return coin.Name .. coin.ChildCount .. coin.LocalPosition.z", "Coin23.0"},
        {"coin.LocalPosition.x = 99 return coin.LocalPosition.x", "10"}, // LocalPosition returns a copy
        {"coin.LocalPosition = coin.LocalPosition + Vector3(1, 2, 3) * 2 return coin.LocalPosition.y", "24"},
        {"coin.Transform.Position = Vector3(5, 6, 0) return coin.Position == Vector3(5, 6, 0)", "True"},
        {"coin.EulerAngles = Vector3(0, 0, 90) return math.floor(coin.Right.y + 0.5)", "1"},
        {"coin.Up = Vector3(0, 2, 0) return math.floor(coin.LocalEulerAngles.z + 0.5)", "0"},
        {"coin:Rotate(Vector3(0, 0, 30)) coin.Rotate(Vector3(0, 0, 15)) return math.floor(coin.EulerAngles.z + 0.5)",
         "45"},
        {"coin:RotateAround(coin.Position, Vector3(0, 0, 1), -45) return math.floor(coin.Rotation.w + 0.5)", "1"},
        {"coin:Translate(Vector3(1, 1, 0), 0) return coin.Position.x", "6"},
        {"coin.EulerAngles = Vector3(0, 0, 90) coin:Translate(Vector3(1, 0, 0), nil) coin:Translate(Vector3(0, -1, 0)) "
         "coin.EulerAngles = Vector3(0, 0, 0) return math.floor(coin.Position.x + 0.5)",
         "8"},
        {"coin:Find('Face'):SetActive(false) return coin:Find('Face').ActiveSelf", "False"},
        {"coin:SetChildrenActive(true) return coin:GetChild(1).ActiveSelf", "True"},
        {"return coin:GetChild(2) == nil and coin:Find('None') == nil", "True"},
        {"coin:SetLayersOfChildren(5) return coin:GetChild(0).Layer", "5"},
        {"coin:SetText('7') return coin:GetComponent('Label')._text", "7"},
        {"coin:GetComponent('Label')._size = 12 return coin:GetComponent('Label')._size", "12"},
        {"return coin:GetComponentsInChildren('Label').Count", "2"},
        {"return coin:GetComponentsInChildren('Animator') == nil", "True"},
        {"local all = {[coin] = 3} return all[GetObjectWithTag('Coin')]", "3"},
        {"return GetObjectWithTag('Coin', 'Face').Transform.Parent == coin", "True"},
        {"return coin.Root.Parent == nil", "True"}, // scripts can't reach objects outside of the machine
        {"return coin:GetComponent('Screen') == nil", "True"},
        {"return (Vector3(3, 4, 0) / 2).magnitude + Vector2.Distance(Vector2(1, 1), Vector2.one)", "2.5"},
        {"return coin.Nothing", "test/main:25: SceneObject has no Nothing."},
        {"local b = SceneObject('B') b.Position = Vector3.zero b:LookAt(Vector2(3, 4)) return (b.Forward * 5 - "
         "Vector3(3, "
         "4, 0)).magnitude < 0.001",
         "True"},
        {"local s = CreateViewStrategy('Turn', 'ReelSpinStrategy') s:SetReelStrip({0, 1}) return s.ReelStrip.Count",
         "2"},
    });
}

TEST_F(ScriptSceneTest, ScriptsUseComponentsAndUtilities) {
    Expect({
        {"coin:AddComponent('Body') local b = coin:GetComponent('Body') b:AddForce(Vector3(0, 10, 0), 1) return "
         "b.Velocity.y",
         "10"},
        {"local b = coin:GetComponent('Body') b.AngularVelocity = 90 return b.Spin.z", "90"},
        {"coin:AddComponent('Image') local i = coin:GetComponent('Image') i.FlipX = true return i.FlipX and "
         "i.LightmapIndex",
         "-1"},
        {"local i = coin:GetComponent('Image') i.LightmapIndex = 4 return i.LightmapIndex", "4"},
        {"local i = coin:GetComponent('Image') i.ProbeAnchor = coin return i.ProbeAnchor == coin", "True"},
        {"local m = coin:GetComponent('Image').Material m:SetFloat('_glow', 1) return coin:GetComponent('Image')._glow",
         "1"},
        {"local m = coin:GetComponent('Image').Material m.color = Color.red "
         "coin:GetComponent('Label').Material.color = Color.green return m:GetColor().g",
         "0"},
        {"local i = coin:GetComponent('Image') i.SortingLayerName = 'HUD' i.SortingOrder = 7 return i._order",
         "1600007"},
        {"local i = coin:GetComponent('Image') i.SortingOrder = -1 return i.SortingLayerName .. i.SortingOrder",
         "HUD-1"},
        {"local l = coin:GetComponent('Label') l:SetColor(255.9, 300, 0, -1) return math.floor(l._color.a + l._color.g "
         "* 255 + 0.5)",
         "45"},
        {"local t = Texture2D.WhiteTexture t:SetPixel(1, 2, Color(1, 0, 0, 1)) t:Apply() "
         "local i = coin:GetComponent('Image') i.Sprite = Sprite.Create(t, Rect(1, 2, 2, 1), Vector2.zero) "
         "local seen = i.Sprite:GetPixel(0, 0).g .. i.Sprite:GetPixel(1, 0).g .. i.Sprite.Width "
         "t:SetPixel(1, 2, Color(1, 1, 0, 1)) t:Apply() return seen .. i.Sprite:GetPixel(0, 0).g",
         "0.01.021.0"},
        {"local all = {} for n = 1, 4 do all[n] = Texture2D.WhiteTexture end " // two rows of two
         "local r = Texture2D.BlackTexture:PackTextures(all, 0, 8) return r.Count .. r[1].x .. r[2].y",
         "40.50.5"},
        {"local i = coin:GetComponent('Image') local t = i.Sprite.Texture "
         "local s = Sprite.Create(t, Rect(3, 0, 1, 4), Vector2.one) s.name = 'Edge' i.Sprite = s "
         "return i.Sprite.Rect.x .. i.Sprite.Pivot.y .. i.Sprite.name",
         "3.04.0Edge"},
        {"local i = coin:GetComponent('Image') return i.Sprite == i.Sprite and i.Sprite ~= Texture2D.WhiteTexture and "
         "i.Sprite.instanceID == i.Sprite:GetInstanceID()",
         "True"},
        {"coin:AddComponent('Animator') coin:AnimationPlay('None') coin:AnimationCrossFade('None', 1) "
         "coin:GetComponent('Animator'):Play('None') return 1",
         "1"},
        {"coin:AddComponent('EffectsUtilityTool') local t = coin:GetComponent('EffectsUtilityTool') t.Enabled = false "
         "t.enableTransforming = true t.resetTransformingOnDisable = true t.obj = {coin, coin} t.Enabled = true "
         "t.obj = {} t.Enabled = false return 1",
         "1"},
        {"coin:AddComponent('LineRendererPath') coin:AddComponent('FillLineRenderer') "
         "coin:GetComponent('FillLineRenderer')._points = 2147483647 return "
         "coin:GetComponent('LineRendererPath').points.Count",
         "1001"},
        {"local b = coin:GetComponent('BaseButton') b:ApplyButtonPressedEventCallback(function() pressed = 'f' end) "
         "b:ApplyButtonPressedEventCallback(function(x) pressed = (pressed or '') .. x.SceneObject.Name end) "
         "b:ChangeState(2) return pressed",
         "Coin"},
        {"local i, b = coin:GetComponent('Image'), coin:GetComponent('BaseButton') i.FlipX = true "
         "coin:SetActive(false) b:ChangeState(0) b:ChangeState(1) coin:SetActive(true) return i.FlipX",
         "True"},
        {"coin:AddComponent('DragSlider') local s = coin:GetComponent('DragSlider') local f = function() end "
         "s:AddMovingEvent(f) s:RemoveMovingEvent(f) return pcall(s.AddEndDragEvent, f)",
         "False"},
        {"coin.Transform:SetUpdateCallback(function(n) counted = n end, 5) coin:SetUpdateCallback(error) "
         "coin:GetComponent('Label'):SetUpdateCallback(function() also = 1 end) SceneObject('Lost', coin):Destroy() "
         "return 1",
         "1"},
        {"return counted + also .. tostring(coin:Find('Lost'))", "6nil"},
        {"coin:AddComponent('PulseScale') local p = coin:GetComponent('PulseScale') "
         "p:SetUpdateCallback(function() also = 2 end) p:SetOnDestroyCallback(function() ended = 1 end) p:Destroy() "
         "return 1",
         "1"},
        {"return also + ended", "2"},
        {"return pcall(RegisterForEvent, 'Late', nil)", "False"}, // null handlers are rejected during registration
        {"local r = Rect(1, 2, 3, 4) r.width = 7 return r.x .. r.width", "1.07.0"},
        {"return tostring(Vector3(1, 2.5, 0)) .. tostring(coin:GetComponent('Label'))", "(1, 2.5, 0)Coin"},
        {"local p = GetPlayerPrefsManager() p:SetLong('Best', 5e9) return p:GetLong('Best') + p:GetInt('None', 1)",
         "5000000001"},
        {"return NumberFormatter.FormatNumber(1999, NumberFormatter.FORMATTING.SHORT, 4)", "1.9K"},
        {"local f = NumberFormatter.FORMATTING return NumberFormatter.FormatNumber(1500, f.SHORT + f.SPACE_IN_BETWEEN, "
         "4)",
         "1.5K"},
        {"return NumberFormatter.FormatNumber(12.5, NumberFormatter.FORMATTING.LONG_NO_COMMAS, 4)", "12.5"},
        {"return NumberFormatter.FormatNumber(1500, {}) + 1", "1501"},
        {"return bit32.band(6, 3) + bit32.lshift(1, 31) + bit32.arshift(-8, 1) % 16", "2147483662"},
        {"return bit32.arshift(5, 63) .. ' ' .. bit32.arshift(-8, 64) .. ' ' .. bit32.arshift(3, -1)",
         "0 4294967295 6"},
        {"return bit32.arshift(-8, -64)", "0"},
        {"return string.format('%d%% %.1f %s', -2.75, 2.5, 'of') .. ('%02d'):format(7)", "-2% 2.5 of07"},
        {"return collectgarbage() + collectgarbage('count') > 0", "True"},
        {"return SerializeModel({b = {1.5, 'x'}})", R"({"b":{"1":1.5,"2":"x"}})"},
        {"return SerializeModel({f = print})", R"({"f":""})"},
        {"return SerializeModel() .. SerializeModel(nil)", R"({}"")"},
        {"return SerializeModel({v = Vector3(1.5, 2.5, 3.5)})", R"({"v":{"x":1.5,"y":2.5,"z":3.5}})"},
        {"local t = Texture2D.WhiteTexture local s = Sprite.Create(t, Rect(0, 0, 4, 2), Vector2(0, 1)) t.name = 'Sky' "
         "return s.Texture:ToString() .. s.Pivot.x .. s.Pivot.y",
         "Sky0.02.0"},
        {"local s = Sprite.Create(Texture2D.WhiteTexture, Rect(2, 1, 2, 2), Vector2(0, 1)) return s.Rect.x .. s.Rect.y "
         ".. s.Bounds.y .. s.Vertices[2].x .. s.UV[0].x",
         "2.01.0-2.02.00.5"},
        {"local t = Texture2D.WhiteTexture local p = t:GetPixels32()[0] p.g = 51 t:SetPixels32(0, 0, 1, 1, {p}) "
         "return p.r .. math.floor(t:GetPixel(0, 0).g * 100 + 0.5)",
         "25520"},
        {"return coin._parentScript == Time.ParentScript and Actions.ExecuteRoutine(coin._parentScript, nil) ~= nil",
         "True"},
        {"local s = CreateViewStrategy('Light', 'SlotSymbolHighlight') s.waitTime = 2 return s.waitTime + s.WaitTime",
         "4"},
        {"local s = CreateViewStrategy('Main', 'MainViewAdapterStrategy') s.HasShownBoostDialog = 1 return "
         "s.HasShownBoostDialog",
         "1"},
        {"local s = CreateViewStrategy('Spin', 'SpinButtonStrategy') return s.SpinButtonObject == nil and "
         "s.CurrentSpinButtonState == nil",
         "True"},
        {"local s = CreateViewStrategy('Pay', 'WinCelebrationStrategy') s.IsPlaying = true return s.IsPlaying", "True"},
        {"local s = CreateViewStrategy('Table', 'PaytableDialogStrategy') s.CardXOffset = 9 return s.CardXOffset == "
         "nil",
         "True"},
        {"local p = GetPlayerPrefsManager() p:SetInt('Old', 1) p:DeleteAll() return p:HasKey('Old')", "False"},
    });
}

TEST_F(ScriptSceneTest, BoundsEncloseRotatedImages) {
    ScriptStage stage("function Width() local b = SceneObject('B') b:AddComponent('Image') "
                      "b.EulerAngles = Vector3(0, 0, 45) local i = b:GetComponent('Image') i.Size = Vector2(10, 10) "
                      "return math.floor(i.Bounds.width * 10) end",
                      "", "", &Prepare);
    stage.Player();
    EXPECT_EQ(stage.Ask("Width"), "141");
}

// These components are only controlled by scripts.
TEST_F(ScriptSceneTest, ScriptsDriveMetersAndJackpotCounters) {
    static constexpr std::tuple<const char*, const char*, const char*> cCases[] = {
        {"RollUpTextField", "it:SetRollUpTarget(1500, true) return text()", "1,500"},
        {"RollUpTextField", "local id = it:AddClaim(70) it:RedeemRollup(id) return it:GetRollupTarget()", "70"},
        {"ProgressBarController", "it:SetProgressMeter(0.5) return it.PercentProgress", "0.5"},
        {"ProgressBarController", "YieldIEnum(it:TweenMeterProgress(1, 0.1)) seen = it.PercentProgress", "1"},
        {"ProgressiveTicker", "it:Initialize(1000000, false) WaitEndOfFrame() Wait(0.2) seen = text()", "950,"},
        {"ProgressivePoolCounterView", "it:SetPool(pool) return text()", "9,000"},
        {"ProgressivePoolCounterView",
         "it:SetPool(pool, false) it.BetTier = 2 it:Disable(70) return text() .. it.BetTier", "702"},
        {"ProgressivePoolCounterView", "it:Disable() return text()", ""},
    };
    std::string script = "local it\nfunction text() return it.SceneObject:GetComponent('Label')._text end\n"
                         "function Seen() return seen end\n";
    for (size_t i = 0; i < std::size(cCases); ++i)
        script += Format("function F{0}() local box = SceneObject('Box') box:AddComponent('Label') "
                         "box:AddComponent('{1}') it = box:GetComponent('{1}') {2} end\n",
                         i, std::get<0>(cCases[i]), std::get<1>(cCases[i]));
    ScriptStage stage(script, "", "", &Prepare);
    const auto pool = New<Pool>();
    pool->state.Jackpot = 9000;
    stage.Script()->SetGlobal("pool", Value(LuaPool{pool}));
    for (size_t i = 0; i < std::size(cCases); ++i) {
        const auto& [type, line, answer] = cCases[i];
        std::string given = stage.Ask(Format("F{0}", i));
        stage.Play(0.5);
        if (given.empty()) given = stage.Ask("Seen");
        EXPECT_TRUE(given.starts_with(answer)) << type << ": " << line << "\n" << given << stage.Take();
    }
}

// Each script starts an action, waits until it ends, and stores a result in `seen`.
TEST_F(ScriptSceneTest, ScriptsWaitUntilTheirActionsHaveEnded) {
    struct {
        const char* script;
        double seconds;
        const char* answer;
    } static const cWaits[] = {
        {"coin:LocalPositionTo(Vector3(50, 0, 0), 0.3, true) seen = coin.LocalPosition.x", 0.3, "50"},
        {"coin:TweenLocalScaleTo(0.2, Vector3(2, 2, 2)) seen = coin.LocalScale.x", 0, "1"},
        {"coin:RollUpText('{0} chips', 0, 1500, 0.4, 0.1) seen = coin:GetComponent('Label')._text", 0.5, "1,500 chips"},
        {"coin:RollUpText('{0}', 0, 9, 5, 0, 1, false) coin:RollUpTextInstant('{0}', 1500, 4) Wait(0.1) "
         "seen = coin:GetComponent('Label')._text",
         0.1, "1,500"},
        {"YieldIEnum(StartNLoopsFromSceneObject(coin, 'LocalRotateToLoop', {Vector3(0, 0, 90), 0.1, EaseType.Linear}, "
         "3)) "
         "seen = math.floor(coin.LocalEulerAngles.z + 0.5)",
         0.35, "270"},
        {"DontYieldIEnum(StartInfiniteLoopFromSceneObject(coin, 'LocalTranslateForwardLoop', {100, 0})) Wait(0.1) "
         "StopLoop(coin, 'LocalTranslateForwardLoop') seen = coin.LocalPosition.z > 5",
         0.1, "True"},
        {"seen = '' YieldIEnum(Actions.Lerp(0, 10, 0.1, function(v) seen = v end))", 0.1, "10"},
        {"seen = Actions.LerpValue(0, 10, 5, 10)", 0, "5"},
        {"seen = Actions.LoopFunc('turn', coin, 'RotationTo') ~= nil", 0, "True"},
        {"local c = Actions.AttachObject('test', 'Coin', 'New', nil, Vector3(1, 2, 3), true, nil, nil, Vector3(2, 2, "
         "1)) "
         "seen = c.Name .. c.LocalScale.x .. c.Transform.Parent.Name .. c:Find('Face'):GetComponent('Label')._text",
         0.01, "New2.0GameRootfive"},
        {"seen = tostring(LoadAssetFromBundle('test', 'None'))", 0.01, "nil"},
        {"seen = LoadAssetFromBundle('test', 'White').Width", 0.01, "4"},
        {"seen = LoadAssetFromBundle('test', 'Coin'):Find('Face'):GetComponent('Label')._text", 0.01, "five"},
        {"local c = Actions.CopySceneObject('Coin', 'Copy') seen = GetObjectWithTag('Copy') == c and c.LocalPosition.x",
         0, "0"},
        {"local c = SceneObject('Box', coin, Vector3(1, 0, 0)) Actions.DestroyObject(c, 0.2, function() seen = 'gone' "
         "end) "
         "seen = seen .. tostring(coin:Find('Box'))",
         0.2, "gonenil"},
        {"CreateViewStrategy('Extra', 'BaseViewStrategy') Yield(Extra, 'Wait', {'0.2'}) "
         "seen = GetViewStrategy('Extra') == Extra DestroyViewStrategyByName('Extra')",
         0.2, "True"},
        {"YieldFunc(function() Wait(0.1) WaitEndOfFrame() Wait(0.1) end) YieldFunc(5) seen = 1", 0.2, "1"},
        {"coin:AddComponent('Animator') coin:AnimationPlayAndWaitForEvent('None', 'Done') seen = 1", 0, "1"},
        {"local turn = coin:LocalRotateToLoop(Vector3(0, 0, 90), 0.1, EaseType.Linear) "
         "YieldIEnum(turn) YieldIEnum(turn) seen = coin.LocalEulerAngles.z",
         0.1, "90"},
        {"seen = pcall(LoadAssetFromBundle('test', 'Coin').LocalPositionTo, Vector3(), 0.1, true)", 0.01, "False"},
        {"coin:RollUpText('{0}', 0, 9, 0.1) seen = Actions.CopySceneObject(coin, 'Counted').Name", 0.1, "Counted"},
        {"coin.LocalScale = Vector3(2, 2, 1) seen = Actions.CopySceneObject(coin, 'Copy', coin).LocalScale.x", 0, "1"},
        {"local me = coroutine.running() RegisterForEvent('Pick', function(n) coroutine.resume(me, n) end) "
         "DontYieldIEnum(Actions.Lerp(0, 5, 0.2, function(n) if n == 5 then DispatchEvent('Pick', n) end end)) "
         "seen = 'pick ' .. coroutine.yield()",
         0.2, "pick 5"},
        {"for _, n in ipairs {0/0, -1/0, -5} do Wait(n) pcall(Sprite.Create, Texture2D.WhiteTexture, Rect(n, n, n, n), "
         "Vector2.zero) coin.LocalPosition = Vector3(n, n, n) coin:RollUpText('{0}', 0, 9, n) end seen = 1",
         0, "1"},
        {"Time.TimeScale = 0.5 Wait(0.1) seen = Time.TimeScale", 0.2, "0.5"},
    };
    std::string script = "function Seen() return seen end\n";
    for (size_t i = 0; i < std::size(cWaits); ++i)
        script += Format("function F{0}() coin = GetObjectWithTag('Coin') {1} end\n", i, cWaits[i].script);
    int32_t failures = 0; // number of routines that fail because of an invalid duration
    SetUnseenFailureHandler([&](const std::exception_ptr&) { ++failures; });
    ScriptStage stage(script, "", "", &Prepare);
    for (size_t i = 0; i < std::size(cWaits); ++i) {
        stage.Game().Tags.Get("Coin")->Place = {};
        EXPECT_NEAR(stage.Run(Format("F{0}", i)), cWaits[i].seconds, 0.08) << cWaits[i].script;
        EXPECT_EQ(stage.Ask("Seen"), cWaits[i].answer) << cWaits[i].script << "\n" << stage.Take();
    }
    stage.Api.DestroyGame();
    EXPECT_EQ(stage.world.GameTime.TimeScale, 1);
    SetUnseenFailureHandler(nullptr);
    EXPECT_EQ(failures, 2);
}

TEST_F(ScriptSceneTest, ClearingAScriptStopsItsActions) {
    ScriptStage stage(R"(
function Move()
  local coin = GetObjectWithTag("Coin")
  Actions.DoActions(nil, {Actions.Lerp(0, 1, 0.1, function() end), coin:LocalTranslateForwardLoop(100, 5)})
end)",
                      "", "", &Prepare);
    const float& depth = stage.Game().Tags.Get("Coin")->Place.depth;
    stage.Script()->Start(stage.Script()->Function("Move"));
    stage.Play(0.2);
    const float moved = depth;
    EXPECT_GT(moved, 3);
    stage.Game().Service<LuaGameScriptsManager>().ClearScript("gamescript");
    stage.Play(0.2);
    EXPECT_EQ(depth, moved);
}

TEST_F(ScriptSceneTest, TweensRequestsAndDestructionsOutliveTheirScript) {
    ScriptStage stage(R"(
function Move() GetObjectWithTag("Coin"):LocalPositionTo(Vector3(50, 0, 0), 0.2, true) end
function Drop() Actions.DestroyObject(SceneObject("Extra"), 0.2) end
function Ask() SendGenericNetworkRequest("known") end)",
                      "", R"(, "Models": {"ModelStrategies": ["SpinModelStrategy"]})", &Prepare);
    stage.Host->Replies["known"] = R"({"TotalPayout": 5})";
    stage.Host->Delay = 0.2;
    for (const char* function : {"Move", "Drop", "Ask"}) stage.Script()->Start(stage.Script()->Function(function));
    stage.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Entry", "", "false"}); // "false" keeps the current art
    stage.Play(0.5);
    EXPECT_FLOAT_EQ(stage.Game().Tags.Get("Coin")->Place.position.x, 50);
    EXPECT_FALSE(stage.Game().View->Find("Extra"));
    EXPECT_TRUE(stage.Game().Models.Get<ModelStrategies::SpinModelStrategy>());
}

TEST_F(ScriptSceneTest, ScriptsControlArtKeptFromThePreviousStage) {
    ScriptStage stage(R"(
local frames = 0
function Begin() GetObjectWithTag("Coin"):SetUpdateCallback(function() frames = frames + 1 end) end
function Frames() return frames > 0 end)",
                      "", "", &Prepare);
    for (int32_t times = 0; times < 2; ++times) {
        stage.Ask("Begin");
        stage.Play(0.1);
        EXPECT_EQ(stage.Ask("Frames"), "True");
        stage.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Entry", "", "false"}); // "false" keeps the current art
        stage.Play(0.5);
    }
}

} // namespace
} // namespace ZodaDerira2::Testing
