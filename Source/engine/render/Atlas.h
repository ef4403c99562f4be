#pragma once
// Packs glyphs and pictures into a few large textures, so that a whole screen takes few draw calls. Each bitmap is
// added when it is first drawn.
//
//     Atlas::Place place = atlas.Find({_owner, glyph}, [&] { return Draw(glyph); });      // only draws if missing
//
// When all pages are full, the atlas is emptied, and later frames refill it. So a Place is only valid during the
// current frame.
#include "engine/math/Vectors.h"
#include "engine/render/Bitmap.h"

namespace Qz::Engine {

class Atlas {
public:
    static constexpr int cSize = 2048, cPages = 8;

    struct Key {
        uint64_t owner = 0;   // unique number of a font or picture; see NewOwner()
        uint32_t variant = 0; // a glyph of the font, or a size of the picture
        bool operator==(const Key&) const = default;
    };
    struct Place {
        Rect source; // from 0 to 1 on the page, starting at the top
        int page = 0;
    };
    // Textures outside the atlas are represented by page numbers below -1.
    static int PageOf(uint32_t texture) noexcept { return -2 - static_cast<int>(texture); }
    static uint32_t TextureOf(int page) noexcept { return static_cast<uint32_t>(-2 - page); }
    struct Upload {
        int page, x, y;
        Bitmap bitmap;
    };

    static uint64_t NewOwner();

    template<class F> Place Find(Key key, F draw) {
        const auto found = _places.find(key);
        return found != _places.end() ? found->second : Put(key, draw());
    }

    // Must be called before each frame. Empties the atlas if too many pages are in use, unless a single frame needs
    // that many.
    void BeginFrame();
    std::vector<Upload> TakeUploads() { return std::exchange(_uploads, {}); }

private:
    struct Hash {
        size_t operator()(const Key& key) const noexcept { return key.owner * 0x9E3779B97F4A7C15u ^ key.variant; }
    };
    // A row of bitmaps of similar height.
    struct Shelf {
        int page, y, height, x;
    };
    Place Put(Key key, Bitmap bitmap);
    Shelf& FindShelf(int width, int height);

    std::unordered_map<Key, Place, Hash> _places;
    std::vector<Shelf> _shelves;
    std::vector<int> _used; // the height of each page that is taken by shelves
    std::vector<Upload> _uploads;
    size_t _limit = cPages;   // maximum number of pages in use
    bool _beganEmpty = false; // whether the atlas was emptied before the last frame
};

} // namespace Qz::Engine
