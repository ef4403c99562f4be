#pragma once
// A handle to a borrowed object. Destroying the handle returns the object to its owner:
//
//     DisposableInstance<Buffer*> Pool::Rent() { return {Take(), [this](Buffer* buffer) { GiveBack(buffer); }}; }
//
//     auto buffer = pool.Rent();
//     buffer.Instance()->Fill();           // the handle itself converts to a Buffer*
//     buffer.Dispose();                    // returns the buffer before the end of the scope
//
// A handle can be moved but not copied, and returns its object only once. Without a `dispose` function, the object
// isn't returned.
#include <functional>
#include <utility>

namespace Qz::Core {

template<class T> class DisposableInstance {
public:
    DisposableInstance() = default;
    DisposableInstance(T instance, std::function<void(T)> dispose)
        : _instance(std::move(instance)), _dispose(std::move(dispose)) {}
    DisposableInstance(DisposableInstance&& other) noexcept
        : _instance(std::exchange(other._instance, T())), _dispose(std::exchange(other._dispose, nullptr)) {}
    DisposableInstance& operator=(DisposableInstance&& other) {
        if (this == &other) return *this;
        Dispose();
        _instance = std::exchange(other._instance, T());
        _dispose = std::exchange(other._dispose, nullptr);
        return *this;
    }
    ~DisposableInstance() {
        try {
            Dispose();
        } catch (...) {
            // Call Dispose() to get the exception.
        }
    }

    const T& Instance() const noexcept { return _instance; }
    T& Instance() noexcept { return _instance; }
    operator const T&() const noexcept { return _instance; }

    void Dispose() {
        T instance = std::exchange(_instance, T());
        if (auto dispose = std::exchange(_dispose, nullptr)) dispose(std::move(instance));
    }

private:
    T _instance{};
    std::function<void(T)> _dispose;
};

} // namespace Qz::Core
