#pragma once
// What the screens of the rooms need to be there at start.

namespace Qz::Core {
class Container;
}

namespace Brackwen::Client {

void RegisterRoomScreenTypes(); // so that templates find their components by name; once
void InstallRoomScreens(Qz::Core::Container& container);

} // namespace Brackwen::Client
