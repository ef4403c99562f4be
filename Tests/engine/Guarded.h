#pragma once
// A thread-safe value. Tests use it to change the answers of a server on another thread. Get() returns a copy.
//
//     Guarded<std::string> headers;
//     headers = "Qz-Version-Reset: 1\r\n";      // on the test's thread
//     Answer(200, content, headers.Get());      // on the server's thread
#include <mutex>
#include <utility>

namespace Qz::Engine::Testing {

template<class T> class Guarded {
public:
    Guarded& operator=(T value) {
        const std::lock_guard lock(_mutex);
        std::swap(_value, value);
        return *this;
    }
    T Get() const {
        const std::lock_guard lock(_mutex);
        return _value;
    }

private:
    mutable std::mutex _mutex;
    T _value{};
};

} // namespace Qz::Engine::Testing
