#include "engine/text/SystemFonts.h"

#include <fontconfig/fontconfig.h>
#include <memory>

namespace Qz::Engine {

// Returns whether the font has outlines, or pictures in colour. Coloured outlines can't be drawn.
static bool IsUsable(const FcPattern* font, bool hasPictures) {
    FcBool isOutline = FcFalse, isInColor = FcFalse;
    FcPatternGetBool(font, FC_COLOR, 0, &isInColor);
    return FcPatternGetBool(font, FC_OUTLINE, 0, &isOutline) == FcResultMatch && isOutline != hasPictures &&
           isInColor == hasPictures;
}

// Returns whether any system font has the character. This is checked first, because searching for the best font is
// slow, and text from other players may contain thousands of characters that no font has.
static bool HasAnyFont(char32_t character, bool hasPictures) {
    const auto findAll = [](bool arePictures) {
        FcCharSet* const all = FcCharSetCreate();
        const FcFontSet* const fonts = FcConfigGetFonts(nullptr, FcSetSystem);
        for (int i = 0; fonts && i < fonts->nfont; ++i) {
            FcCharSet* has = nullptr;
            if (IsUsable(fonts->fonts[i], arePictures) &&
                FcPatternGetCharSet(fonts->fonts[i], FC_CHARSET, 0, &has) == FcResultMatch)
                FcCharSetMerge(all, has, nullptr);
        }
        return all;
    };
    static const FcCharSet* const sCharacters[] = {findAll(false), findAll(true)};
    return FcCharSetHasChar(sCharacters[hasPictures], character);
}

std::optional<FontFile> FindSystemFont(char32_t character, bool hasPictures) {
    if (!HasAnyFont(character, hasPictures)) return std::nullopt;
    const std::unique_ptr<FcCharSet, void (*)(FcCharSet*)> characters(FcCharSetCreate(), FcCharSetDestroy);
    FcCharSetAddChar(characters.get(), character);
    const std::unique_ptr<FcPattern, void (*)(FcPattern*)> wanted(FcPatternCreate(), FcPatternDestroy);
    FcPatternAddCharSet(wanted.get(), FC_CHARSET, characters.get());
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    FcPatternAddBool(wanted.get(), FC_COLOR, hasPictures);
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, FC_WEIGHT_BOLD); // matches the game's own fonts
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());

    FcResult result;
    const std::unique_ptr<FcPattern, void (*)(FcPattern*)> nearest(FcFontMatch(nullptr, wanted.get(), &result),
                                                                   FcPatternDestroy);
    FcCharSet* has = nullptr;
    FcChar8* path = nullptr;
    int index = 0;
    if (!nearest || FcPatternGetCharSet(nearest.get(), FC_CHARSET, 0, &has) != FcResultMatch ||
        !FcCharSetHasChar(has, character) || !IsUsable(nearest.get(), hasPictures) ||
        FcPatternGetString(nearest.get(), FC_FILE, 0, &path) != FcResultMatch)
        return std::nullopt;
    FcPatternGetInteger(nearest.get(), FC_INDEX, 0, &index);
    return FontFile{reinterpret_cast<const char*>(path), index};
}

} // namespace Qz::Engine
