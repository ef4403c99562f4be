#include "content/FollowingReference.h"

namespace Qz::DeferredSim {

static thread_local const FollowingReference* sInnermost = nullptr;

FollowingReference::FollowingReference(const ProtoIdentifiable& from, const void* context)
    : _from(from), _context(context), _outer(sInnermost) {
    std::string ring = from.ProtoPath();
    for (const FollowingReference* each = _outer; each; each = each->_outer) {
        ring.insert(0, each->_from.ProtoPath() + " -> ");
        if (&each->_from == &from && each->_context == context)
            throw CircularReferenceException("Content refers to itself: " + ring);
    }
    sInnermost = this;
}

FollowingReference::~FollowingReference() { sInnermost = _outer; }

} // namespace Qz::DeferredSim
