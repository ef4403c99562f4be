#pragma once
// Packs glyphs and pictures into a few large textures, so that a whole screen takes few draw calls. Each bitmap is
// added when it is first drawn.
//
//     Atlas::Place place = atlas.Find({_owner, glyph}, [&] { return Draw(glyph); });      // only draws if missing
//
// When all pages are full, one that is no longer shown is emptied. So a Place is only valid during the current frame.
#include "engine/math/Vectors.h"
#include "engine/render/Bitmap.h"
#include "runtime/tasks/ThreadPool.h"

#include <algorithm>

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

    explicit Atlas(ThreadPool* background = nullptr) : _background(background) {} // null if DrawLater() isn't used

    template<class F> Place Find(Key key, F draw) {
        const std::optional<Place> known = TryFind(key);
        return known ? *known : Put(key, AddMargin(draw()));
    }
    std::optional<Place> TryFind(Key key);

    // Draws a bitmap in the background, and adds it before a later frame. Does nothing if another bitmap of the same
    // owner is still being drawn.
    template<class F> void DrawLater(Key key, F draw) {
        if (std::ranges::any_of(_drawings, [&](const Drawing& other) { return other.key.owner == key.owner; })) return;
        _drawings.push_back({key, _background->Run([draw = std::move(draw)] { return AddMargin(draw()); })});
    }
    bool CanDrawLater() const noexcept { return _background; }

    void BeginFrame(); // must be called before each frame
    std::vector<Upload> TakeUploads() { return std::exchange(_uploads, {}); }

private:
    struct Hash {
        size_t operator()(const Key& key) const noexcept { return key.owner * 0x9E3779B97F4A7C15u ^ key.variant; }
    };
    // A row of bitmaps of similar height.
    struct Shelf {
        int page, y, height, x;
    };
    struct Page {
        int used = 0;          // the height that is taken by shelves
        int64_t lastFrame = 0; // the last frame that showed the page
    };
    struct Drawing {
        Key key;
        Task<Bitmap> task;
    };
    static Bitmap AddMargin(const Bitmap& bitmap);
    Place Put(Key key, Bitmap withMargin);
    Shelf& FindShelf(int width, int height);
    size_t FindPage(int height);

    std::unordered_map<Key, Place, Hash> _places;
    std::vector<Shelf> _shelves;
    std::vector<Page> _pages{Page()};
    std::vector<Upload> _uploads;
    int64_t _frame = 0;
    ThreadPool* _background;
    std::vector<Drawing> _drawings;
};

} // namespace Qz::Engine
