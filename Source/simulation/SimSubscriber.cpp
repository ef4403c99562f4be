#include "simulation/SimSubscriber.h"

#include "runtime/text/Format.h"

namespace Qz::DeferredSim {

int64_t SimSubscriber::DispatchOrder() const {
    if (_owner.InstanceID().IsNull())
        throw InvalidOperationException(
            Format("{0} can't subscribe to events before it belongs to a simulation", ObjectOf(&_owner)->GetType()));
    constexpr int64_t cBeforeAllOthers = int64_t{1} << 32;
    return _owner.InstanceID().RawEncodedID() - cBeforeAllOthers;
}

} // namespace Qz::DeferredSim
