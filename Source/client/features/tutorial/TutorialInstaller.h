#pragma once
// What the tutorial needs to be there at start. Screens without it work, too.
#include "client/frame/IPresentation.h"

namespace Qz::Core {
class Container;
}

namespace Brackwen::Client {

void RegisterTutorialTypes(); // so that templates find its components by name; once
void InstallTutorial(Qz::Core::Container& services);
Qz::Ref<Qz::DeferredClient::IPresentation> MakeTutorialPresentation(Qz::Core::Container& services);

} // namespace Brackwen::Client
