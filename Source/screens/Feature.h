#pragma once
// What a folder brings to the client: the components that templates find by name, and its services.
//
//     Feature StoreFeature() {
//         return {.Components = {&TypeOf<StorePanel>()},
//                 .Install = [](Container& services) { services.AddSingle<Store, IStore>(); }};
//     }
//
// client/boot/Features.h lists them.
#include "core/injection/Container.h"
#include "runtime/types/Type.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

struct Feature {
    std::vector<const Type*> Components = {};
    void (*Install)(Container& services) = [](Container&) {};
};

} // namespace Brackwen::Client
