#include "engine/text/SystemFonts.h"

#include <fontconfig/fontconfig.h>
#include <memory>

namespace Qz::Engine {

std::optional<FontFile> FindSystemFont(char32_t character) {
    const std::unique_ptr<FcCharSet, void (*)(FcCharSet*)> characters(FcCharSetCreate(), FcCharSetDestroy);
    FcCharSetAddChar(characters.get(), character);
    const std::unique_ptr<FcPattern, void (*)(FcPattern*)> wanted(FcPatternCreate(), FcPatternDestroy);
    FcPatternAddCharSet(wanted.get(), FC_CHARSET, characters.get());
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, FC_WEIGHT_BOLD); // as the game's own
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());

    FcResult result;
    const std::unique_ptr<FcPattern, void (*)(FcPattern*)> nearest(FcFontMatch(nullptr, wanted.get(), &result),
                                                                   FcPatternDestroy);
    FcCharSet* has = nullptr;
    FcBool isScalable = FcFalse; // faces in colour are pictures, not outlines
    FcChar8* path = nullptr;
    int index = 0;
    if (!nearest || FcPatternGetCharSet(nearest.get(), FC_CHARSET, 0, &has) != FcResultMatch ||
        !FcCharSetHasChar(has, character) ||
        FcPatternGetBool(nearest.get(), FC_SCALABLE, 0, &isScalable) != FcResultMatch || !isScalable ||
        FcPatternGetString(nearest.get(), FC_FILE, 0, &path) != FcResultMatch)
        return std::nullopt;
    FcPatternGetInteger(nearest.get(), FC_INDEX, 0, &index);
    return FontFile{reinterpret_cast<const char*>(path), index};
}

} // namespace Qz::Engine
