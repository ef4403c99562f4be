#include "game/messages/MessageOfTheDay.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoMOTDMessage, Category("motd_messages"), QZ_KEY(TextFields, "text_fields"),
           QZ_KEY(ImageFields, "image_fields"), QZ_KEY(ColorFields, "color_fields"),
           QZ_KEY(DeepLinkURI, "deep_link_uri"), QZ_KEY(MiniMOTDViewTemplate, "carousel_prefab"),
           QZ_KEY(LineItemMessageViewTemplate, "line_item_prefab"), QZ_KEY(MessageViewTemplate, "full_view_prefab"),
           QZ_KEY(CarouselMessageViewTemplate, "carousel_prefab"), QZ_KEY(MaxNumViews, "max_number_views"),
           QZ_KEY(AllowHide, "allow_hide"), QZ_KEY(IsMiniBanner, "is_mini_banner"), QZ_KEY(StartDate, "start_date"),
           QZ_KEY(EndDate, "end_date"), QZ_KEY(FilterKey, "filter_key"))

void ProtoMOTDMessage::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (StartDate == DateTime()) services.RecordError("Value for 'start_date' must be defined.");
    if (EndDate == DateTime()) services.RecordError("Value for 'end_date' must be defined.");
}

} // namespace Brackwen::Sim::Proto
