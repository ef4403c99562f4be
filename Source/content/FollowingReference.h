#pragma once
// Prevents endless recursion when content objects refer to each other in a ring. Code that evaluates the "ref" of a
// content object creates one of these while it works with the result:
//
//     const Ref<AnyProtoRequirement> other = _refExp->Evaluate(context);
//     const FollowingReference following(*this, context.Self());
//     return other->CheckRequirements(context, handler);
//
// It throws InvalidOperationException if the same object's reference is being followed for the same context already,
// and names the ring: "Content refers to itself: quests.a.requirement -> quests.b.requirement -> quests.a.requirement".
#include "content/ProtoIdentifiable.h"

namespace Qz::DeferredSim {

class FollowingReference {
public:
    FollowingReference(const ProtoIdentifiable& from, const void* context);
    ~FollowingReference();
    FollowingReference(const FollowingReference&) = delete;

private:
    const ProtoIdentifiable& _from;
    const void* const _context;
    const FollowingReference* const _outer; // the enclosing FollowingReference of this thread, or null
};

} // namespace Qz::DeferredSim
