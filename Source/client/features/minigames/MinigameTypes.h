#pragma once
// What the minigames need to be there at start.

namespace Qz::Core {
class Container;
}

namespace Brackwen::Client {

void RegisterMinigameTypes(); // so that templates find their components by name; once
void InstallMinigames(Qz::Core::Container& container);

} // namespace Brackwen::Client
