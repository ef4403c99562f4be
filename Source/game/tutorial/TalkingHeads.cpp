#include "game/tutorial/TalkingHeads.h"

#include "game/MetaSimulation.h"
#include "game/tutorial/FTUEContext.h"
#include "game/tutorial/OverlayRects.h"

namespace Brackwen::Sim::Proto::FTUE {

QZ_CONTENT_PART(RectOffset, QZ_KEY(Scale, "scale"), QZ_KEY(ScaleToEdge, "scale_to_edge"),
                QZ_KEY(PixelOffset, "pixel_offset"))
QZ_CONTENT_PART(RectXOffset, b.Base<RectOffset>(), QZ_KEY(Left, "left"), QZ_KEY(Right, "right"))
QZ_CONTENT_PART(RectYOffset, b.Base<RectOffset>(), QZ_KEY(Top, "top"), QZ_KEY(Bottom, "bottom"))
QZ_CONTENT_PART(RectInfo, b.Base<RectOffset>(), QZ_KEY(Target, "target"), QZ_KEY(Hidden, "hidden"),
                QZ_KEY(UseRenderRect, "use_render_rect"), QZ_KEY(XOffset, "x_offset"), QZ_KEY(YOffset, "y_offset"))
QZ_CONTENT_PART(InteractArrowInfo, b.Base<RectInfo>(), QZ_KEY(Angle, "angle"), QZ_KEY(Offset, "offset"),
                QZ_KEY(PositionXOffset, "position_x_offset"), QZ_KEY(PositionYOffset, "position_y_offset"),
                QZ_KEY(Color, "color"), QZ_KEY(Flip, "flip"), QZ_KEY(IsRectangle, "is_rectangle"))

QZ_CONTENT_PART(SkeletalAnimStep, QZ_KEY(Name, "name"), QZ_KEY(Description, "description"), QZ_KEY(Loop, "loop"),
                QZ_KEY(Delay, "delay"))
QZ_CONTENT_PART(SkeletalAnim, QZ_KEY(SkeletalAsset, "skeletalAsset"),
                QZ_KEY(SkeletalAnimSequence, "skeletalAnimSequence"), QZ_KEY(InitialFlipX, "initialFlipX"))

QZ_CONTENT(Speaker, Ignored(), QZ_KEY(TalkingHeadName, "talking_head_name"),
           QZ_KEY(TalkingHeadColor, "talking_head_color"), QZ_KEY(Icon, "icon"), QZ_KEY(Fx, "talking_head_fx"),
           QZ_KEY(UseSkeletalAnim, "useSkeletalAnim"), QZ_KEY(SkeletalAnimInfo, "skeletalAnimInfo"))
QZ_CONTENT(TalkingHeadInfo, Ignored().Base<Speaker>(), QZ_KEY(Message, "message"), QZ_KEY(Position, "position"),
           QZ_KEY(Key, "key"))

} // namespace Brackwen::Sim::Proto::FTUE

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoFTUETalkingHead, Category("ftue_talking_head").Base<FTUE::Speaker>(), QZ_KEY(Name, "name"),
           QZ_KEY(DefaultText, "default_text"))

void ProtoFTUETalkingHeadList::Describe(DescriptionOf<ProtoFTUETalkingHeadList>& type) {
    using Self = ProtoFTUETalkingHeadList;
    ProtoDescription b(type);
    b.Category("ftue_talking_head_list");
    QZ_EACH(QZ_SERIALIZED_FIELD, Values)
}

void ProtoFTUETalkingHeadList::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    for (const auto& [name, child] : json.ChildNodes()) {
        Ref<ProtoFTUETalkingHead> head;
        if (!child.GetValue(head)) continue;
        head->Name = name;
        Values.Add(std::string(name), head);
    }
}

void ProtoFTUETalkingHeadList::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (!Default()) services.RecordError("No default talking head defined");
}

Ref<ProtoFTUETalkingHead> ProtoFTUETalkingHeadList::Find(const std::string& name) const {
    const Ref<ProtoFTUETalkingHead>* head = Values.Find(name);
    return head ? *head : nullptr;
}

} // namespace Brackwen::Sim::Proto
