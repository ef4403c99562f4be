// Tests a live event whose images and sounds are downloaded instead of being installed with the game.
#include "client/fixtures/AssetStage.h"
#include "client/fixtures/GameFixture.h"
#include "client/fixtures/PatchService.h"
#include "engine/ui/Image.h"
#include "game/player/PlayerCommands.h"
#include "game/tutorial/TutorialCommands.h"
#include "runtime/io/Files.h"
#include "screens/audio/QzAudioManager.h"

namespace Brackwen::Client {
namespace {

constexpr const char* cBadge = "UI/NavHUDLayer/NavigationHUD/Roundels/Column/Events/Lantern";

constexpr const char* cBadgeTemplate = R"({"name": "Lantern", "place": {"size": [120, 146]},
    "components": [{"type": "RelativeBindingContainer"},
                   {"type": "TimelinePlayer", "_timeline": "Lantern/Swing", "Wrap": "Loop", "PlaysWhenEnabled": true}],
    "children": [{"name": "Lamp", "place": {"size": [108, 108]}, "components": [
        {"type": "Image", "_picture": "lantern/lamp"}, {"type": "Button"},
        {"type": "ButtonControl", "DataKey": ".", "Result": "DataAction", "ActionName": "Goto"}]}]})";
constexpr const char* cSwing = R"({"tracks": [{"name": "Swing", "fields": [
    {"target": "Lamp", "field": "place.turn.z", "keys": [[0, -20], [0.5, 20], [1, -20]]}]}]})";
constexpr const char* cLamp = R"(<svg xmlns="http://www.w3.org/2000/svg" width="30" height="40">
    <ellipse cx="15" cy="20" rx="15" ry="20" fill="#ff4020"/></svg>)";
constexpr const char* cEvent = R"({"apple_harvest": {
    "main_page_prefab": "Events/Page", "roundel_prefab": "UI/Lantern/Badge",
    "roundel_deep_link_uri": "internal://intent/event?target=main", "roundel_priority": 2,
    "strings": {"title": "^Lanterns^"}, "images": {"icon": "lantern/lamp", "background": "lantern/lamp"},
    "audio_data": {"additional_soundbanks": ["lantern"],
                   "audio_cues": {"event_room_hub": {"audio_name": "Play_lantern"}}}}})";

struct DownloadedEventTest : GameFixture {
    Testing::AssetServer assets, live;
    Testing::PatchService patches;

    DownloadedEventTest() {
        live.AddBundle("lantern", {{"UI/Lantern/Badge", cBadgeTemplate},
                                   {"lantern/lamp", cLamp},
                                   {"animations/Lantern/Swing", cSwing},
                                   {"sounds/lantern/Play_lantern",
                                    ReadTextFile(Engine::InProject("Data/sounds/common/Play_ui_countdown_tick.ogg"))}});
        assets.ServeStart();
        assets.Serve("/live_1", live.ManifestText());
        assets.Serve("/lantern_1", live.ContentOf("lantern_1"));
        patches.Offer("v1", {{"lantern", JsonObject{{"event_hud_data", JsonValue::Parse(cEvent)}}}});
        install = [this](Container& services) {
            const auto config = services.Resolve<Config::QzConfig>();
            config->Merge(patches.Config());
            config->SetValue("development_asset_url", assets.Url().substr(0, assets.Url().size() - 1));
        };
    }
    // Plays until `isDone` returns true. Sleeps between frames, because the network runs in real time.
    void PlayUntil(const std::function<bool()>& isDone) {
        for (int32_t frames = 0; frames < 6000 && !isDone(); ++frames) {
            game->Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(isDone());
    }
};

TEST_F(DownloadedEventTest, TheBadgeIsAnimatedAndItsSoundPlays) {
    Start();
    PlayUntil([this] { return IsInLobby(); });
    Do(New<DEBUG_DisableFTUECmd>());
    Do(New<DEBUG_GainPlayerLevelCmd>(1));
    PlayUntil([this] { return IsOpen(cBadge); });

    const std::string lamp = std::string(cBadge) + "/Lamp";
    EXPECT_EQ(game->Get<Engine::Image>(lamp).GetPicture()->Size(), (Engine::Vec2{30, 40}));
    const float turn = game->Find(lamp).Place.turn.z;
    game->Play(0.2);
    EXPECT_NE(game->Find(lamp).Place.turn.z, turn);

    const auto audio = game->Played.Services().Resolve<QzAudioManager>();
    PlayUntil([&] { return audio->PostEvent("Play_lantern") != 0; });
}

} // namespace
} // namespace Brackwen::Client
