#pragma once
// Installs the client's services and opens the client's first scene.
//
//     InstallClient(*services, {.clock = clock, .world = world, …});
//     OpenBootScene(*services, world, templates);            // also adds the UIManager to the services
#include "core/config/QzConfig.h"
#include "core/injection/Container.h"
#include "engine/animation/AnimationFiles.h"
#include "engine/assets/Assets.h"
#include "engine/templates/Templates.h"
#include "screens/EngineNames.h"

namespace Qz::Engine {
enum class MixerOutput;
}

namespace Brackwen::Client {

struct ClientParts {
    IClock& clock;
    World& world;
    Ref<Config::QzConfig> config;
    Templates& templates;
    Assets& files;
    Engine::AnimationFiles& animations;
    std::string installedFiles; // folder with the compiled content and the texts
    std::string playerFolder;
    std::function<void()> quit;
    Engine::MixerOutput sound = {}; // no sound by default
    bool isForTesters = false;
};

void InstallClient(Container& services, const ClientParts& parts);
void OpenBootScene(Container& services, World& world, Templates& templates);

} // namespace Brackwen::Client
