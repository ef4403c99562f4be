#pragma once
// Addresses in what the loyalty service says. They open in the player's browser; nothing but web pages does.
//
//     label->_text = FormatLinks("See www.example.com");      // the address can be tapped: InlineLinkDetection
//     OpenURL(link->URL);
#include "engine/ui/PointerEvents.h"
#include "loyalty/Names.h"

namespace Orvenna {

bool IsWebAddress(std::string_view text); // http or https

void OpenURL(const std::string& url);

// Each address in the text as a link, but for those that stand in marks already.
std::string FormatLinks(const std::string& message);

// Stands beside a Label.
class InlineLinkDetection : public Component, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<InlineLinkDetection>& type);
    void OnPointerClick(PointerEvent& event) override;
};

} // namespace Orvenna
