#pragma once
// Creates the presentation that plays the tutorial as the player's simulation advances. The other screens also work
// without it.
#include "screens/frame/IPresentation.h"

namespace Qz::Core {
class Container;
}

namespace Brackwen::Client {

Qz::Ref<Qz::DeferredClient::IPresentation> MakeTutorialPresentation(Qz::Core::Container& services);

} // namespace Brackwen::Client
