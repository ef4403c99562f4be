#include "game/messages/MessageOfTheDay.h"

#include "content/ProtoDescription.h"
#include "game/zidor/content/JsonTables.h"

namespace Brackwen::Sim::Proto {

void ProtoMOTDMessage::Describe(DescriptionOf<ProtoMOTDMessage>& type) {
    using Self = ProtoMOTDMessage;
    ProtoDescription b(type);
    b.Category("motd_messages");
    QZ_KEY(DeepLinkURI, "deep_link_uri");
    QZ_KEY(MiniMOTDViewTemplate, "carousel_prefab");
    QZ_KEY(LineItemMessageViewTemplate, "line_item_prefab");
    QZ_KEY(MessageViewTemplate, "full_view_prefab");
    QZ_KEY(CarouselMessageViewTemplate, "carousel_prefab");
    QZ_KEY(MaxNumViews, "max_number_views");
    QZ_KEY(AllowHide, "allow_hide");
    QZ_KEY(IsMiniBanner, "is_mini_banner");
    QZ_KEY(StartDate, "start_date");
    QZ_KEY(EndDate, "end_date");
    QZ_KEY(FilterKey, "filter_key");
    QZ_EACH(QZ_SERIALIZED_FIELD, TextFields, ImageFields, ColorFields)
}

void ProtoMOTDMessage::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    ReadAllEntries(json.GetChild("text_fields"), TextFields);
    ReadAllEntries(json.GetChild("image_fields"), ImageFields);
    ReadAllEntries(json.GetChild("color_fields"), ColorFields);
}

void ProtoMOTDMessage::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (StartDate == DateTime()) services.RecordError("Value for 'start_date' must be defined.");
    if (EndDate == DateTime()) services.RecordError("Value for 'end_date' must be defined.");
}

} // namespace Brackwen::Sim::Proto
