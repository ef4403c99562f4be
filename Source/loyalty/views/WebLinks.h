#pragma once
// Links in the loyalty service's texts. They open in the player's browser, but only if they lead to a web page.
//
//     label->_text = FormatLinks("See www.example.com");      // the address can be tapped: InlineLinkDetection
//     OpenURL(link->URL);
#include "engine/ui/PointerEvents.h"
#include "loyalty/Names.h"

namespace Orvenna {

bool IsWebAddress(std::string_view text); // http or https

void OpenURL(const std::string& url);

// Turns each address in the message into a link, except for those that are inside tags already.
std::string FormatLinks(const std::string& message);

// Opens the links of the Label beside it.
class InlineLinkDetection : public Component, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<InlineLinkDetection>& type);
    void OnPointerClick(PointerEvent& event) override;
};

} // namespace Orvenna
