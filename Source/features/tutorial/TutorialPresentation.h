#pragma once
// The presentation that plays the tutorial as the player's simulation advances. Without it, the other screens still
// work.
#include "screens/frame/IPresentation.h"

namespace Qz::Core {
class Container;
}

namespace Brackwen::Client {

Qz::Ref<Qz::DeferredClient::IPresentation> MakeTutorialPresentation(Qz::Core::Container& services);

} // namespace Brackwen::Client
