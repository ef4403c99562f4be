#include "features/links/ChipLinks.h"
#include "features/links/GamePlaces.h"
#include "features/links/OutsideLinks.h"
#include "features/pass/PassLinks.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature LinksFeature() {
    return {
        .Install =
            [](Container& services) {
                services.AddSingle<DeepLinks>([](Container& c) {
                    const auto links = New<DeepLinks>(c.Resolve<IProtoResolver>());
                    AddGamePlaces(*links, c);
                    AddPassLinks(*links, c);
                    return links;
                });
                services.AddSingle<IDeepLinks>([](Container& c) -> Ref<IDeepLinks> { return c.Resolve<DeepLinks>(); });
                services.AddInstance(New<TeakSDKManager>());
                services.AddSingle<IChipLinks>(
                    [](Container& c) -> Ref<IChipLinks> { return New<ChipLinks>(c, c.Resolve<TeakSDKManager>()); });
            },
        .Start = [](Container& services, ClientSystems& systems) { systems.Register(New<OutsideLinks>(services)); }};
}

} // namespace Brackwen::Client
