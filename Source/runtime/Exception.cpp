#include "runtime/Exception.h"

namespace Qz {

ArgumentException::ArgumentException(std::string message, std::string paramName, std::exception_ptr cause)
    : Exception(paramName.empty() ? std::move(message) : message + "\nParameter name: " + paramName, std::move(cause)),
      _paramName(std::move(paramName)) {}

std::string MessageOf(const std::exception_ptr& failure) {
    if (!failure) return {};
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& e) {
        return e.what();
    } catch (...) {
        return "A failure of unknown kind.";
    }
}

} // namespace Qz
