#include "features/prebingo/paytable/PowerupsPayTableDataProvider.h"

#include "core/injection/Container.h"

namespace Brackwen::Client {

void PowerupsPayTableDataProvider::Describe(DescriptionOf<PowerupsPayTableDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("Powerups", &PowerupsPayTableDataProvider::Powerups);
}

void PowerupsPayTableDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto opened = intent.As<PayTableIntent>()) Powerups->AddRange(RollablePowerups(*opened->ZidorRoom));
}

} // namespace Brackwen::Client
