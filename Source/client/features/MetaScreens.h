#pragma once
// What the lobby's HUD, its dialogs and their rewards need to be there at start.

namespace Qz::Core {
class Container;
}

namespace Brackwen::Client {

void RegisterMetaScreenTypes(); // so that templates find their components by name; once
void InstallMetaScreens(Qz::Core::Container& container);

} // namespace Brackwen::Client
