#include "engine/audio/Reverb.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/efx-presets.h>
#include <AL/efx.h>
#include <array>
#include <bit>

namespace Qz::Engine {

static constexpr EFXEAXREVERBPROPERTIES cPresets[cReverbs] = {
    EFX_REVERB_PRESET_GENERIC,    EFX_REVERB_PRESET_PADDEDCELL,    EFX_REVERB_PRESET_ROOM,
    EFX_REVERB_PRESET_BATHROOM,   EFX_REVERB_PRESET_LIVINGROOM,    EFX_REVERB_PRESET_STONEROOM,
    EFX_REVERB_PRESET_AUDITORIUM, EFX_REVERB_PRESET_CONCERTHALL,   EFX_REVERB_PRESET_CAVE,
    EFX_REVERB_PRESET_ARENA,      EFX_REVERB_PRESET_HANGAR,        EFX_REVERB_PRESET_CARPETEDHALLWAY,
    EFX_REVERB_PRESET_HALLWAY,    EFX_REVERB_PRESET_STONECORRIDOR, EFX_REVERB_PRESET_ALLEY,
    EFX_REVERB_PRESET_FOREST,     EFX_REVERB_PRESET_CITY,          EFX_REVERB_PRESET_MOUNTAINS,
    EFX_REVERB_PRESET_QUARRY,     EFX_REVERB_PRESET_PLAIN,         EFX_REVERB_PRESET_PARKINGLOT,
    EFX_REVERB_PRESET_SEWERPIPE,  EFX_REVERB_PRESET_UNDERWATER,    EFX_REVERB_PRESET_DRUGGED,
    EFX_REVERB_PRESET_DIZZY,      EFX_REVERB_PRESET_PSYCHOTIC};

uint32_t MakeReverb(uint8_t number) {
    alGetError();
    ALuint effect = 0, slot = 0;
    alGenEffects(1, &effect);
    alEffecti(effect, AL_EFFECT_TYPE, AL_EFFECT_EAXREVERB);
    // The fields are in the order of the AL_EAXREVERB constants. A direction has three components, and the last field
    // is an integer flag.
    const auto values =
        std::bit_cast<std::array<float, sizeof(EFXEAXREVERBPROPERTIES) / sizeof(float)>>(cPresets[number - 1]);
    const float* value = values.data();
    for (ALenum name = AL_EAXREVERB_DENSITY; name < AL_EAXREVERB_DECAY_HFLIMIT; ++name) {
        const bool isDirection = name == AL_EAXREVERB_REFLECTIONS_PAN || name == AL_EAXREVERB_LATE_REVERB_PAN;
        alEffectfv(effect, name, value);
        value += isDirection ? 3 : 1;
    }
    alEffecti(effect, AL_EAXREVERB_DECAY_HFLIMIT, cPresets[number - 1].iDecayHFLimit);
    alGenAuxiliaryEffectSlots(1, &slot);
    alAuxiliaryEffectSloti(slot, AL_EFFECTSLOT_EFFECT, static_cast<ALint>(effect));
    alDeleteEffects(1, &effect); // the slot keeps a copy
    return alGetError() == AL_NO_ERROR ? slot : 0;
}

} // namespace Qz::Engine
