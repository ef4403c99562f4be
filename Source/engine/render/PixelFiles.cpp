#include "engine/render/PixelFiles.h"

#include "engine/render/Surface.h"
#include "runtime/io/Files.h"

#include <gdk-pixbuf/gdk-pixbuf.h>

namespace Qz::Engine {

// Cairo stores red and blue in the opposite order.
static uint32_t SwapRedAndBlue(uint32_t pixel) {
    return (pixel & 0xff00ff00) | (pixel & 0xff) << 16 | (pixel >> 16 & 0xff);
}

Bitmap ToBitmap(cairo_surface_t* surface) {
    cairo_surface_flush(surface);
    Bitmap bitmap(cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface));
    const auto* row = cairo_image_surface_get_data(surface);
    for (int y = 0; y < bitmap.height; ++y, row += cairo_image_surface_get_stride(surface))
        std::transform(reinterpret_cast<const uint32_t*>(row), reinterpret_cast<const uint32_t*>(row) + bitmap.width,
                       &bitmap.At(0, y), SwapRedAndBlue);
    return bitmap;
}

static bool IsJpeg(std::string_view content) { return content.starts_with("\xff\xd8\xff"); }
bool IsPixels(std::string_view content) { return content.starts_with("\x89PNG") || IsJpeg(content); }

// Requests a picture of size 0, so that the loader stops as soon as it knows the real size.
int LongestSideOf(std::string_view content) {
    int side = 0;
    const auto onSize = +[](GdkPixbufLoader* loader, int width, int height, gpointer result) {
        *static_cast<int*>(result) = std::max(width, height);
        gdk_pixbuf_loader_set_size(loader, 0, 0);
    };
    GdkPixbufLoader* const loader = gdk_pixbuf_loader_new();
    g_signal_connect(loader, "size-prepared", reinterpret_cast<GCallback>(onSize), &side);
    gdk_pixbuf_loader_write(loader, reinterpret_cast<const guchar*>(content.data()), content.size(), nullptr);
    gdk_pixbuf_loader_close(loader, nullptr);
    g_object_unref(loader);
    return side;
}

// Throws an IOException if the surface is invalid, because the picture is too large or couldn't be read.
static void RequireSurface(const std::string& name, const Surface& surface) {
    if (const auto status = cairo_surface_status(surface.get()))
        throw IOException(name + ": " + cairo_status_to_string(status) + ".");
}

static Surface ReadJpeg(const std::string& name, std::string_view jpeg) {
    const auto unref = [](gpointer object) { g_object_unref(object); };
    const std::unique_ptr<GInputStream, decltype(unref)> stream(
        g_memory_input_stream_new_from_data(jpeg.data(), static_cast<gssize>(jpeg.size()), nullptr));
    GError* error = nullptr;
    const std::unique_ptr<GdkPixbuf, decltype(unref)> read(gdk_pixbuf_new_from_stream(stream.get(), nullptr, &error));
    if (!read) {
        const std::string message = name + ": " + error->message;
        g_error_free(error);
        throw IOException(message);
    }
    const int width = gdk_pixbuf_get_width(read.get()), height = gdk_pixbuf_get_height(read.get());
    Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    RequireSurface(name, surface);
    for (int y = 0; y < height; ++y) {
        const guint8* from = gdk_pixbuf_read_pixels(read.get()) + y * gdk_pixbuf_get_rowstride(read.get());
        auto* to = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()) +
                                               y * cairo_image_surface_get_stride(surface.get()));
        for (int x = 0; x < width; ++x, from += gdk_pixbuf_get_n_channels(read.get()))
            to[x] = 0xff000000u | static_cast<uint32_t>(from[0]) << 16 | static_cast<uint32_t>(from[1]) << 8 | from[2];
    }
    cairo_surface_mark_dirty(surface.get());
    return surface;
}

Surface ReadSurface(const std::string& name, std::string_view content) {
    if (IsJpeg(content)) return ReadJpeg(name, content);
    const auto copyNext = [](void* remaining, unsigned char* to, unsigned int length) {
        auto& png = *static_cast<std::string_view*>(remaining);
        if (length > png.size()) return CAIRO_STATUS_READ_ERROR;
        std::copy_n(png.data(), length, to);
        png.remove_prefix(length);
        return CAIRO_STATUS_SUCCESS;
    };
    const Surface read(cairo_image_surface_create_from_png_stream(copyNext, &content));
    RequireSurface(name, read);
    const int width = cairo_image_surface_get_width(read.get()), height = cairo_image_surface_get_height(read.get());
    // Cairo reads opaque pictures without an alpha channel, so they are copied to a surface that has one.
    Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const Drawing drawing(cairo_create(surface.get()));
    cairo_set_source_surface(drawing.get(), read.get(), 0, 0);
    cairo_paint(drawing.get());
    return surface;
}

Bitmap ReadPng(const std::string& path) { return ToBitmap(ReadSurface(path, ReadTextFile(path)).get()); }

void WritePng(const std::string& path, const Bitmap& bitmap) {
    std::vector<uint32_t> pixels(bitmap.pixels.size());
    std::ranges::transform(bitmap.pixels, pixels.begin(), SwapRedAndBlue);
    const Surface surface(cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()),
                                                              CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height,
                                                              bitmap.width * 4));
    if (const auto status = cairo_surface_write_to_png(surface.get(), path.c_str()))
        throw IOException(path + ": " + cairo_status_to_string(status) + ".");
}

} // namespace Qz::Engine
