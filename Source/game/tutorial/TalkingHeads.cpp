#include "game/tutorial/TalkingHeads.h"

#include "game/MetaSimulation.h"
#include "game/tutorial/FTUEContext.h"
#include "game/tutorial/OverlayRects.h"

namespace Brackwen::Sim::Proto::FTUE {

COMPONENT(RectOffset, KEY(Scale, "scale"), KEY(ScaleToEdge, "scale_to_edge"), KEY(PixelOffset, "pixel_offset"))
COMPONENT(RectXOffset, b.Base<RectOffset>(), KEY(Left, "left"), KEY(Right, "right"))
COMPONENT(RectYOffset, b.Base<RectOffset>(), KEY(Top, "top"), KEY(Bottom, "bottom"))
COMPONENT(RectInfo, b.Base<RectOffset>(), KEY(Target, "target"), KEY(Hidden, "hidden"),
          KEY(UseRenderRect, "use_render_rect"), KEY(XOffset, "x_offset"), KEY(YOffset, "y_offset"))
COMPONENT(InteractArrowInfo, b.Base<RectInfo>(), KEY(Angle, "angle"), KEY(Offset, "offset"),
          KEY(PositionXOffset, "position_x_offset"), KEY(PositionYOffset, "position_y_offset"), KEY(Color, "color"),
          KEY(Flip, "flip"), KEY(IsRectangle, "is_rectangle"))

COMPONENT(SkeletalAnimStep, KEY(Name, "name"), KEY(Description, "description"), KEY(Loop, "loop"), KEY(Delay, "delay"))
COMPONENT(SkeletalAnim, KEY(SkeletalAsset, "skeletalAsset"), KEY(SkeletalAnimSequence, "skeletalAnimSequence"),
          KEY(InitialFlipX, "initialFlipX"))

CONTENT(Speaker, Ignored(), KEY(TalkingHeadName, "talking_head_name"), KEY(TalkingHeadColor, "talking_head_color"),
        KEY(Icon, "icon"), KEY(Fx, "talking_head_fx"), KEY(UseSkeletalAnim, "useSkeletalAnim"),
        KEY(SkeletalAnimInfo, "skeletalAnimInfo"))
CONTENT(TalkingHeadInfo, Ignored().Base<Speaker>(), KEY(Message, "message"), KEY(Position, "position"), KEY(Key, "key"))

} // namespace Brackwen::Sim::Proto::FTUE

namespace Brackwen::Sim::Proto {

CONTENT(ProtoFTUETalkingHead, Category("ftue_talking_head").Base<FTUE::Speaker>(), KEY(Name, "name"),
        KEY(DefaultText, "default_text"))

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
