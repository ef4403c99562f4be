#include "game/characters/ProtoCharacter.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT_PART(ProtoAttachment, QZ_KEY(Name, "name"), QZ_KEY(Template, "prefab").Required("Must define prefab."),
                QZ_KEY(ParentJoint, "parent_joint"), QZ_KEY(PositionOffset, "position"),
                QZ_KEY(RotationOffset, "rotation"), QZ_KEY(Scale, "scale"))
void ProtoAttachment::Validate(IValidationServices& services) {
    ProtoComponent::Validate(services);
    if (ParentJoint.empty())
        services.ErrorHandler().RecordWarning(
            "No parent_joint defined. Attachment will use character root as fallback.");
}

void ProtoCharacter::Describe(DescriptionOf<ProtoCharacter>& type) {
    ProtoDescription b(type);
    b.Category("characters");
    QZ_KEY(FriendlyName, "friendly_name");
    QZ_KEY(ModelTemplate, "model_prefab");
    QZ_KEY(TimelineLibraryName, "timeline_library_name");
    QZ_KEY(SoundBankNames, "sound_banks");
    QZ_KEY(AudioEventLibraryName, "audio_event_library");
    QZ_KEY(Portrait, "portrait");
    QZ_KEY(BigPortrait, "big_portrait");
    QZ_KEY(DeathFX, "death_fx");
    QZ_KEY(DissolveOnDeath, "dissolve_on_death");
    QZ_KEY(ApplyGearBuff, "apply_gear_buff");
    QZ_KEY(Scale, "scale");
    QZ_KEY(AudioPitch, "audio_pitch");
    QZ_KEY(IsInvincible, "is_invincible");
    QZ_KEY(Radius, "radius");
    QZ_KEY(StaticRadius, "static_radius");
    QZ_KEY(HeightBounds, "height_bounds");
    QZ_KEY(UI3DRotationX, "UI3D_rotation_x");
    QZ_KEY(UI3DRotationY, "UI3D_rotation_y");
    QZ_KEY(UI3DRotationZ, "UI3D_rotation_z");
    QZ_KEY(UI3DOffsetX, "UI3D_offset_x");
    QZ_KEY(UI3DOffsetY, "UI3D_offset_y");
    QZ_KEY(UI3DAutoScale, "UI3D_auto_scale");
    QZ_KEY(UI3DScale, "UI3D_scale");
    QZ_KEY(UI3DCameraFOV, "UI3D_camera_FOV");
    QZ_KEY(UI3DCameraDistance, "UI3D_camera_distance");
    QZ_KEY(UI3DRenderConstantly, "UI3D_render_constantly");
    QZ_KEY(UI3DLimitFrameRate, "UI3D_limit_frame_rate");
    QZ_KEY(UI3DFrameRateLimit, "UI3D_frame_rate_limit");
    QZ_KEY(Attachments, "attachments").Validated();
    QZ_KEY(Tags, "tags");
}

void ProtoCharacter::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    if (!json.ContainsChild("static_radius")) StaticRadius = Radius;
}

} // namespace Brackwen::Sim::Proto
