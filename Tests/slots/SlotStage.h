#pragma once
// Runs a slot machine in a test. The test passes the machine's configuration as a string, defines the replies of its
// host, and controls its clock.
//
//     SlotStage stage(R"({"Stages": {"Entry": {"Strategies": {…}, "States": {"InitState": {…}}}}})");
//     stage.Host->Replies["spin"] = R"({"TotalPayout": 500})";          // for requests whose path ends with "spin"
//     stage.Play(0.5);                                                  // seconds, in frames of 10 ms
//     EXPECT_EQ(stage.Game().CurrentState, "Spin");
//     EXPECT_EQ(stage.Get<ReelLamp>("Lamp1").…, …);
//     stage.Call("Lamp1 Blink 5");
//     stage.Player().Tap("Panel/GameRoot/StrategyNode/SpinButton");
//     WritePng("/tmp/seen.png", stage.Player().Picture());              // a screenshot
//
// The machine's name is "test". If its configuration has no "GameData", the machine doesn't request its state from the
// host. Files that the test doesn't provide are loaded from the game's data.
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

    // The keys of the first five dictionaries have the form "bundle/path".
    Dictionary<std::string, std::string> Files;
    Dictionary<std::string, Ref<SceneObject>> Templates;
    Dictionary<std::string, Ref<Picture>> Pictures;
    Dictionary<std::string, Ref<Sound>> Sounds;
    Dictionary<std::string, Ref<Clip>> Clips; // videos
    Dictionary<std::string, std::string> Replies;
    std::vector<RequestData> Requests;
    double Delay = 0; // seconds before each reply
    int64_t Balance = 1000, Claimed = 0;
    bool IsPaused = false;
    bool HasNoCover = false; // whether the machine hides its startup behind a curtain
    bool WantsDebugHUD = false;
    int32_t Level = 1;
    Ref<ICheatView> Cheats;                              // null if the host has no cheat panel
    std::optional<std::vector<int32_t>> BetUnlockLevels; // for each bet, the player level that unlocks it
    Ref<IProgressivesMetaModel> Jackpots;                // null if the host has no jackpot pools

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
    std::optional<std::vector<int32_t>> BetTierUnlockLevels() const override { return BetUnlockLevels; }

private:
    World& _world;
    Engine::Templates& _shipped;
};

class SlotStage : public Engine::Testing::TestWorld {
public:
    // `prepare` can add files and replies to the host before the machine starts.
    explicit SlotStage(const std::string& configuration, const std::function<void(SlotStage&)>& prepare = {});
    ~SlotStage() { Game().Stored = nullptr; } // saves the stored values before the folder is deleted

    Engine::Testing::TestFolder Folder;
    Engine::Templates Screens;
    AnimationFiles Motions;
    Ref<TestHost> Host;
    GameApi& Api;

    RoutineId Start(); // restarts the machine; the constructor has already started it once
    SlotGame& Game() const { return *Api.Game(); }
    GameViewController& View() const { return *Api.Owner().GetBelow<GameViewController>(); }
    VirtualPlayer& Player(); // the first call adds a screen with touch input
    void Play(double seconds);
    Bitmap Picture() { return Player().Picture(); }
    Ref<SceneObject> ReadTemplate(const std::string& json);       // parses a template in the format of template files
    double Call(const std::string& line, double maxSeconds = 10); // runs a line; returns its duration in seconds
    template<class T> T& Get(const std::string& strategy) const {
        return dynamic_cast<T&>(*View().Strategies().At(strategy));
    }

private:
    std::unique_ptr<VirtualPlayer> _player;
    int32_t _readTemplates = 0;
};

} // namespace ZodaDerira2::Testing
