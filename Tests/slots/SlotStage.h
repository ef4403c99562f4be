#pragma once
// A slot machine in a test: its configuration as a string, a host that answers what the test says, and a clock of its
// own.
//
//     SlotStage stage(R"({"Stages": {"Entry": {"Strategies": {…}, "States": {"InitState": {…}}}}})");
//     stage.Host->Replies["spin"] = R"({"TotalPayout": 500})";          // for requests whose path ends with "spin"
//     stage.Play(0.5);                                                  // seconds, in frames of 10 ms
//     EXPECT_EQ(stage.Game().CurrentState, "Spin");
//     EXPECT_EQ(stage.Get<ReelLamp>("Lamp1").…, …);
//     stage.Call("Lamp1 Blink 5");
//     stage.Player().Tap("Panel/GameRoot/StrategyNode/SpinButton");
//     WritePng("/tmp/seen.png", stage.Player().Picture());              // what the player sees
//
// The machine is called "test". If its configuration has no "GameData", it doesn't request its state. Files that the
// test doesn't provide are taken from the game.
#include "engine/TestWorld.h"
#include "engine/animation/AnimationFiles.h"
#include "engine/animation/Clip.h"
#include "engine/playing/VirtualPlayer.h"
#include "engine/templates/Templates.h"
#include "slots/game/GameApi.h"
#include "slots/stages/GameViewController.h"

namespace ZodaDerira2::Testing {

class TestHost final : public Object, public IGameApiContract {
public:
    TestHost(World& world, Engine::Templates& shipped) : _world(world), _shipped(shipped) {}

    Dictionary<std::string, std::string> Files; // "bundle/path" → text; the next four have the same keys
    Dictionary<std::string, Ref<SceneObject>> Templates;
    Dictionary<std::string, Ref<Picture>> Pictures;
    Dictionary<std::string, Ref<Sound>> Sounds;
    Dictionary<std::string, Ref<Clip>> Clips; // videos
    Dictionary<std::string, std::string> Replies;
    std::vector<RequestData> Requests;
    double Delay = 0; // seconds before each answer
    int64_t Balance = 1000, Claimed = 0;
    bool IsPaused = false;
    bool HasNoCover = false; // the host doesn't cover the machine's start
    bool WantsDebugHUD = false;
    int32_t Level = 1;
    Ref<ICheatView> Cheats;                     // null if the program has no panel for them
    std::optional<std::vector<int32_t>> Levels; // the level that each bet needs
    Ref<IProgressivesMetaModel> Jackpots;       // null if there are no pools

    Routine PerformRequest(RequestData request, TextCallback success, TextCallback failure) override;
    using IGameApiContract::GetAssetFromBundle;
    RoutineId GetAssetFromBundle(const Type& type, std::string bundle, std::string path, AssetCallback success,
                                 TextCallback failure) override;
    RoutineId GetStringFromFile(std::string bundle, std::string path, TextCallback success,
                                TextCallback failure) override;
    int64_t GetCurrencyBalance() const override { return Balance; }
    void ClaimCurrency(int64_t amount) override { Claimed += amount; }
    bool SpendCurrency(int64_t amount, bool) override;
    bool ShouldPauseGameplay() const override { return IsPaused; }
    bool EnableTransitionFlow() const override { return HasNoCover; }
    bool ShowDebugHUD() const override { return WantsDebugHUD; }
    int32_t PlayerLevel() const override { return Level; }
    Ref<ICheatView> CheatView() const override { return Cheats; }
    Ref<IProgressivesMetaModel> ProgressivesMetaModel() const override { return Jackpots; }
    std::optional<std::vector<int32_t>> BetTierUnlockLevels() const override { return Levels; }

private:
    World& _world;
    Engine::Templates& _shipped;
};

class SlotStage : public Engine::Testing::TestWorld {
public:
    // `prepare` may give the host more files before the machine begins.
    explicit SlotStage(const std::string& configuration, const std::function<void(SlotStage&)>& prepare = {});
    ~SlotStage() { Game().Stored = nullptr; } // saves the stored values while the folder still exists

    Engine::Testing::TestFolder Folder;
    Engine::Templates Screens;
    AnimationFiles Motions;
    Ref<TestHost> Host;
    GameApi& Api;

    RoutineId Start(); // starts the machine again; the constructor has started it once
    SlotGame& Game() const { return *Api.Game(); }
    GameViewController& View() const { return *Api.Owner().GetBelow<GameViewController>(); }
    VirtualPlayer& Player(); // the first call adds a screen and fingers
    void Play(double seconds);
    Bitmap Picture() { return Player().Picture(); }
    Ref<SceneObject> Read(const std::string& json);               // reads a template, written as in a file
    double Call(const std::string& line, double maxSeconds = 10); // waits for the line's end; returns the seconds
    template<class T> T& Get(const std::string& strategy) const {
        return dynamic_cast<T&>(*View().Strategies().At(strategy));
    }

private:
    std::unique_ptr<VirtualPlayer> _player;
    int32_t _read = 0;
};

} // namespace ZodaDerira2::Testing
