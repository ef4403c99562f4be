#include "engine/text/Font.h"

#include "core/logging/QzLogger.h"
#include "engine/text/DistanceField.h"
#include "engine/text/SystemFonts.h"
#include "engine/text/Unicode.h"
#include "runtime/text/Utf.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <algorithm>
#include <cmath>
#include <hb-ft.h>

namespace Qz::Engine {

namespace {
constexpr int cSize = 48, cMargin = 8; // font size in the atlas, and margin around each glyph, in pixels
static_assert(Font::cSpread == static_cast<float>(cMargin) / cSize);
constexpr float cUnit = 1.0f / (cSize * 64); // FreeType and HarfBuzz measure in 64ths of a pixel

// Returns the picture of an emoji at half its size, because texts show it even smaller.
Bitmap ReadPicture(const FT_Bitmap& from) {
    if (from.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
    Bitmap half(static_cast<int>(from.width / 2), static_cast<int>(from.rows / 2));
    for (int y = 0; y < half.height; ++y)
        for (int x = 0; x < half.width; ++x) {
            const uint8_t* const above = from.buffer + 2 * y * from.pitch + 8 * x;
            const auto mean = [&](int channel) -> uint32_t {
                const uint8_t* const at = above + channel;
                return (at[0] + at[4] + at[from.pitch] + at[from.pitch + 4]) / 4;
            };
            half.At(x, y) = mean(2) | mean(1) << 8 | mean(0) << 16 | mean(3) << 24;
        }
    return half;
}
} // namespace

struct Font::Face {
    explicit Face(const std::string& file, int index = 0) {
        if (FT_Init_FreeType(&library)) throw InvalidOperationException("FreeType doesn't start.");
        if (FT_New_Face(library, file.c_str(), index, &face)) {
            FT_Done_FreeType(library);
            throw IOException(file + " isn't a font, or doesn't exist.");
        }
        if (FT_Set_Pixel_Sizes(face, 0, cSize) && FT_Select_Size(face, 0) == 0) // a font of pictures has fixed sizes
            pixels = face->size->metrics.y_ppem;
        shaper = hb_ft_font_create_referenced(face);
        hb_ft_font_set_load_flags(shaper, FT_LOAD_NO_HINTING);
    }
    ~Face() {
        hb_font_destroy(shaper);
        FT_Done_Face(face);
        FT_Done_FreeType(library);
    }
    bool Has(char32_t character) const {
        hb_codepoint_t glyph;
        return hb_font_get_nominal_glyph(shaper, character, &glyph);
    }
    bool HasAll(std::string_view text) const {
        for (size_t at = 0; at < text.size();)
            if (!Has(DecodeUtf8(text, at))) return false;
        return true;
    }
    bool HasPictures() const { return !FT_IS_SCALABLE(face); }
    const Rect& AreaOf(uint32_t index) {
        const auto [found, isNew] = areas.try_emplace(index);
        if (!isNew || FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING)) return found->second;
        const FT_Glyph_Metrics& metrics = face->glyph->metrics;
        if (metrics.width == 0) return found->second;
        // Rounds outwards to whole pixels, like the rendered glyph.
        const auto low = [](FT_Pos v) { return std::floor(static_cast<float>(v) / 64); };
        const auto high = [](FT_Pos v) { return std::ceil(static_cast<float>(v) / 64); };
        const float margin = HasPictures() ? 0 : cMargin;
        const float left = low(metrics.horiBearingX) - margin, top = high(metrics.horiBearingY) + margin;
        const float right = high(metrics.horiBearingX + metrics.width) + margin;
        const float bottom = low(metrics.horiBearingY - metrics.height) - margin;
        return found->second = {{left / pixels, bottom / pixels}, {(right - left) / pixels, (top - bottom) / pixels}};
    }
    Bitmap Draw(uint32_t index) const {
        FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_RENDER | FT_LOAD_COLOR);
        const FT_Bitmap& bitmap = face->glyph->bitmap;
        if (HasPictures()) return ReadPicture(bitmap);
        return MakeDistanceField(bitmap.buffer, static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows),
                                 bitmap.pitch, cMargin);
    }

    // Returns a system font that has the character, or null.
    Face* FindSubstitute(char32_t character, bool hasPictures) {
        const auto [known, isNew] = substitutes[hasPictures].try_emplace(character);
        if (!isNew) return known->second;
        for (const auto& substitute : deviceFaces)
            if (substitute->HasPictures() == hasPictures && substitute->Has(character))
                return known->second = substitute.get();
        const std::optional<FontFile> file = FindSystemFont(character, hasPictures);
        if (!file) return nullptr;
        try {
            known->second = deviceFaces.emplace_back(std::make_unique<Face>(file->path, file->index)).get();
        } catch (const IOException& e) {
            Core::QzLogger::LogWarning("Font", "{0}", e.Message());
        }
        return known->second;
    }

    FT_Library library = nullptr; // one for each face, because threads mustn't share a library
    FT_Face face = nullptr;
    float pixels = cSize; // the size at which glyphs are measured and drawn
    hb_font_t* shaper = nullptr;
    uint64_t owner = Atlas::NewOwner();
    std::unordered_map<uint32_t, Rect> areas;
    std::vector<std::unique_ptr<Face>> deviceFaces;     // system fonts; only the font's first face has any
    std::unordered_map<char32_t, Face*> substitutes[2]; // [1] are fonts with pictures
};

