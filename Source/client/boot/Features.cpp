#include "client/boot/Features.h"

#include "slots/SlotTypes.h"

namespace Brackwen::Client {

static std::vector<Feature> AllFeatures() {
#define QZ_MAKE_FEATURE(NAME) NAME##Feature(),
    return {QZ_FEATURES(QZ_MAKE_FEATURE)};
#undef QZ_MAKE_FEATURE
}

void RegisterFeatureTypes() {
    for (const Feature& feature : AllFeatures()) Types::Register(feature.Components);
    ZodaDerira2::RegisterSlotTypes();
}

void InstallFeatures(Container& services) {
    for (const Feature& feature : AllFeatures()) feature.Install(services);
}

void StartFeatures(Container& services, ClientSystems& systems) {
    for (const Feature& feature : AllFeatures()) feature.Start(services, systems);
}

} // namespace Brackwen::Client
