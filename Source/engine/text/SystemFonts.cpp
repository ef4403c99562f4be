#include "engine/text/SystemFonts.h"

#include <fontconfig/fontconfig.h>
#include <memory>

namespace Qz::Engine {

// Colour fonts, such as emoji fonts, contain pictures, although they are listed as outline fonts.
static bool HasOutlines(const FcPattern* font) {
    FcBool isOutline = FcFalse, isInColor = FcFalse;
    FcPatternGetBool(font, FC_COLOR, 0, &isInColor);
    return FcPatternGetBool(font, FC_OUTLINE, 0, &isOutline) == FcResultMatch && isOutline && !isInColor;
}

// Returns whether any system font has the character. This is checked first, because searching for the best font is
// slow, and text from other players may contain thousands of characters that no font has.
static bool HasAnyFont(char32_t character) {
    static const FcCharSet* const sCharacters = [] {
        FcCharSet* const all = FcCharSetCreate();
        const FcFontSet* const fonts = FcConfigGetFonts(nullptr, FcSetSystem);
        for (int i = 0; fonts && i < fonts->nfont; ++i) {
            FcCharSet* has = nullptr;
            if (HasOutlines(fonts->fonts[i]) &&
                FcPatternGetCharSet(fonts->fonts[i], FC_CHARSET, 0, &has) == FcResultMatch)
                FcCharSetMerge(all, has, nullptr);
        }
        return all;
    }();
    return FcCharSetHasChar(sCharacters, character);
}

std::optional<FontFile> FindSystemFont(char32_t character) {
    if (!HasAnyFont(character)) return std::nullopt;
    const std::unique_ptr<FcCharSet, void (*)(FcCharSet*)> characters(FcCharSetCreate(), FcCharSetDestroy);
    FcCharSetAddChar(characters.get(), character);
    const std::unique_ptr<FcPattern, void (*)(FcPattern*)> wanted(FcPatternCreate(), FcPatternDestroy);
    FcPatternAddCharSet(wanted.get(), FC_CHARSET, characters.get());
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    FcPatternAddBool(wanted.get(), FC_COLOR, FcFalse);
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
        !FcCharSetHasChar(has, character) || !HasOutlines(nearest.get()) ||
        FcPatternGetString(nearest.get(), FC_FILE, 0, &path) != FcResultMatch)
        return std::nullopt;
    FcPatternGetInteger(nearest.get(), FC_INDEX, 0, &index);
    return FontFile{reinterpret_cast<const char*>(path), index};
}

} // namespace Qz::Engine
