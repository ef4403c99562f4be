#pragma once
// A picture that scripts use as a sprite or texture. They can read its pixels, and paint on a copy of their own, which
// images then show.
//
//     local whole = image.Sprite.Texture
//     image.Sprite = Sprite.Create(whole, Rect(0, 0, 32, 32), Vector2(0.5, 0.5))   -- a part of it
//     whole:SetPixel(3, 4, Color(1, 0, 0, 1)) whole:Apply()                       -- counted from the lower left
#include "engine/assets/Picture.h"
#include "slots/scripts/ScriptAsset.h"

namespace ZodaDerira2 {

struct Color32 { // a colour whose parts go from 0 to 255
    static void Describe(DescriptionOf<Color32>& type);
    uint8_t r = 0, g = 0, b = 0, a = 0;
};

class ScriptPicture final : public ScriptAsset {
public:
    static void Describe(DescriptionOf<ScriptPicture>& type);
    explicit ScriptPicture(Ref<Picture> shown) : _shown(std::move(shown)) {}
    explicit ScriptPicture(Bitmap pixels);
    static Ref<ScriptPicture> Of(const Ref<Picture>& picture) {
        return picture ? New<ScriptPicture>(picture) : nullptr;
    }

    const Ref<Picture>& Shown() const noexcept { return _shown; }

    Color GetPixel(int32_t x, int32_t y);
    void SetPixel(int32_t x, int32_t y, const Color& color);
    std::vector<Color> GetPixels();
    void SetPixels(int32_t x, int32_t y, int32_t width, int32_t height, const std::vector<Color>& colors);
    void Resize(int32_t width, int32_t height); // clears its pixels
    void Apply();                               // makes images show the painted pixels, also if they show only a part
    // Replaces this picture with the textures, side by side. Returns the area of each as fractions of the whole.
    std::vector<Rect> PackTextures(const std::vector<Ref<ScriptPicture>>& textures, int32_t padding, int32_t max);
    Ref<ScriptPicture> Part(const Rect& area, const Vec2& pivot); // a sprite; the pivot is from 0 to 1
    Ref<ScriptPicture> WithCurrentPixels() const;                 // a copy that reads the sprite's pixels anew

    Ref<ScriptPicture> Texture() { return _whole ? _whole : RefTo(this); }
    Vec2 Pivot() const { return _shown->Size() * _pivot; }
    Rect InTexture() const { return {_corner, _shown->Size()}; }
    int32_t Updates = 0;

protected:
    std::string OwnName() const override { return _shown->Name(); }
    // Scripts compare pictures by this object, because each read of an image's sprite creates another ScriptPicture.
    const Object& IdentityObject() const override { return *_shown; }

private:
    struct Area {
        int32_t x, y, width, height;
    };
    bool Has(const Area& area);
    Bitmap Cut(const Area& area);
    Bitmap& Pixels();
    void Keep(Bitmap pixels);
    uint32_t& At(int32_t x, int32_t y); // positions outside are clamped to the picture

    Ref<Picture> _shown;
    Ref<ScriptPicture> _whole; // the picture of which it is a part
    Vec2 _corner;              // where it begins in `_whole`
    Vec2 _pivot{0.5f, 0.5f};
    std::optional<Bitmap> _pixels; // empty until they are needed
    KeptMemory _memory;
    std::vector<std::pair<WeakRef<Picture>, Area>> _parts; // the sprites made of it
};

struct SpriteMaker { // the global `Sprite`
    static void Describe(DescriptionOf<SpriteMaker>& type);
};
struct TextureMaker { // the global `Texture2D`
    static void Describe(DescriptionOf<TextureMaker>& type);
};

} // namespace ZodaDerira2
