#pragma once
// The characters who speak in the tutorial, and their lines.
//
//     "talking_head_list": {"default": {"talking_head_name": "^Ada^", "icon": "ada", "talking_head_color": "yellow"}}
//     "talking_heads": {"left": {"message": "^Welcome, {Sim.Player.Name}!^"}, "right": {"key": "rival", …}}
//
// If a line has no text, icon, name or colour, it uses that of its talking head.
#include "content/compiler/InterpolatedLocString.h"
#include "core/utilities/QzColor.h"
#include "runtime/time/TimeSpan.h"

namespace Brackwen::Sim::Proto {
class FTUEContext;
}

namespace Brackwen::Sim::Proto::FTUE {

class SkeletalAnimStep final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<SkeletalAnimStep>& type);

    std::string Name, Description;
    bool Loop = false;
    TimeSpan Delay;
};

class SkeletalAnim final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<SkeletalAnim>& type);

    std::string SkeletalAsset;
    std::vector<Ref<SkeletalAnimStep>> SkeletalAnimSequence;
    bool InitialFlipX = false;
};

// The appearance of a speaker.
class Speaker : public ProtoObject {
public:
    static void Describe(DescriptionOf<Speaker>& type);

    Ref<LocalizedString> TalkingHeadName;
    std::optional<QzColor> TalkingHeadColor;
    std::string Icon, Fx;
    bool UseSkeletalAnim = false; // whether to show SkeletalAnimInfo instead of the icon
    Ref<SkeletalAnim> SkeletalAnimInfo;
};

// A line that a speaker says.
class TalkingHeadInfo final : public Speaker {
public:
    static void Describe(DescriptionOf<TalkingHeadInfo>& type);

    Ref<InterpolatedLocStringOf<FTUEContext>> Message;
    std::string Position; // position on the screen
    std::string Key;      // identifies the talking head
};

} // namespace Brackwen::Sim::Proto::FTUE

namespace Brackwen::Sim::Proto {

class ProtoFTUETalkingHead final : public FTUE::Speaker {
public:
    static void Describe(DescriptionOf<ProtoFTUETalkingHead>& type);

    std::string Name; // lines refer to the talking head by this name
    Ref<LocalizedString> DefaultText;
};

class ProtoFTUETalkingHeadList final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoFTUETalkingHeadList>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    Ref<ProtoFTUETalkingHead> Default() const { return Find("default"); }
    Ref<ProtoFTUETalkingHead> Find(const std::string& name) const; // null if not found

    Dictionary<std::string, Ref<ProtoFTUETalkingHead>> Values;
};

} // namespace Brackwen::Sim::Proto
