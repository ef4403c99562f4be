#pragma once
// An announcement that players see when they enter the lobby.
//
//     "motd_messages": {"sale": {"start_date": "2021-03-04", "end_date": "2021-03-11", "full_view_prefab": "MOTD/Sale",
//                                "text_fields": {"title": "Sale!"}, "max_number_views": 3}}
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "core/localization/LocalizedString.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Proto {

class ProtoMOTDMessage final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoMOTDMessage>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    Dictionary<std::string, Ref<LocalizedString>> TextFields; // texts in the message's view, by key
    Dictionary<std::string, std::string> ImageFields, ColorFields;
    std::string FilterKey, DeepLinkURI;
    std::string MiniMOTDViewTemplate, LineItemMessageViewTemplate, MessageViewTemplate, CarouselMessageViewTemplate;
    int32_t MaxNumViews = 0;
    bool AllowHide = false, IsMiniBanner = false;
    DateTime StartDate, EndDate;
};

} // namespace Brackwen::Sim::Proto
