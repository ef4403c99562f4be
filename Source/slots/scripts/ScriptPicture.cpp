#include "slots/scripts/ScriptPicture.h"

#include "engine/render/Surface.h"

namespace ZodaDerira2 {

QZ_RECORD(Color32, r, g, b, a)

static constexpr int32_t cMaxSide = 2048;

// Pixels.

static Color UnpackColor(uint32_t pixel) {
    const auto part = [&](int shift) { return static_cast<float>(pixel >> shift & 255) / 255; };
    const float alpha = part(24), by = alpha > 0 ? 1 / alpha : 0;
    return {part(0) * by, part(8) * by, part(16) * by, alpha};
}

static std::string ToPng(const Bitmap& bitmap) {
    const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height));
    cairo_surface_flush(surface.get());
    for (int y = 0; y < bitmap.height; ++y) {
        auto* row = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()) +
                                                y * cairo_image_surface_get_stride(surface.get()));
        for (int x = 0; x < bitmap.width; ++x) { // swaps red and blue
            const uint32_t pixel = bitmap.At(x, y);
            row[x] = (pixel & 0xff00ff00) | (pixel & 0xff) << 16 | (pixel >> 16 & 0xff);
        }
    }
    cairo_surface_mark_dirty(surface.get());
    std::string png;
    const auto write = [](void* to, const unsigned char* data, unsigned int length) {
        static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(data), length);
        return CAIRO_STATUS_SUCCESS;
    };
    cairo_surface_write_to_png_stream(surface.get(), write, &png);
    return png;
}

static size_t SizeOf(const Bitmap& bitmap) { return bitmap.pixels.size() * sizeof(uint32_t); }

namespace {

// A picture with pixels from a script. It tracks its own memory, because images may still show it after the script has
// released it.
struct PaintedPicture final : Picture {
    PaintedPicture(const std::string& name, const Bitmap& pixels) : Picture(name, name, ToPng(pixels)) {
        _memory.Set(SizeOf(pixels));
    }
    void ShowPixels(const Bitmap& pixels) {
        ReplaceContent(Name(), ToPng(pixels));
        _memory.Set(SizeOf(pixels));
    }
    KeptMemory _memory;
};

} // namespace

ScriptPicture::ScriptPicture(Bitmap pixels) {
    StorePixels(std::move(pixels));
    Apply();
}

void ScriptPicture::StorePixels(Bitmap pixels) {
    _memory.Set(SizeOf(pixels));
    _pixels = std::move(pixels);
}

Bitmap& ScriptPicture::Pixels() {
    if (!_pixels) StorePixels(_shown->Draw(1));
    return *_pixels;
}

uint32_t& ScriptPicture::At(int32_t x, int32_t y) {
    Bitmap& pixels = Pixels();
    return pixels.At(std::clamp(x, 0, pixels.width - 1), pixels.height - 1 - std::clamp(y, 0, pixels.height - 1));
}

Color ScriptPicture::GetPixel(int32_t x, int32_t y) { return UnpackColor(At(x, y)); }
void ScriptPicture::SetPixel(int32_t x, int32_t y, const Color& color) { At(x, y) = color.Packed(1); }

std::vector<Color> ScriptPicture::GetPixels() {
    std::vector<Color> colors;
    for (int32_t y = 0; y < Pixels().height; ++y)
        for (int32_t x = 0; x < Pixels().width; ++x) colors.push_back(GetPixel(x, y));
    return colors;
}

void ScriptPicture::SetPixels(int32_t x, int32_t y, int32_t width, int32_t height, const std::vector<Color>& colors) {
    if (!ContainsArea({x, y, width, height}) ||
        colors.size() < static_cast<size_t>(width) * static_cast<size_t>(height))
        throw ArgumentException("The area is outside the texture, or there are too few colours for it.");
    auto color = colors.begin();
    for (int32_t row = 0; row < height; ++row)
        for (int32_t column = 0; column < width; ++column) SetPixel(x + column, y + row, *color++);
}

void ScriptPicture::Resize(int32_t width, int32_t height) {
    if (width < 1 || height < 1 || width > cMaxSide || height > cMaxSide)
        throw ArgumentOutOfRangeException("size", "A texture has 1 to 2048 pixels on each side.");
    StorePixels(Bitmap(width, height));
}