Font::Font(const std::vector<std::string>& files) {
    for (const std::string& file : files) _faces.push_back(std::make_unique<Face>(file));
    if (_faces.empty()) throw ArgumentException("A font needs a file.", "files");
    const auto& metrics = _faces[0]->face->size->metrics;
    const FT_Pos gap = std::max<FT_Pos>(0, metrics.height - metrics.ascender + metrics.descender);
    _ascent = (static_cast<float>(metrics.ascender) + static_cast<float>(gap) / 2) * cUnit;
    _descent = (static_cast<float>(-metrics.descender) + static_cast<float>(gap) / 2) * cUnit;
}

Font::~Font() = default;

// Prefers pictures for emojis, even if the game's own fonts have outlines for them.
Font::Face& Font::FaceFor(char32_t character, bool isEmoji) const {
    if (Face* const picture = isEmoji ? _faces[0]->FindSubstitute(character, true) : nullptr) return *picture;
    for (const auto& face : _faces)
        if (face->Has(character)) return *face;
    for (const bool hasPictures : {false, true})
        if (Face* const other = _faces[0]->FindSubstitute(character, hasPictures)) return *other;
    return *_faces[0];
}

struct Font::Part {
    Face* face;
    std::string_view text;
};

// Returns whether the character is a joiner or a variation selector. These have no glyphs of their own.
static bool IsJoiner(char32_t c) { return c == 0x200C || c == 0x200D || (c >= 0xFE00 && c < 0xFE10); }

// Adjacent letters of one script may join, so they are taken from the same font if possible. Accents and joiners stay
// with the preceding letter.
ShapedText Font::Shape(std::string_view text, bool isReadFromRight) {
    std::vector<Part> parts;
    hb_script_t previousScript = HB_SCRIPT_COMMON;
    for (size_t at = 0, from = 0; at < text.size();) {
        const size_t start = at;
        const char32_t c = DecodeUtf8(text, at);
        const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), c);
        const bool isSame = script == HB_SCRIPT_INHERITED || (script == previousScript && script != HB_SCRIPT_COMMON);
        Part* const word = isSame && !parts.empty() ? &parts.back() : nullptr;
        size_t next = at;
        const bool isEmoji = IsEmoji(c, at < text.size() ? DecodeUtf8(text, next) : 0);
        Face* const face = word && (IsJoiner(c) || word->face->Has(c)) ? word->face : &FaceFor(c, isEmoji);
        if (word && word->face != face && face->HasAll(word->text)) word->face = face;
        if (parts.empty() || parts.back().face != face) {
            parts.push_back({face, {}});
            from = start;
        }
        parts.back().text = text.substr(from, at - from);
        if (script != HB_SCRIPT_INHERITED) previousScript = script;
    }
    if (isReadFromRight) std::ranges::reverse(parts);
    ShapedText shaped;
    for (const Part& part : parts) AddGlyphs(part, isReadFromRight, shaped);
    return shaped;
}

// The maximum vertical offset of accents. A player could put hundreds of accents on one letter, and cover the lines
// above.
static constexpr float cHighest = 2; // as a multiple of the text size

void Font::AddGlyphs(const Part& part, bool isReadFromRight, ShapedText& to) {
    Face& face = *part.face;
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, part.text.data(), static_cast<int>(part.text.size()), 0, -1);
    hb_buffer_set_direction(buffer, isReadFromRight ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(face.shaper, buffer, nullptr, 0);
    uint32_t count;
    const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(buffer, &count);
    const float unit = 1 / (face.pixels * 64);
    for (uint32_t i = 0; i < count; ++i) {
        const Rect& area = face.AreaOf(info[i].codepoint);
        const Vec2 from{to.width + static_cast<float>(place[i].x_offset) * unit,
                        std::clamp(static_cast<float>(place[i].y_offset) * unit, -cHighest, cHighest)};
        if (area.size.x > 0)
            to.glyphs.push_back({{from + area.min, area.size}, {face.owner, info[i].codepoint}, face.HasPictures()});
        to.width += static_cast<float>(place[i].x_advance) * unit;
    }
    hb_buffer_destroy(buffer);
}

Atlas::Place Font::PlaceOn(Atlas& atlas, const Glyph& glyph) const {
    return atlas.Find(glyph.key, [&] {
        for (const auto* faces : {&_faces, &std::as_const(_faces[0]->deviceFaces)})
            for (const auto& face : *faces)
                if (face->owner == glyph.key.owner) return face->Draw(glyph.key.variant);
        throw ArgumentException("The glyph is of another font.", "glyph");
    });
}

} // namespace Qz::Engine
