#pragma once
// The whole game without a window and a network, played by the test as a player would: with its own content and
// screens.
//
//     Start().Play(3);                                    // seconds; he is in the lobby now
//     game->Tap(std::string(cCity) + "/First");
//     Do(New<DEBUG_GainPlayerLevelCmd>(2));
//     Start().Play(3);                                    // he has closed it, and comes back
#include "client/features/Features.h"
#include "client/features/lobby/MetaGameState.h"
#include "client/frame/CommandDispatcher.h"
#include "client/frame/TaskExtensions.h"
#include "client/shell/boot/MainState.h"
#include "client/shell/boot/ScriptedGame.h"
#include "content/compiler/ProtoIDGen.h"
#include "engine/TestWorld.h"
#include "engine/device/Files.h"
#include "engine/ui/Label.h"
#include "game/loot/LootCommands.h"
#include "game/resources/ProtoResource.h"
#include "simulation/ISimulationProvider.h"

#include <optional>

namespace Brackwen::Client {

// A game begins with a text table of its own. Other tests go on with theirs.
struct TextsOfOthers {
    const Dictionary<int32_t, std::string> texts = LocalizedString::Table().Texts();
    ~TextsOfOthers() {
        for (const auto& [id, text] : texts) LocalizedString::Table().FindOrAdd(id, text);
    }
};

struct GameFixture : testing::Test {
    static constexpr const char* cCards = "UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/CardOption";
    static constexpr const char* cCity = "UI/FullScreenOverlayLayer/Territory/City";

    ScriptedGame& Start() {
        game.reset(); // the player closes it first
        return game.emplace(GameSettings{.data = Engine::InProject("Data"),
                                         .installed = installed,
                                         .player = folder.path + "/player",
                                         .install = [this](Container& services) {
                                             InstallFeatures(services);
                                             install(services);
                                         }});
    }
    Ref<MetaSimulation> Sim() { return game->Played.Services().Resolve<ISimulationProvider<MetaSimulation>>()->Sim(); }
    std::string Text(const std::string& path) { return game->Get<Label>(path)._text; }
    bool IsOpen(const std::string& path) { return game->Find("").Find(path); }
    bool IsInLobby() {
        return game->Played.Client().State().ActiveNavState().As<MetaGameState>() &&
               !game->Played.Services().Resolve<UIManager>()->LoadingScreenIsActive();
    }
    void Get(const std::string& resource, int32_t amount) {
        const auto get = New<Brackwen::Sim::Meta::Commands::DEBUG_GenerateLootCmd>();
        get->LootDescriptors = {{{.Type = Brackwen::Sim::LootType::Resource,
                                  .Proto = Sim()->ProtoResolver()->GetByID<Brackwen::Sim::Proto::ProtoResource>(
                                      Brackwen::Sim::Proto::ProtoIDGen::FromPath("resources." + resource)),
                                  .Amount = Math::FixedPointNumber(amount)}}};
        Do(get);
    }
    void Do(const Ref<ISimCommand>& command) {
        {
            const SynchronizationContext::Scope scope(game->Played.Device().GetWorld().MainThread);
            DeferredClient::ForgetTask(
                game->Played.Services().Resolve<DeferredClient::CommandDispatcher>()->CheckAndDispatchAsync(command));
        }
        game->Play(0.1);
    }
    void OpenCards() {
        game->Tap(std::string(cCity) + "/First");
        game->Play(4.5); // the room opens before the player's eyes
        game->Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
        game->Play(1);
    }

    void TearDown() override { // the game may still tell the test something
        if (!game) return;
        const WeakRef<Container> services = RefTo(&game->Played.Services());
        game.reset();
        EXPECT_FALSE(services.IsAlive()) << "something of the client has outlived it";
    }

    TextsOfOthers texts;
    Engine::Testing::TestFolder folder;
    std::string installed = "installed";
    std::function<void(Container&)> install = [](Container&) {};
    std::optional<ScriptedGame> game;
};

} // namespace Brackwen::Client
