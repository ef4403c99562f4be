#pragma once
// A message box that only needs the engine's components, for when the game's own can't be loaded. It closes with the
// first press of a button.
#include "screens/EngineNames.h"
#include "screens/ui/messages/MessageBoxIntents.h"

namespace Brackwen::Client {

void ShowSimpleMessageBox(SceneObject& parent, const std::string& title, const std::string& message,
                          bool showCloseButton, const std::vector<GenericMessageBoxOption>& options);

} // namespace Brackwen::Client
