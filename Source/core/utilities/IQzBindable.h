#pragma once
// Interfaces of objects that report their changes.
//
//     bindable.AddOnChangeCallback({this, &Hud::OnCoins}, _removalToken);   // void OnCoins(int32_t coins)
//
// An IQzBindable only reports that something has changed. An IQzBindableOf<T> also passes a value to its callbacks. For
// objects that report themselves, such as stat values, T is a Ref to their own class.
#include "core/weak/WeakEvent.h"

namespace Qz::Core {

class IQzBindable {
public:
    virtual ~IQzBindable() = default;
    virtual void AddOnChangeCallback(const WeakAction<>& callback, const Ref<WeakToken>& removalToken = {}) = 0;
};

template<class T> class IQzBindableOf {
public:
    virtual ~IQzBindableOf() = default;
    virtual void AddOnChangeCallback(const WeakAction<T>& callback, const Ref<WeakToken>& removalToken = {}) = 0;
};

} // namespace Qz::Core
