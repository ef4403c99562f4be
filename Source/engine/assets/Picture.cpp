#include "engine/assets/Picture.h"

#include "engine/render/PixelFiles.h"
#include "engine/render/Surface.h"
#include "runtime/io/Files.h"

#include <cmath>
#include <librsvg/rsvg.h>
#include <mutex>

namespace Qz::Engine {

struct Picture::Source {
    Surface pixels;
    std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> svg{nullptr, g_object_unref};
    std::mutex svgInUse; // two threads mustn't draw the same SVG at the same time
};

// Reads an attribute such as data-border="24" or data-border="24 8 24 8".
static Border ReadBorder(const std::string& path, const std::string& svg) {
    constexpr std::string_view cName = "data-border=\"";
    const size_t at = svg.find(cName);
    if (at == svg.npos) return {};
    const char* text = svg.c_str() + at + cName.size();
    float values[4] = {};
    int count = 0;
    for (char* end; count < 4; ++count, text = end) {
        values[count] = std::strtof(text, &end);
        if (end == text) break;
    }
    if (count != 1 && count != 4) throw FormatException(path + ": data-border takes one number, or four.");
    if (count == 1) return {values[0], values[0], values[0], values[0]};
    return {values[0], values[1], values[2], values[3]};
}

Picture::Picture(std::string name, const std::string& path) : Picture(std::move(name), path, ReadTextFile(path)) {}

Picture::Picture(std::string name, const std::string& path, const std::string& text) : _name(std::move(name)) {
    ReplaceContent(path, text);
}

void Picture::ReplaceContent(const std::string& path, const std::string& text) {
    _owner = Atlas::NewOwner(); // otherwise, the atlas would still show the old picture
    _source = std::make_unique<Source>();
    _border = {};
    if (IsPixels(text)) {
        _source->pixels = ReadSurface(path, text);
        _size = {static_cast<float>(cairo_image_surface_get_width(_source->pixels.get())),
                 static_cast<float>(cairo_image_surface_get_height(_source->pixels.get()))};
        return;
    }
    GError* error = nullptr;
    _source->svg.reset(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error));
    if (error) {
        const std::string message = path + ": " + error->message;
        g_error_free(error);
        throw FormatException(message);
    }
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(_source->svg.get(), &width, &height))
        throw FormatException(path + ": an <svg> needs its width and height, in pixels.");
    _size = {static_cast<float>(width), static_cast<float>(height)};
    _border = ReadBorder(path, text);
}

Picture::~Picture() = default;

// Pictures of up to this many pixels are drawn immediately, which takes about a millisecond.
static constexpr float cQuicklyDrawn = 256 * 256;

Atlas::Place Picture::PlaceOn(Atlas& atlas, float scale) const {
    // The scale is rounded up to a power of the square root of two, so that a growing picture isn't redrawn in every
    // frame.
    const float largest = (Atlas::cSize - 2) / std::max(_size.x, _size.y);
    const float limited = std::clamp(scale, 0.01f, largest);
    const int wanted = std::clamp(static_cast<int>(std::ceil(2 * std::log2(limited) - 0.05f)), -12, 12);
    const auto keyOf = [&](int step) { return Atlas::Key{_owner, static_cast<uint32_t>(step + 12)}; };
    const auto scaleOf = [&](int step) { return std::min(std::exp2(static_cast<float>(step) / 2), largest); };
    const auto isQuick = [&](int step) { return _size.x * _size.y * scaleOf(step) * scaleOf(step) <= cQuicklyDrawn; };
    int shown = wanted;
    if (_source->svg && atlas.CanDrawLater()) {
        while (!isQuick(shown) && !atlas.TryFind(keyOf(shown))) --shown;
        // A larger size is better than a smaller one: a shrinking picture stays sharp.
        for (int larger = wanted + 1; shown < wanted && larger <= 12; ++larger)
            if (atlas.TryFind(keyOf(larger))) shown = larger;
    }
    const Atlas::Place place = atlas.Find(keyOf(shown), [&] { return Draw(scaleOf(shown)); });
    if (shown != wanted)
        atlas.DrawLater(keyOf(wanted),
                        [picture = RefTo(this), scale = scaleOf(wanted)] { return picture->Draw(scale); });
    return place;
}

Bitmap Picture::Draw(float scale) const {
    const int width = std::max(1, static_cast<int>(std::ceil(_size.x * scale - 0.01f)));
    const int height = std::max(1, static_cast<int>(std::ceil(_size.y * scale - 0.01f)));
    const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const Drawing drawing(cairo_create(surface.get()));
    if (_source->svg) {
        const std::lock_guard lock(_source->svgInUse);
        const RsvgRectangle all{0, 0, static_cast<double>(width), static_cast<double>(height)};
        GError* error = nullptr;
        if (!rsvg_handle_render_document(_source->svg.get(), drawing.get(), &all, &error)) {
            const std::string message = _name + ": " + error->message;
            g_error_free(error);
            throw FormatException(message);
        }
    } else {
        cairo_scale(drawing.get(), static_cast<float>(width) / _size.x, static_cast<float>(height) / _size.y);
        cairo_set_source_surface(drawing.get(), _source->pixels.get(), 0, 0);
        cairo_pattern_set_filter(cairo_get_source(drawing.get()), CAIRO_FILTER_GOOD);
        cairo_pattern_set_extend(cairo_get_source(drawing.get()), CAIRO_EXTEND_PAD);
        cairo_paint(drawing.get());
    }
    return ToBitmap(surface.get());
}

} // namespace Qz::Engine
