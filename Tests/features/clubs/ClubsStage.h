#pragma once
// ClubsStage runs the whole game with local services. Tests play it by touch as Ann, who is "she" in their comments.
// Other players are OnlinePlayers, which have no screen.
//
//     struct LeagueTest : ClubsStage {};
//     TEST_F(LeagueTest, …) { Tap(cClubs); WaitUntil([&] { return Sees(cChat + std::string("Window")); }); … }
#include "client/boot/MainState.h"
#include "client/boot/ScriptedGame.h"
#include "client/fixtures/CityPicture.h"
#include "client/fixtures/ClientFixtures.h"
#include "client/fixtures/OnlinePlayer.h"
#include "client/login/LoginInstaller.h"
#include "engine/TestWorld.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/device/Files.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "features/clubs/GuildDataProvider.h"
#include "features/clubs/chat/GuildChatDataProvider.h"
#include "features/lobby/MetaGameState.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubs/GuildCommands.h"
#include "game/player/Player.h"
#include "game/player/PlayerCommands.h"
#include "game/tutorial/TutorialCommands.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/effects/LootVomitProvider.h"
#include "screens/ui/toasts/Toaster.h"
#include "screens/ui/toasts/ToasterManager.h"
#include "service/LocalServices.h"

namespace Brackwen::Client {

using Engine::InputField;
using Engine::Label;
using Testing::HeadlessClient;
using Testing::LocalServices;
using Testing::OnlinePlayer;

struct ClubsStage : testing::Test {
    static constexpr const char* cClubs = "UI/NavHUDLayer/NavigationHUD/Foot/Clubs/Button";
    static constexpr const char* cPages = "UI/LocalPopupLayer2/Guilds/";
    static constexpr const char* cChat = "UI/FullScreenOverlayLayer/GuildChat/";
    static constexpr const char* cBox = "UI/GlobalPopupLayer/GenericMessageBox/Card";

    const DeferredClient::Testing::LogWatch log; // keeps expected errors out of the output
    const Engine::Testing::TestFolder folder;
    ManualClock clock{DateTime({2026, 1, 5}, DateTimeKind::Utc)};
    LocalServices services{clock, folder.path + "services", "installed"};
    bool hasRooms = true; // false: the bingo rooms on the server stop responding
    std::optional<ScriptedGame> game;

    ClubsStage() {
        services.WriteData(folder.path + "data");
        Engine::WriteFileWhole(folder.path + "player/preferences.json",
                               JsonValue(JsonObject{{EnginePrefsDrivenConfig::cHasDismissedEarlyLogin_PrefKey, 1},
                                                    {EnginePrefsDrivenConfig::cConfirmedAge_PrefKey, 42}})
                                   .ToJson());
        game.emplace(GameSettings{.data = folder.path + "data",
                                  .installed = "installed",
                                  .player = folder.path + "player",
                                  .install = &InstallLogin});
        WaitForLobby();
        Do(New<DEBUG_DisableFTUECmd>());
        Do(New<DEBUG_GainPlayerLevelCmd>(2));
        Trigger("update_hud_resources_instant");
    }

