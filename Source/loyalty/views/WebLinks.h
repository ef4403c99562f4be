#pragma once
// Links in the loyalty service's texts. A link opens in the player's browser, but only if it leads to a web page.
//
//     label->_text = FormatLinks("See www.example.com");      // creates a link for InlineLinkDetection
//     OpenURL(link->URL);
#include "engine/ui/PointerEvents.h"
#include "loyalty/Names.h"

namespace Orvenna {

bool IsWebAddress(std::string_view text); // http or https

void OpenURL(const std::string& url);

// Converts web addresses in the message to links. Ignores addresses inside a link tag or right after any tag.
std::string FormatLinks(const std::string& message);

// Opens the links of the Label on the same object when they are clicked.
class InlineLinkDetection : public Component, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<InlineLinkDetection>& type);
    void OnPointerClick(PointerEvent& event) override;
};

} // namespace Orvenna
