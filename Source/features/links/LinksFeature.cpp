#include "features/pass/PassLinks.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature LinksFeature() {
    return {.Install = [](Container& services) {
        services.AddSingle<DeepLinks>([](Container& c) {
            const auto links = New<DeepLinks>();
            AddPassLinks(*links, c);
            return links;
        });
        services.AddSingle<IDeepLinks>([](Container& c) -> Ref<IDeepLinks> { return c.Resolve<DeepLinks>(); });
    }};
}

} // namespace Brackwen::Client