    void Frame() {
        game->Frame();
        clock.Advance(TimeSpan::FromMilliseconds(10));
        if (hasRooms) services.Backend().Rooms().Frame();
    }
    void Trigger(const char* action, const Value& parameter = {}) {
        Get<UIActionRegistry>()->TriggerAction(action, parameter);
    }
    // Runs frames until `isThere` returns true. Sleeps between them, because network requests take real time.
    template<class F> void WaitUntil(const F& isThere, std::source_location at = std::source_location::current()) {
        for (int32_t frames = 0; frames < 6000 && !isThere(); ++frames) {
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(isThere()) << "line " << at.line() << testing::PrintToString(log.Messages());
    }
    void Play(double seconds) {
        for (double played = 0; played < seconds; played += 0.01) Frame();
    }
    // Waits until the lobby is open, and pauses notices that would cover the clubs' pages.
    void WaitForLobby() {
        WaitUntil([this] { return IsInLobby(); });
        Get<ToasterManager>()->PauseToasters(RefTo(&game->Played.Services()));
        game->Find("UI/NavHUDLayer/NavigationHUD/Foot/Bonus").SetActive(false); // its animation would alter screenshots
    }
    bool IsInLobby() {
        return game->Played.Client().State().ActiveNavState().As<MetaGameState>() &&
               !game->Played.Services().Resolve<UIManager>()->LoadingScreenIsActive();
    }
    bool Sees(const std::string& path) {
        const Engine::SceneObject* const object = game->Find("").Find(path);
        return object && object->IsActive();
    }
    void Tap(const std::string& path) {
        WaitUntil([&] { return Sees(path); });
        Play(0.6); // the button may still be moving
        game->Tap(path);
        Play(0.6);
    }
    // Opens her club, and switches from its bingo page to the chat.
    void OpenChat() {
        Tap(cClubs);
        Tap(cChat + std::string("Bingo/Chat"));
    }
    void Write(const std::string& path, const std::string& text) {
        game->Get<InputField>(path).Set(text);
        Play(0.1);
    }
    // Waits for the message box with this title, and taps its first button.
    void Confirm(const std::string& title) {
        WaitUntil([&] { return Sees(cBox) && game->Get<Label>(cBox + std::string("/Title/Text"))._text == title; });
        Tap(cBox + std::string("/Buttons/One"));
    }
    // Returns false while temporary elements would alter screenshots. These are notices that appeared before
    // WaitForLobby() paused them, and animations of loot, such as the loyalty points that the server grants from time
    // to time.
    bool IsUndisturbed() {
        return game->Find("").GetAllBelow<Toaster>().empty() && !Get<LootVomitProvider>()->IsLootVomitActive() &&
               !game->Get<TimelinePlayer>("UI/HUDLayer/MetaHUD/Top/Points").IsPlaying();
    }
    testing::AssertionResult Shows(const std::string& name) {
        WaitUntil([this] { return IsUndisturbed(); });
        const bool isRight = LooksLike(Engine::InProject("Tests/pictures/" + name + ".png"), CityPicture(*game));
        return isRight ? testing::AssertionSuccess() : testing::AssertionFailure() << name;
    }

    // Portraits of other players are loaded asynchronously.
    static bool HasPortrait(const SpriteModel& picture) { return !picture.ResourceIDModel->Value().empty(); }
    static bool HavePortraits(const ArrayModel& rows, int32_t count) {
        return rows.Count() == count && std::ranges::all_of(rows, [](const Ref<ModelBase>& row) {
                   return HasPortrait(*row.Cast<GuildMemberModel>()->Portrait->PortraitImage);
               });
    }
    Ref<ArrayModel> Chat() { return Get<IDataProvidingService>()->GetDataProvider<GuildChatDataProvider>()->Messages; }
    bool HasChatLines(int32_t lines) {
        return Chat()->Count() == lines && std::ranges::all_of(*Chat(), [](const Ref<ModelBase>& each) {
                   const auto line = each.Cast<ChatMessageModel>();
                   return line->Qzid->Value() == 0 || line->CollectableRequest || HasPortrait(*line->Avatar);
               });
    }

    void ChooseName() {
        const auto name = New<SetPlayerNameCmd>();
        name->Name = "Ann";
        Do(name);
        Play(2); // wait for the lobby to fetch her club, because a fetch discards reserved club names
    }

    template<class T> Ref<T> Get() { return game->Played.Services().Resolve<T>(); }
    Ref<MetaSimulation> Sim() { return Get<ISimulationProvider<MetaSimulation>>()->Sim(); }
    Ref<GuildDataProvider> Pages() { return Get<IDataProvidingService>()->GetDataProvider<GuildDataProvider>(); }
    int32_t Chips() { return MetaServices(game->Played.Services()).AmountOf(HardCodedProtoIDs::Resources::Chips); }
    void Do(const Ref<ISimCommand>& command) {
        const Task<bool> done = Get<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(command);
        WaitUntil([&] { return done.HasEnded(); });
        ASSERT_TRUE(done.Result());
    }
};

} // namespace Brackwen::Client
