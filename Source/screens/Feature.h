#pragma once
// A Feature lists everything that a source folder adds to the client: its services, and the components that templates
// refer to by name.
//
//     Feature StoreFeature() {
//         return {.Components = {&TypeOf<StorePanel>()},
//                 .Install = [](Container& services) { services.AddSingle<Store, IStore>(); }};
//     }
//
// `Start` registers systems. Systems are created when the client starts, even if nothing requests them.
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
