#include "slots/SlotTypes.h"
#include "slots/network/CheatAdapterStrategy.h"
#include "slots/network/NetworkAdapter.h"

namespace ZodaDerira2 {

using namespace Strategies;

void RegisterNetworkTypes() {
    Types::Register({&TypeOf<CheatAdapterStrategy>(), &TypeOf<NetworkAdapter>(), &TypeOf<QuorrixNetworkAdapter>()});
}

} // namespace ZodaDerira2