void ScriptPicture::Apply() {
    if (const auto own = _shown.As<PaintedPicture>())
        own->ShowPixels(Pixels());
    else // `_shown` is a picture of the game, so it may be in use elsewhere
        _shown = New<PaintedPicture>("script:" + std::to_string(Atlas::NewOwner()), Pixels());
    ++Updates;
    for (const auto& [picture, area] : _parts)
        if (const auto part = picture.Lock().As<PaintedPicture>(); part && ContainsArea(area))
            part->ShowPixels(CopyArea(area));
}

bool ScriptPicture::ContainsArea(const Area& area) {
    return area.x >= 0 && area.y >= 0 && area.width > 0 && area.height > 0 && area.x <= Pixels().width - area.width &&
           area.y <= Pixels().height - area.height;
}

Bitmap ScriptPicture::CopyArea(const Area& area) {
    Bitmap part(area.width, area.height);
    for (int32_t row = 0; row < area.height; ++row)
        for (int32_t column = 0; column < area.width; ++column)
            part.At(column, area.height - 1 - row) = At(area.x + column, area.y + row);
    return part;
}

Ref<ScriptPicture> ScriptPicture::CreateSprite(const Rect& area, const Vec2& pivot) {
    const auto pixels = [](float length) { return length >= 0 && length < 1e6f ? static_cast<int32_t>(length) : -1; };
    const Area wanted{pixels(area.min.x), pixels(area.min.y), pixels(area.size.x), pixels(area.size.y)};
    if (!ContainsArea(wanted)) throw ArgumentException("The rectangle isn't part of the texture.");
    const auto part = New<ScriptPicture>(CopyArea(wanted));
    part->_whole = RefTo(this);
    part->_corner = {static_cast<float>(wanted.x), static_cast<float>(wanted.y)};
    part->_pivot = pivot;
    std::erase_if(_parts, [](const auto& other) { return !other.first.IsAlive(); });
    _parts.emplace_back(WeakTo(part->Shown().Get()), wanted);
    return part;
}

Ref<ScriptPicture> ScriptPicture::WithCurrentPixels() const {
    const auto same = New<ScriptPicture>(_shown);
    same->_whole = _whole;
    same->_corner = _corner;
    same->_pivot = _pivot;
    if (const Value name = StoredMember("name"); !name.IsEmpty()) same->StoreMember("name", name);
    return same;
}

std::vector<Rect> ScriptPicture::PackTextures(const std::vector<Ref<ScriptPicture>>& textures, int32_t padding,
                                              int32_t max) {
    const int32_t most = std::min(max, cMaxSide);
    padding = std::clamp(padding, 0, cMaxSide);
    std::vector<Area> areas;
    int32_t width = 0, height = 0, left = 0, bottom = 0;
    for (const auto& texture : textures) {
        const Bitmap& from = texture->Pixels();
        if (left + from.width > most) { // begins a new row
            left = 0;
            bottom = height + padding;
        }
        areas.push_back({left, bottom, from.width, from.height});
        width = std::max(width, left + from.width);
        height = std::max(height, bottom + from.height);
        left += from.width + padding;
    }
    if (areas.empty() || width > most || height > most) throw ArgumentException("The textures don't fit into one.");
    Bitmap packed(width, height);
    std::vector<Rect> places;
    const Vec2 all{1 / static_cast<float>(width), 1 / static_cast<float>(height)};
    for (size_t i = 0; i < areas.size(); ++i) {
        const Area& area = areas[i];
        for (int32_t y = 0; y < area.height; ++y)
            for (int32_t x = 0; x < area.width; ++x)
                packed.At(area.x + x, height - 1 - area.y - y) = textures[i]->At(x, y);
        places.push_back({Vec2{static_cast<float>(area.x), static_cast<float>(area.y)} * all,
                          Vec2{static_cast<float>(area.width), static_cast<float>(area.height)} * all});
    }
    StorePixels(std::move(packed));
    Apply();
    return places;
}

// Members.

