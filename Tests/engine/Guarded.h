#pragma once
// A value that a test passes to a server on another thread, at any time. Each side has its own copy.
//
//     Guarded<std::string> headers;
//     headers = "Qz-Version-Reset: 1\r\n";      // the test
//     Answer(200, content, headers.Get());      // the server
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
