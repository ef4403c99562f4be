#pragma once
// Smart pointers for cairo's surfaces and contexts, and functions that read and convert surfaces.
#include "engine/render/Bitmap.h"

#include <cairo.h>
#include <memory>

namespace Qz::Engine {

struct CairoDeleter {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* drawing) const { cairo_destroy(drawing); }
};
using Surface = std::unique_ptr<cairo_surface_t, CairoDeleter>;
using Drawing = std::unique_ptr<cairo_t, CairoDeleter>;

// Reads a PNG or JPEG. `name` is only for error messages.
Surface ReadSurface(const std::string& name, std::string_view content);
Bitmap ToBitmap(cairo_surface_t* surface);

} // namespace Qz::Engine
