#pragma once
// Prevents infinite recursion when content objects refer to each other in a cycle. Code that evaluates the "ref" of a
// content object keeps a FollowingReference while it uses the result:
//
//     const Ref<AnyProtoRequirement> other = _refExp->Evaluate(context);
//     const FollowingReference following(*this, context.Self());
//     return other->CheckRequirements(context, handler);
//
// If the same object's reference is already being followed for the same context, the constructor throws a
// CircularReferenceException that names the cycle: "Content refers to itself: quests.a.requirement ->
// quests.b.requirement -> quests.a.requirement".
#include "content/ProtoIdentifiable.h"
#include "runtime/Exception.h"

namespace Qz::DeferredSim {

QZ_EXCEPTION(CircularReferenceException, InvalidOperationException, "Content refers to itself.");

class FollowingReference {
public:
    FollowingReference(const ProtoIdentifiable& from, const void* context);
    ~FollowingReference();
    FollowingReference(const FollowingReference&) = delete;

private:
    const ProtoIdentifiable& _from;
    const void* const _context;
    const FollowingReference* const _outer; // the enclosing FollowingReference on this thread, or null
};

} // namespace Qz::DeferredSim
