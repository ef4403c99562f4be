#pragma once
// What reports its changes.
//
//     bindable.AddOnChangeCallback({this, &Hud::OnCoins}, _removalToken);   // void OnCoins(int32_t coins)
//
// An IQzBindable only says that something has changed. What reports itself, such as a stat value, hands itself over as
// a Ref: it is an IQzBindableOf<Ref<Itself>>.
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
