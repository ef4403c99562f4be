#pragma once
// Registers the effects that fly across the screen as services. They are in the UI root, above everything else there.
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
