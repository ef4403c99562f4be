#include "game/characters/ProtoCharacter.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

COMPONENT(ProtoAttachment, KEY(Name, "name"), KEY(Template, "prefab").Required("Must define prefab."),
          KEY(ParentJoint, "parent_joint"), KEY(PositionOffset, "position"), KEY(RotationOffset, "rotation"),
          KEY(Scale, "scale"))
void ProtoAttachment::Validate(IValidationServices& services) {
    ProtoComponent::Validate(services);
    if (ParentJoint.empty())
        services.ErrorHandler().RecordWarning(
            "No parent_joint defined. Attachment will use character root as fallback.");
}

void ProtoCharacter::Describe(DescriptionOf<ProtoCharacter>& type) {
    ProtoDescription b(type);
    b.Category("characters");
    KEY(FriendlyName, "friendly_name");
    KEY(ModelTemplate, "model_prefab");
    KEY(TimelineLibraryName, "timeline_library_name");
    KEY(SoundBankNames, "sound_banks");
    KEY(AudioEventLibraryName, "audio_event_library");
    KEY(Portrait, "portrait");
    KEY(BigPortrait, "big_portrait");
    KEY(DeathFX, "death_fx");
    KEY(DissolveOnDeath, "dissolve_on_death");
    KEY(ApplyGearBuff, "apply_gear_buff");
    KEY(Scale, "scale");
    KEY(AudioPitch, "audio_pitch");
    KEY(IsInvincible, "is_invincible");
    KEY(Radius, "radius");
    KEY(StaticRadius, "static_radius");
    KEY(HeightBounds, "height_bounds");
    KEY(UI3DRotationX, "UI3D_rotation_x");
    KEY(UI3DRotationY, "UI3D_rotation_y");
    KEY(UI3DRotationZ, "UI3D_rotation_z");
    KEY(UI3DOffsetX, "UI3D_offset_x");
    KEY(UI3DOffsetY, "UI3D_offset_y");
    KEY(UI3DAutoScale, "UI3D_auto_scale");
    KEY(UI3DScale, "UI3D_scale");
    KEY(UI3DCameraFOV, "UI3D_camera_FOV");
    KEY(UI3DCameraDistance, "UI3D_camera_distance");
    KEY(UI3DRenderConstantly, "UI3D_render_constantly");
    KEY(UI3DLimitFrameRate, "UI3D_limit_frame_rate");
    KEY(UI3DFrameRateLimit, "UI3D_frame_rate_limit");
    KEY(Attachments, "attachments").Validated();
    KEY(Tags, "tags");
}

void ProtoCharacter::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    if (!json.ContainsChild("static_radius")) StaticRadius = Radius;
}

} // namespace Brackwen::Sim::Proto
