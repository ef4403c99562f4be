#include "simulation/commands/SyncSimUpdateCmd.h"

#include "serialization/Markup.h"

namespace Qz::DeferredSim {

void SyncSimUpdateCmd::Describe(DescriptionOf<SyncSimUpdateCmd>& type) {
    type.Implements<ISimCommand>().Mark(Serialization::SerializedType());
    type.Constructor<>();
}

} // namespace Qz::DeferredSim
