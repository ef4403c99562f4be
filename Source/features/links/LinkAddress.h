#pragma once
// The parts of a link: "internal://intent/offer?id=5" has the scheme "internal", the host "intent", the path "offer"
// and the parameter "id".
//
//     const std::optional<LinkAddress> address = LinkAddress::Parse(text);      // empty if the text isn't a link
#include "content/Names.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Brackwen::Client {

struct LinkAddress {
    static std::optional<LinkAddress> Parse(std::string_view text);

    std::string scheme, host; // in lowercase
    std::string path;         // without the leading slash
    std::vector<std::pair<std::string, std::string>> params;
};

} // namespace Brackwen::Client
