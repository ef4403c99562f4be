#pragma once
// A picture that scripts use as a sprite or texture. Scripts can read and change its pixels. Changes are made to a
// copy, so the game's own picture stays the same.
//
//     local whole = image.Sprite.Texture
//     image.Sprite = Sprite.Create(whole, Rect(0, 0, 32, 32), Vector2(0.5, 0.5))   -- a part of the texture
//     whole:SetPixel(3, 4, Color(1, 0, 0, 1)) whole:Apply()                       -- the origin is at the lower left
#include "engine/assets/Picture.h"
#include "slots/scripts/ScriptAsset.h"

namespace ZodaDerira2 {

struct Color32 { // a colour with components from 0 to 255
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
    void Resize(int32_t width, int32_t height); // clears all pixels
    void Apply();                               // makes changed pixels visible, including in this texture's sprites
    // Replaces this picture's content with the given textures, in rows. Returns the area of each texture as
    // fractions of the picture's size.
    std::vector<Rect> PackTextures(const std::vector<Ref<ScriptPicture>>& textures, int32_t padding, int32_t max);
    Ref<ScriptPicture> CreateSprite(const Rect& area, const Vec2& pivot); // `pivot` is in fractions of the area
    Ref<ScriptPicture> WithCurrentPixels() const;                         // a copy with the pixels that images show

    Ref<ScriptPicture> Texture() { return _whole ? _whole : RefTo(this); }
    Vec2 Pivot() const { return _shown->Size() * _pivot; }
    Rect AreaInTexture() const { return {_corner, _shown->Size()}; }
    int32_t Updates = 0;

protected:
    std::string OwnName() const override { return _shown->Name(); }
    // Scripts compare pictures by this object, because each access to an image's sprite creates a new ScriptPicture.
    const Object& IdentityObject() const override { return *_shown; }

private:
    struct Area {
        int32_t x, y, width, height;
    };
    bool ContainsArea(const Area& area);
    Bitmap CopyArea(const Area& area);
    Bitmap& Pixels();
    void StorePixels(Bitmap pixels);
    uint32_t& At(int32_t x, int32_t y); // clamps the position to the picture

    Ref<Picture> _shown;
    Ref<ScriptPicture> _whole; // the sprite's texture; null if this is a texture
    Vec2 _corner;              // the sprite's lower left corner in `_whole`
    Vec2 _pivot{0.5f, 0.5f};
    std::optional<Bitmap> _pixels; // empty until a script uses them
    KeptMemory _memory;
    std::vector<std::pair<WeakRef<Picture>, Area>> _parts; // the sprites created from this texture
};

struct SpriteMaker { // the scripts' global `Sprite`
    static void Describe(DescriptionOf<SpriteMaker>& type);
};
struct TextureMaker { // the scripts' global `Texture2D`
    static void Describe(DescriptionOf<TextureMaker>& type);
};

} // namespace ZodaDerira2
