#pragma once
// Shows a message box that only uses engine components, for when the game's own template can't be loaded. Pressing any
// button closes the box.
#include "screens/EngineNames.h"
#include "screens/ui/messages/MessageBoxIntents.h"

namespace Brackwen::Client {

void ShowSimpleMessageBox(SceneObject& parent, const std::string& title, const std::string& message,
                          bool showCloseButton, const std::vector<GenericMessageBoxOption>& options);

} // namespace Brackwen::Client