namespace {

using Self = Ref<ScriptPicture>;

// Members that have no effect and only store what scripts assign, with their default values.
constexpr std::pair<const char*, int32_t> cStoredMembers[] = {{"anisoLevel", 1}, {"dimension", 2}, {"FilterMode", 1},
                                                              {"MipMapBias", 0}, {"WrapMode", 1},  {"WrapModeU", 1},
                                                              {"WrapModeV", 1},  {"WrapModeW", 1}};
template<size_t cAt> void DescribeStoredMember(TypeDescription& type) {
    type.Property(
        cStoredMembers[cAt].first,
        [](const Self& self) { return self->StoredMember(cStoredMembers[cAt].first, cStoredMembers[cAt].second); },
        [](const Self& self, const Value& value) { self->StoreMember(cStoredMembers[cAt].first, value); });
}

// Members that have the same value for all pictures.
constexpr std::pair<const char*, int32_t> cConstants[] = {
    {"GraphicsFormat", 4},     {"Format", 4},          {"DesiredMipmapLevel", 0},   {"LoadedMipmapLevel", 0},
    {"LoadingMipmapLevel", 0}, {"MipmapCount", 1},     {"RequestedMipmapLevel", 0}, {"StreamingMipmapsPriority", 0},
    {"PackingMode", 1},        {"PackingRotation", 0}, {"PixelsPerUnit", 1},        {"SpriteAtlesTextureScale", 1}};
template<size_t cAt> void DescribeConstant(TypeDescription& type) {
    type.Property(cConstants[cAt].first, [](const Self&) { return cConstants[cAt].second; });
}

Rect BoundsAroundPivot(const Self& self) { return {self->Pivot() * -1, self->Shown()->Size()}; }

std::vector<Vec2> CornersOf(const Rect& area) {
    const auto& [from, size] = area;
    return {from, from + Vec2{size.x, 0}, from + size, from + Vec2{0, size.y}};
}

std::vector<Color32> ToBytes(const std::vector<Color>& colors) {
    const auto part = [](float v) { return static_cast<uint8_t>(v * 255 + 0.5f); };
    std::vector<Color32> bytes;
    for (const Color& c : colors) bytes.push_back({part(c.r), part(c.g), part(c.b), part(c.a)});
    return bytes;
}
std::vector<Color> FromBytes(const std::vector<Color32>& bytes) {
    const auto part = [](uint8_t v) { return static_cast<float>(v) / 255; };
    std::vector<Color> colors;
    for (const Color32& c : bytes) colors.push_back({part(c.r), part(c.g), part(c.b), part(c.a)});
    return colors;
}

Self SolidTexture(const Color& color) {
    Bitmap bitmap(4, 4);
    std::ranges::fill(bitmap.pixels, color.Packed(1));
    return New<ScriptPicture>(std::move(bitmap));
}

} // namespace

