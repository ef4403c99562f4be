#pragma once
// A character who walks around the city map, with its model, sounds, size and portrait settings.
//
//     "characters": {"guide": {"friendly_name": "Ada", "model_prefab": "Characters/Ada", "radius": 0.5, "height_bounds": 1.8,
//         "attachments": [{"name": "hat", "prefab": "Props/Hat", "parent_joint": "head", "position": [0, 0.1, 0]}]}}
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "core/numbers/FixedPointNumber.h"
#include "core/vectors/Vector3.h"

namespace Brackwen::Sim::Proto {

// An item that a character wears or carries.
class ProtoAttachment final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoAttachment>& type);
    void Validate(IValidationServices& services) override;

    std::string Name, Template, ParentJoint;
    Vector3<float> PositionOffset, RotationOffset, Scale = Vector3<float>::One;
};

class ProtoCharacter final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoCharacter>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::string FriendlyName, ModelTemplate, TimelineLibraryName, AudioEventLibraryName, Portrait, BigPortrait, DeathFX;
    Array<std::string> SoundBankNames;
    bool DissolveOnDeath = false, ApplyGearBuff = false, IsInvincible = false;
    float Scale = 1, AudioPitch = 1;
    FixedPointNumber Radius, StaticRadius, HeightBounds; // StaticRadius applies while standing, and defaults to Radius

    // Settings for rendering the character's portrait.
    float UI3DRotationX = 0, UI3DRotationY = 0, UI3DRotationZ = 0, UI3DOffsetX = 0, UI3DOffsetY = 0;
    bool UI3DAutoScale = false;
    float UI3DScale = 0, UI3DCameraFOV = 35, UI3DCameraDistance = -4.42f;
    bool UI3DRenderConstantly = false, UI3DLimitFrameRate = false;
    int32_t UI3DFrameRateLimit = 30;

    Array<Ref<ProtoAttachment>> Attachments;
    Array<std::string> Tags;
};

} // namespace Brackwen::Sim::Proto
