#pragma once
// What the screen is made with, as services: the layers, the panels and where they come from, the data behind them, and
// the named actions.
//
//     RegisterUITypes();                        // of the engine
//     RegisterClientUITypes();
//     container->AddInstance<IAssetLoader>(assets);
//     InstallDataProviding(*container);
//     world.Inject = [container](Component& component) { container->Inject(component); };
//     UIManager& ui = *templates.Get("UI/Root").Instantiate(&world.Root())->Get<UIManager>();
//     InstallScreenEffects(*container, ui.Owner());
//     ui.Init();
#include "core/injection/Container.h"

namespace Qz::Engine {
class SceneObject;
}

namespace Brackwen::Client {

void InstallDataProviding(Qz::Core::Container& container);

// What flies across the screen stands above all that is on it, and is a service, too.
void InstallScreenEffects(Qz::Core::Container& container, const Qz::Engine::SceneObject& root);

// So that templates find the components of the client's screens by name; once, at start.
void RegisterClientUITypes();

} // namespace Brackwen::Client
