#include "runtime/types/Delegate.h"

namespace Qz {

int32_t DelegateBody::GetHashCode() const noexcept {
    if (_function == Function{}) return IdentityHash(this);
    return Detail::JoinHashes(Detail::FoldHash(_function[0]), _target.Hash());
}

} // namespace Qz
