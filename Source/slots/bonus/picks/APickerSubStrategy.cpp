#include "slots/bonus/picks/APickerSubStrategy.h"

#include "slots/network/NetworkController.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(APickerSubStrategy, AViewStrategy, (), ())

Routine APickerSubStrategy::Init() {
    Game().Service<NetworkController>().AddNetworkStrategy("PickNetworkStrategy");
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
