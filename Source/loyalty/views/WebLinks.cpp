#include "loyalty/views/WebLinks.h"

#include "engine/device/Device.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Label.h"
#include "runtime/text/Strings.h"

#include <regex>

namespace Orvenna {

QZ_COMPONENT(InlineLinkDetection, Component)

bool IsWebAddress(std::string_view text) {
    return StartsWithIgnoringCase(text, "http://") || StartsWithIgnoringCase(text, "https://");
}

void OpenURL(const std::string& url) {
    const std::string address = StartsWithIgnoringCase(url, "www.") ? "https://" + url : url;
    if (IsWebAddress(address))
        OpenInBrowser(address);
    else
        QzLogger::LogWarning("Loyalty", "This isn't a web page: {0}", url);
}

std::string FormatLinks(const std::string& message) {
    if (message.size() > 10'000) return message; // std::regex could overflow the stack
    static const std::regex sAddress(R"((https?://|www\.)[a-zA-Z0-9][a-zA-Z0-9-]*\.[^\s<"]{2,})");
    std::string text;
    size_t at = 0;
    for (std::sregex_iterator match(message.begin(), message.end(), sAddress), end; match != end; ++match) {
        const auto start = static_cast<size_t>(match->position());
        const auto isShortlyBefore = [&](size_t distance, std::string_view part) {
            const size_t from = start - std::min(start, distance);
            return ContainsIgnoringCase(std::string_view(message).substr(from, start - from), part);
        };
        if (isShortlyBefore(7, "<link") || isShortlyBefore(3, ">")) continue;
        text += message.substr(at, start - at) + Format("<link=\"{0}\"><u>{0}</u></link>", match->str());
        at = start + static_cast<size_t>(match->length());
    }
    return text + message.substr(at);
}

void InlineLinkDetection::OnPointerClick(PointerEvent& event) {
    Label* label = Owner().Get<Label>();
    if (const std::string* link = label ? label->LinkAt(event.position) : nullptr) OpenURL(*link);
}

} // namespace Orvenna
