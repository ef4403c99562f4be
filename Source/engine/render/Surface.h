#pragma once
// Cairo's surfaces, for the few files that read and draw pictures with them.
#include "engine/render/Bitmap.h"

#include <cairo.h>
#include <memory>

namespace Qz::Engine {

struct EndCairo {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* drawing) const { cairo_destroy(drawing); }
};
using Surface = std::unique_ptr<cairo_surface_t, EndCairo>;
using Drawing = std::unique_ptr<cairo_t, EndCairo>;

// PNG or JPEG; the name is for messages.
Surface ReadSurface(const std::string& name, std::string_view content);
Bitmap ToBitmap(cairo_surface_t* surface);

} // namespace Qz::Engine
