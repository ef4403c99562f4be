#pragma once
// A weak reference that is a separate object, as required by the format of stored data. All other code uses WeakRef.
//
//     type.Property("_parent", &Quantity::ParentReference, &Quantity::SetParentReference);
#include "runtime/types/Describe.h"

namespace Qz::Core {

template<class T> class WeakReference : public Object {
public:
    WeakReference() = default;
    explicit WeakReference(WeakRef<T> target) : _target(std::move(target)) {}
    static void Describe(DescriptionOf<WeakReference>& type) {
        type.template Constructor<>();
        type.Property("_target", &WeakReference::Target, &WeakReference::SetTarget);
    }

    Ref<T> Target() const { return _target.Lock(); }
    void SetTarget(const Ref<T>& target) { _target = target; }

private:
    WeakRef<T> _target;
};

} // namespace Qz::Core
