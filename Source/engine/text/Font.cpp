#include "engine/text/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <cmath>
#include <hb-ft.h>

namespace Qz::Engine {

namespace {
constexpr int cSize = 48, cSpread = 8; // of the glyphs on the texture, and how far their distances reach

FT_Library TheLibrary() {
    static FT_Library library = [] {
        FT_Library made;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// The squared distance of each place of a line to the nearest one with 0, in one pass (Felzenszwalb, Huttenlocher).
void Spread(float* line, int count, int stride) {
    static thread_local std::vector<float> f, bounds;
    static thread_local std::vector<int> lowest;
    f.resize(count), bounds.resize(count + 1), lowest.resize(count);
    for (int i = 0; i < count; ++i) f[i] = line[i * stride];
    int k = 0;
    lowest[0] = 0, bounds[0] = -1e20f, bounds[1] = 1e20f;
    for (int q = 1; q < count; ++q) {
        float s;
        do {
            const int r = lowest[k];
            s = (f[q] - f[r] + static_cast<float>(q * q - r * r)) / static_cast<float>(2 * (q - r));
        } while (s <= bounds[k] && --k > -1);
        lowest[++k] = q, bounds[k] = s, bounds[k + 1] = 1e20f;
    }
    for (int q = 0, at = 0; q < count; ++q) {
        while (bounds[at + 1] < static_cast<float>(q)) ++at;
        const auto d = static_cast<float>(q - lowest[at]);
        line[q * stride] = f[lowest[at]] + d * d;
    }
}

// From how much of each pixel is covered to how far it is from the edge: 128 on it, 255 inside, 0 outside.
std::vector<uint32_t> Distances(const FT_Bitmap& bitmap, int width, int height) {
    std::vector<float> outside(static_cast<size_t>(width) * height, 1e10f), inside(outside.size(), 0);
    for (int y = 0; y < static_cast<int>(bitmap.rows); ++y)
        for (int x = 0; x < static_cast<int>(bitmap.width); ++x) {
            const size_t at = static_cast<size_t>(y + cSpread) * width + x + cSpread;
            const float covered = static_cast<float>(bitmap.buffer[y * bitmap.pitch + x]) / 255;
            const float off = 0.5f - covered;
            outside[at] = covered == 1 ? 0 : covered == 0 ? 1e10f : std::pow(std::max(0.0f, off), 2.0f);
            inside[at] = covered == 1 ? 1e10f : covered == 0 ? 0 : std::pow(std::max(0.0f, -off), 2.0f);
        }
    for (auto* field : {&outside, &inside}) {
        for (int x = 0; x < width; ++x) Spread(&(*field)[x], height, width);
        for (int y = 0; y < height; ++y) Spread(&(*field)[static_cast<size_t>(y) * width], width, 1);
    }
    std::vector<uint32_t> result(outside.size());
    for (size_t i = 0; i < result.size(); ++i) {
        const float d = std::sqrt(outside[i]) - std::sqrt(inside[i]);
        result[i] = static_cast<uint32_t>(std::clamp(127.5f - d / cSpread * 127.5f, 0.0f, 255.0f)) << 24;
    }
    return result;
}
} // namespace

struct Font::Face {
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    std::unordered_map<uint32_t, Glyph> glyphs;
};

Font::Font(Batch& batch, const std::vector<std::string>& files) : _batch(batch) {
    for (const std::string& file : files) {
        auto face = std::make_unique<Face>();
        if (FT_New_Face(TheLibrary(), file.c_str(), 0, &face->face)) throw IOException(file + " is no font.");
        FT_Set_Pixel_Sizes(face->face, 0, cSize);
        face->shaper = hb_ft_font_create_referenced(face->face);
        hb_ft_font_set_load_flags(face->shaper, FT_LOAD_NO_HINTING);
        _faces.push_back(std::move(face));
    }
}

Font::~Font() {
    for (const auto& face : _faces) {
        hb_font_destroy(face->shaper);
        FT_Done_Face(face->face);
    }
}

const Font::Glyph& Font::Find(Face& face, uint32_t index) {
    const auto [found, isNew] = face.glyphs.try_emplace(index);
    if (!isNew) return found->second;
    FT_Load_Glyph(face.face, index, FT_LOAD_NO_HINTING | FT_LOAD_RENDER);
    const FT_GlyphSlot slot = face.face->glyph;
    if (slot->bitmap.width == 0) return found->second;
    const int width = static_cast<int>(slot->bitmap.width) + 2 * cSpread;
    const int height = static_cast<int>(slot->bitmap.rows) + 2 * cSpread;
    if (_x + width + 1 > Batch::cAtlas) _x = 1, _y += _rowHeight + 1, _rowHeight = 0;
    if (_y + height + 1 > Batch::cAtlas) throw InvalidOperationException("The glyphs don't fit on one texture.");
    const std::vector<uint32_t> distances = Distances(slot->bitmap, width, height);
    _batch.Put(_x, _y, width, height, distances.data());
    const auto at = [](int v) { return static_cast<float>(v) / Batch::cAtlas; };
    const auto em = [](int v) { return static_cast<float>(v) / cSize; };
    found->second = {
        {{em(slot->bitmap_left - cSpread), em(slot->bitmap_top + cSpread - height)}, {em(width), em(height)}},
        {{at(_x), at(_y + height)}, {at(width), -at(height)}}}; // the texture starts at the top
    _x += width + 1;
    _rowHeight = std::max(_rowHeight, height);
    return found->second;
}

TextRun Font::Shape(std::string_view text, float size) {
    const float unit = size / (cSize * 64);
    const auto& metrics = _faces[0]->face->size->metrics;
    TextRun run{.ascent = static_cast<float>(metrics.ascender) * unit,
                .descent = static_cast<float>(-metrics.descender) * unit,
                .spread = size * cSpread / cSize};
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), 0, -1);
    hb_buffer_guess_segment_properties(buffer);
    uint32_t count;
    hb_codepoint_t glyph;
    const uint32_t first = text.empty() ? 0 : hb_buffer_get_glyph_infos(buffer, &count)->codepoint;
    Face* face = _faces[0].get(); // or the first that has the text's first character
    for (size_t i = _faces.size(); i-- > 0;)
        if (hb_font_get_nominal_glyph(_faces[i]->shaper, first, &glyph)) face = _faces[i].get();
    hb_shape(face->shaper, buffer, nullptr, 0);
    const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(buffer, &count);
    for (uint32_t i = 0; i < count; ++i) {
        const Glyph& made = Find(*face, info[i].codepoint);
        const Vec2 from{run.width + static_cast<float>(place[i].x_offset) * unit,
                        static_cast<float>(place[i].y_offset) * unit};
        if (made.area.size.x > 0)
            run.glyphs.push_back({{from + made.area.min * size, made.area.size * size}, made.source});
        run.width += static_cast<float>(place[i].x_advance) * unit;
    }
    hb_buffer_destroy(buffer);
    return run;
}

} // namespace Qz::Engine
