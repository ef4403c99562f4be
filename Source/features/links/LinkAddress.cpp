#include "features/links/LinkAddress.h"

#include "runtime/text/Strings.h"

#include <charconv>

namespace Brackwen::Client {

// Removes everything up to and including `mark` from `rest`, and returns the text before `mark`. If `mark` isn't found,
// removes and returns all of `rest`.
static std::string_view CutAt(std::string_view& rest, std::string_view mark) {
    const size_t at = rest.find(mark);
    const std::string_view front = rest.substr(0, at);
    rest = at == std::string_view::npos ? "" : rest.substr(at + mark.size());
    return front;
}

static std::string Decode(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        uint8_t byte = 0;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(text.data() + i + 1, text.data() + i + 3, byte, 16).ptr == text.data() + i + 3) {
            decoded += static_cast<char>(byte);
            i += 2;
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

std::optional<LinkAddress> LinkAddress::Parse(std::string_view text) {
    std::string_view rest = text.substr(0, text.find('#'));
    if (rest.find("://") == std::string_view::npos) return std::nullopt;
    LinkAddress address;
    address.scheme = ToLower(CutAt(rest, "://"));
    const bool hasValidScheme =
        !address.scheme.empty() &&
        address.scheme.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789+-.") == std::string::npos;
    std::string_view hostAndPath = CutAt(rest, "?");
    address.host = ToLower(CutAt(hostAndPath, "/"));
    address.path = hostAndPath;
    while (!rest.empty()) {
        std::string_view value = CutAt(rest, "&");
        const std::string name = Decode(CutAt(value, "="));
        address.params.emplace_back(name, Decode(value));
    }
    return hasValidScheme ? std::optional(address) : std::nullopt;
}

} // namespace Brackwen::Client
