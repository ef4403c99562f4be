#include "screens/frame/ImmediateSimSequencer.h"

namespace Qz::DeferredClient {

void ImmediateSimSequencer::RaiseNotSupported() {
    throw NotSupportedException("A simulation without a presentation has meta work only.");
}

} // namespace Qz::DeferredClient
