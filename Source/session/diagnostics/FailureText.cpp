#include "session/diagnostics/FailureText.h"

#include "content/Names.h"
#include "runtime/Exception.h"
#include "runtime/text/Strings.h"

#include <cxxabi.h>
#include <memory>

namespace Brackwen::Client {

static std::string NameOf(const std::type_info& type) {
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                           &std::free);
    return Replace(name ? name.get() : type.name(), "::", ".");
}

FailureText FailureText::Of(const std::exception_ptr& failure) {
    FailureText text;
    std::exception_ptr cause;
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& known) {
        text.message = NameOf(typeid(known)) + ": " + known.what();
        if (const auto* ours = dynamic_cast<const Exception*>(&known)) cause = ours->Cause();
    } catch (...) {
        text.message = "Unknown";
    }
    text.trace = text.message;
    if (cause) text.trace += "\n" + Of(cause).trace;
    return text;
}

} // namespace Brackwen::Client
