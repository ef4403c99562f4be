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

    Ref<InterpolatedLocString> Title, Message;
    std::string IconImage, BackingImage;
    eToasterType ToasterType = eToasterType::Basic;
    std::string DeepLinkURI; // opened when the player taps the banner; may be empty
};

} // namespace Brackwen::Sim::Proto
