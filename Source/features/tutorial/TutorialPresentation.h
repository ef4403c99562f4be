#pragma once
// Plays the tutorial as the player's simulation advances. Screens without it work, too.
#include "screens/frame/IPresentation.h"

namespace Qz::Core {
class Container;
}

namespace Brackwen::Client {

Qz::Ref<Qz::DeferredClient::IPresentation> MakeTutorialPresentation(Qz::Core::Container& services);

} // namespace Brackwen::Client
