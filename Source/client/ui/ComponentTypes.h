#pragma once

namespace Brackwen::Client {

// Transitions, lists, widgets and what else stands on screens ready made, so that templates find them by name.
void RegisterUIComponentTypes();

} // namespace Brackwen::Client
