#pragma once
// Interfaces of objects that report their changes.
//
//     bindable.AddOnChangeCallback({this, &Hud::OnCoins}, _removalToken);   // void OnCoins(int32_t coins)
//
// An IQzBindable only reports that something has changed. An object that reports itself, such as a stat value, passes
// itself as a Ref: it is an IQzBindableOf<Ref<Itself>>.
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
