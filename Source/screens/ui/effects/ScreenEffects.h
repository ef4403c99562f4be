#pragma once
// What flies across the screen stands above all that is on it, in the scene's root, and is a service, too.
//
//     UIManager& ui = *templates.Get("UI/Root").Instantiate(&world.Root())->Get<UIManager>();
//     InstallScreenEffects(*container, ui.Owner());
//     ui.Init();
#include "core/injection/Container.h"

namespace Qz::Engine {
class SceneObject;
}

namespace Brackwen::Client {

void InstallScreenEffects(Qz::Core::Container& container, const Qz::Engine::SceneObject& root);

} // namespace Brackwen::Client
