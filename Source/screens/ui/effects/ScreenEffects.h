#pragma once
// Registers the FlyoffManager and the LootVomitProvider of the UI root as services. Their effects are drawn in front of
// everything else in the UI root.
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
