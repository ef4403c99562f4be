#pragma once
// The services that every client has, and the scene in which it starts.
//
//     InstallClient(*services, {.clock = clock, .world = world, …});
//     OpenBootScene(*services, world, templates);            // the UIManager is a service from here on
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
    std::string installedFiles; // the compiled content, and texts
    std::string playerFolder;
    std::function<void()> quit;
    Engine::MixerOutput sound = {}; // by default, there is no sound
    bool isForTesters = false;
};

void InstallClient(Container& services, const ClientParts& parts);
void OpenBootScene(Container& services, World& world, Templates& templates);

} // namespace Brackwen::Client
