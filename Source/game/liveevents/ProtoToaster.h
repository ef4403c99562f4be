#pragma once
// A small banner that slides in to notify the player.
//
//     "toasters": {"event_started": {"title": "^It has begun!^", "image_icon": "UI/Toasters/party",
//                                    "toaster_type": "Tournament", "deep_link_uri": "zidor://event"}}
#include "content/compiler/InterpolatedLocString.h"

namespace Brackwen::Sim::Proto {

enum class eToasterType : int32_t { Basic, Tournament, Jackpot };
void Describe(DescriptionOf<eToasterType>& type);

class ProtoToaster final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoToaster>& type);

    // Return an empty text if the content has none.
    Ref<LocalizedString> TitleText() const { return TextOrEmpty(Title); }
    Ref<LocalizedString> MessageText() const { return TextOrEmpty(Message); }

    Ref<InterpolatedLocString> Title, Message;
    std::string IconImage, BackingImage;
    eToasterType ToasterType = eToasterType::Basic;
    std::string DeepLinkURI; // opened when the player taps the banner; may be empty

private:
    static Ref<LocalizedString> TextOrEmpty(const Ref<InterpolatedLocString>& text) {
        return text ? text->Evaluate() : LocalizedString::Empty();
    }
};

} // namespace Brackwen::Sim::Proto
