#include "game/messages/MessageOfTheDay.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoMOTDMessage, Category("motd_messages"), KEY(TextFields, "text_fields"), KEY(ImageFields, "image_fields"),
        KEY(ColorFields, "color_fields"), KEY(DeepLinkURI, "deep_link_uri"),
        KEY(MiniMOTDViewTemplate, "carousel_prefab"), KEY(LineItemMessageViewTemplate, "line_item_prefab"),
        KEY(MessageViewTemplate, "full_view_prefab"), KEY(CarouselMessageViewTemplate, "carousel_prefab"),
        KEY(MaxNumViews, "max_number_views"), KEY(AllowHide, "allow_hide"), KEY(IsMiniBanner, "is_mini_banner"),
        KEY(StartDate, "start_date"), KEY(EndDate, "end_date"), KEY(FilterKey, "filter_key"))

void ProtoMOTDMessage::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (StartDate == DateTime()) services.RecordError("Value for 'start_date' must be defined.");
    if (EndDate == DateTime()) services.RecordError("Value for 'end_date' must be defined.");
}

} // namespace Brackwen::Sim::Proto
