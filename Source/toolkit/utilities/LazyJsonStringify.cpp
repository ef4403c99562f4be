#include "toolkit/utilities/LazyJsonStringify.h"

namespace Qz::Core {

std::string ToIndentedJson(const JsonValue& json, int32_t levels) {
    const std::string text = json.ToJson(true);
    if (levels <= 0) return text;

    // JSON strings contain no line breaks, so the indentation of a line determines its level. A closing bracket counts
    // as one level deeper, so that it stays on the same line as the elements before it.
    std::string joined;
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find('\n', start), text.size());
        const size_t content = text.find_first_not_of(' ', start);
        const bool isClosing = text[content] == '}' || text[content] == ']';
        const bool isTooDeep = (content - start) / 2 + isClosing > static_cast<size_t>(levels);
        if (!isTooDeep && start > 0) joined += '\n';
        joined.append(text, isTooDeep ? content : start, end - (isTooDeep ? content : start));
        start = end + 1;
    }
    return joined;
}

} // namespace Qz::Core
