#include "expressions/Diagnostics.h"

#include "runtime/Exception.h"

namespace Qz::Express {

void Diagnostics::PopContext() {
    if (_sources.empty()) throw InvalidOperationException("No text is being parsed.");
    _sources.pop_back();
}

void Diagnostics::LogException(const std::exception_ptr& failure, const std::source_location& where) {
    if (failure)
        LogError("Exception: {0}", failure);
    else
        LogError("Null Exception - {0}:{1}", where.file_name(), where.line());
}

void Diagnostics::Add(std::string error) {
    for (auto source = _sources.rbegin(); source != _sources.rend(); ++source) error += "\nWhile parsing: " + *source;
    _errors.push_back(std::move(error));
}

} // namespace Qz::Express