void ScriptPicture::Describe(DescriptionOf<ScriptPicture>& type) {
    using Picture = ScriptPicture;
    type.Base<ScriptAsset>();
    [&]<size_t... N>(std::index_sequence<N...>) {
        (DescribeStoredMember<N>(type), ...);
    }(std::make_index_sequence<std::size(cStoredMembers)>());
    [&]<size_t... N>(std::index_sequence<N...>) {
        (DescribeConstant<N>(type), ...);
    }(std::make_index_sequence<std::size(cConstants)>());

    type.Property("Texture", &Picture::Texture);
    type.Property("AssociatedAlphaSplitTexture", [](const Self&) { return Self(); });
    type.Property("Border", [](const Self& self) {
        const Border border = self->Shown()->Border();
        return Vec4{border.left, border.bottom, border.right, border.top};
    });
    type.Property("Bounds", &BoundsAroundPivot);
    type.Property("Rect", &Picture::AreaInTexture);
    type.Property("Pivot", &Picture::Pivot);
    type.Property("TextureRectOffset", [](const Self&) { return Vec2(); });
    type.Property("Packed", [](const Self&) { return true; });
    type.Property("Triangles", [](const Self&) { return std::vector<int32_t>{0, 1, 2, 0, 2, 3}; });
    type.Property("Vertices", [](const Self& self) { return CornersOf(BoundsAroundPivot(self)); });
    type.Property("UV", [](const Self& self) {
        const Vec2 all = self->Texture()->Shown()->Size(), share{1 / all.x, 1 / all.y};
        return CornersOf({self->AreaInTexture().min * share, self->AreaInTexture().size * share});
    });

    type.Property("Width", [](const Self& self) { return self->Pixels().width; });
    type.Property("Height", [](const Self& self) { return self->Pixels().height; });
    type.Property("IsReadable", [](const Self&) { return true; });
    type.Property("StreamingMipmaps", [](const Self&) { return false; });
    type.Property("UpdateCount", [](const Self& self) { return self->Updates; });
    type.Method("IncrementUpdateCount", [](const Self& self) { ++self->Updates; }, {"self"});
    type.Method("ClearRequestedMipmapLevel", [](const Self&) {}, {"self"});
    type.Method("Compress", [](const Self&, bool) {}, {"self", "highQuality"});
    type.Method("GetNativeTexturePtr", [](const Self&) { return 0; }, {"self"});
    type.Method("UpdateExternalTexture", [](const Self&, const Value&) {}, {"self", "pointer"});
    type.Method("Apply", &Picture::Apply);
    type.Method("GetPixel", &Picture::GetPixel, {"x", "y"});
    type.Method("GetPixelBilinear",
                [](const Self& self, int32_t u, int32_t v) {
                    return self->GetPixel(u * (self->Pixels().width - 1), v * (self->Pixels().height - 1));
                },
                {"self", "u", "v"});
    type.Method("GetPixels", [](const Self& self, int32_t) { return self->GetPixels(); }, {"self", "mipLevel"})
        .Defaults({0});
    type.Method("GetPixels32", [](const Self& self, int32_t) { return ToBytes(self->GetPixels()); },
                {"self", "mipLevel"})
        .Defaults({0});
    type.Method("GetRawTextureData",
                [](const Self& self) {
                    std::vector<int32_t> bytes;
                    for (const uint32_t pixel : self->Pixels().pixels)
                        for (const int shift : {0, 8, 16, 24})
                            bytes.push_back(static_cast<int32_t>(pixel >> shift & 255));
                    return bytes;
                },
                {"self"});
    type.Method(
            "SetPixel",
            [](const Self& self, int32_t x, int32_t y, const Color& color, int32_t) { self->SetPixel(x, y, color); },
            {"self", "x", "y", "color", "mipLevel"})
        .Defaults({0});
    for (const char* name : {"SetPixels", "SetPixels32"}) {
        type.Method(name,
                    [](const Self& self, const std::vector<Color>& colors, int32_t) {
                        self->SetPixels(0, 0, self->Pixels().width, self->Pixels().height, colors);
                    },
                    {"self", "colors", "mipLevel"})
            .Defaults({0});
        type.Method(name,
                    [](const Self& self, int32_t x, int32_t y, int32_t width, int32_t height,
                       const std::vector<Color>& colors, int32_t) { self->SetPixels(x, y, width, height, colors); },
                    {"self", "x", "y", "width", "height", "colors", "mipLevel"})
            .Defaults({0});
    }
    type.Method("SetPixels32",
                [](const Self& self, const std::vector<Color32>& colors, int32_t) {
                    self->SetPixels(0, 0, self->Pixels().width, self->Pixels().height, FromBytes(colors));
                },
                {"self", "colors", "mipLevel"})
        .Defaults({0});
    type.Method("SetPixels32",
                [](const Self& self, int32_t x, int32_t y, int32_t width, int32_t height,
                   const std::vector<Color32>& colors,
                   int32_t) { self->SetPixels(x, y, width, height, FromBytes(colors)); },
                {"self", "x", "y", "width", "height", "colors", "mipLevel"})
        .Defaults({0});
    type.Method("Resize",
                [](const Self& self, int32_t width, int32_t height, const Value&, const Value&) {
                    self->Resize(width, height);
                },
                {"self", "width", "height", "format", "hasMipMap"})
        .Defaults({nullptr, nullptr});
    type.Method("PackTextures",
                [](const Self& self, const std::vector<Self>& textures, int32_t padding, int32_t max, const Value&) {
                    return self->PackTextures(textures, padding, max);
                },
                {"self", "textures", "padding", "maximumAtlasSize", "makeNoLongerReadable"})
        .Defaults({0, cMaxSide, nullptr});
}

void SpriteMaker::Describe(DescriptionOf<SpriteMaker>& type) {
    type.Method("Create",
                [](const Self& texture, const Rect& area, const Vec2& pivot, const Value&) {
                    return texture->CreateSprite(area, pivot);
                },
                {"texture", "rect", "pivot", "pixelsPerUnit"})
        .Defaults({nullptr});
}

void TextureMaker::Describe(DescriptionOf<TextureMaker>& type) {
    type.Property("WhiteTexture", [] { return SolidTexture({1, 1, 1, 1}); });
    type.Property("BlackTexture", [] { return SolidTexture({0, 0, 0, 1}); });
    type.Property("NormalTexture", [] { return SolidTexture({0.5f, 0.5f, 1, 1}); });
}

} // namespace ZodaDerira2
