#pragma once
// Values that are created on first use:
//
//     ValueLazy<Names> _names{[this] { return LoadNames(); }};
//     _names.GetValue();
//     _names = {[this] { return LoadNames(); }};           // recreates the value on next use
//
//     Lazily::GetOrCreate(_cache, [] { return New<Cache>(); });       // for a plain Ref, pointer or optional
//
// If the factory throws, the next call tries again.
#include <functional>
#include <utility>

namespace Qz::Core {

template<class T> class ValueLazy {
public:
    ValueLazy() = default; // holds a default value
    ValueLazy(T value) : _value(std::move(value)) {}
    template<class Factory>
        requires std::is_invocable_r_v<T, Factory&>
    ValueLazy(Factory factory) : _factory(std::move(factory)) {}

    bool IsValueCreated() const noexcept { return !_factory; }

    T& GetValue() {
        if (_factory) {
            const auto factory = _factory; // a copy, because the factory may call GetValue, which clears `_factory`
            _value = factory();
            _factory = nullptr;
        }
        return _value;
    }

private:
    std::function<T()> _factory;
    T _value{};
};

namespace Lazily {

template<class T, class Factory> T& GetOrCreate(T& instance, const Factory& factory) {
    if (!instance) instance = factory();
    return instance;
}
// Creates the value again if `isStale` returns true for the current one.
template<class T, class IsStale, class Factory>
T& GetOrCreate(T& instance, const IsStale& isStale, const Factory& factory) {
    if (isStale(std::as_const(instance))) instance = factory();
    return instance;
}

} // namespace Lazily

} // namespace Qz::Core
