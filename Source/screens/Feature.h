#pragma once
// A feature lists everything that a source folder adds to the client: the components that templates find by name, and
// its services.
//
//     Feature StoreFeature() {
//         return {.Components = {&TypeOf<StorePanel>()},
//                 .Install = [](Container& services) { services.AddSingle<Store, IStore>(); }};
//     }
//
// Anything that has to run from the start of the client, even if nothing asks for it, is a system: `Start` registers
// it.
//
// client/boot/Features.h lists all features.
#include "core/injection/Container.h"
#include "runtime/types/Type.h"
#include "screens/EngineNames.h"
#include "screens/frame/ClientSystemManager.h"

namespace Brackwen::Client {

using ClientSystems = DeferredClient::ClientSystemManager;

struct Feature {
    std::vector<const Type*> Components = {};
    void (*Install)(Container& services) = [](Container&) {};
    void (*Start)(Container& services, ClientSystems& systems) = [](Container&, ClientSystems&) {};
};

} // namespace Brackwen::Client
