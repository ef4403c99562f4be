#pragma once
// Collects errors while expressions are compiled. Errors aren't thrown, so check for them afterwards.
//
//     diagnostics.PushSourceContext("coins + ");
//     diagnostics.LogError("Unexpected end at {0}", column);     // "Unexpected end at 9\nWhile parsing: coins + "
//     diagnostics.PopContext();
//     if (diagnostics.HasErrors()) …
#include "runtime/text/Format.h"

#include <source_location>
#include <vector>

namespace Qz::Express {

class Diagnostics {
public:
    bool HasErrors() const noexcept { return !_errors.empty(); }
    const std::vector<std::string>& Errors() const noexcept { return _errors; }
    void ClearErrors() noexcept { _errors.clear(); }

    // Each error lists the source texts that are being parsed, the innermost one first.
    void PushSourceContext(std::string_view source) { _sources.emplace_back(source); }
    void PopContext();

    template<HasText... Args> void LogError(std::string_view message, const Args&... args) {
        Add(Format(message, args...));
    }
    void LogException(const std::exception_ptr& failure,
                      const std::source_location& where = std::source_location::current());

private:
    void Add(std::string error);

    std::vector<std::string> _errors;
    std::vector<std::string> _sources;
};

} // namespace Qz::Express
