#include "features/pass/PassRoundel.h"
#include "features/pass/ZidorPassManager.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature PassFeature() {
    return {.Components = {&TypeOf<NewSeasonBadge>()}, .Install = [](Container& services) {
                services.AddSingle<ZidorPassManager>([](Container& c) {
                    return New<ZidorPassManager>(c.Resolve<ISimulationProvider<MetaSimulation>>(),
                                                 c.Resolve<MetaSessionProvider>(), c.Resolve<IClock>());
                });
                services.AddSingle<ISeasonPassProgress>(
                    [](Container& c) -> Ref<ISeasonPassProgress> { return c.Resolve<ZidorPassManager>(); });
            }};
}

} // namespace Brackwen::Client
