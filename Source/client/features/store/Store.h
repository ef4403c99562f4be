#pragma once
// The way into the store, for the rest of the client: an IStore and an IResourceStores in the container.
//
//     InstallStore(*container);
//     container->Resolve<IStore>()->Open("diamonds", UILayerId::LocalPopupLayer3);
#include "core/injection/Container.h"

namespace Brackwen::Client {

void InstallStore(Qz::Core::Container& services);

} // namespace Brackwen::Client
