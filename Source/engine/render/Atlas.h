#pragma once
// Glyphs and pictures side by side on a few large textures, so that a whole screen takes few draw calls. Each is put
// there when it is first drawn.
//
//     Atlas::Place place = atlas.Find({_owner, glyph}, [&] { return Draw(glyph); });      // draws only if it isn't there
//
// When all pages are full, the atlas is emptied, and filled again by what is drawn next. So keep no Place beyond a
// frame.
#include "engine/math/Vectors.h"
#include "engine/render/Bitmap.h"

namespace Qz::Engine {

class Atlas {
public:
    static constexpr int cSize = 2048, cPages = 8;

    struct Key {
        uint64_t owner = 0;   // a number that only one font or picture has: see NewOwner()
        uint32_t variant = 0; // a glyph, or a size
        bool operator==(const Key&) const = default;
    };
    struct Place {
        Rect source; // 0 to 1 on its page, from the top
        int page = 0;
    };
    // A texture that isn't the atlas's own has a page number, too: below -1.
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

    // Call this before each frame. It empties the atlas if too many pages are in use, unless a single frame needs so
    // many.
    void BeginFrame();
    std::vector<Upload> TakeUploads() { return std::exchange(_uploads, {}); }

private:
    struct Hash {
        size_t operator()(const Key& key) const noexcept { return key.owner * 0x9E3779B97F4A7C15u ^ key.variant; }
    };
    // A row of bitmaps of about the same height.
    struct Shelf {
        int page, y, height, x;
    };
    Place Put(Key key, Bitmap bitmap);
    Shelf& FindShelf(int width, int height);

    std::unordered_map<Key, Place, Hash> _places;
    std::vector<Shelf> _shelves;
    std::vector<int> _used; // the height that the shelves of each page take up
    std::vector<Upload> _uploads;
    size_t _limit = cPages;   // how many pages may be in use
    bool _beganEmpty = false; // whether everything was dropped before the last frame
};

} // namespace Qz::Engine
