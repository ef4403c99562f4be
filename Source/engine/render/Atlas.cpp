#include "engine/render/Atlas.h"

namespace Qz::Engine {

uint64_t Atlas::NewOwner() {
    static std::atomic<uint64_t> last = 0;
    return ++last;
}

// The first frame after the atlas was emptied shows how many pages a single frame needs. The limit is higher than that,
// so that the next screen also fits, because redrawing all pictures takes about a second.
void Atlas::BeginFrame() {
    if (std::exchange(_beganEmpty, false)) _limit = std::max<size_t>(cPages, _used.size() + cPages / 2);
    if (_used.size() <= _limit) return;
    _places.clear();
    _shelves.clear();
    _used.clear();
    _uploads.clear();
    _beganEmpty = true;
}

Atlas::Shelf& Atlas::FindShelf(int width, int height) {
    for (Shelf& shelf : _shelves)
        if (height <= shelf.height && shelf.height <= height + height / 4 + 4 && shelf.x + width <= cSize) return shelf;
    size_t page = 0;
    while (page < _used.size() && _used[page] + height > cSize) ++page;
    if (page == _used.size()) _used.push_back(0);
    _shelves.push_back({static_cast<int>(page), _used[page], height, 0});
    _used[page] += height;
    return _shelves.back();
}

// Surrounds each bitmap with copies of its outermost pixels. Otherwise, neighbours on the page would bleed into its
// edges when it is enlarged.
Atlas::Place Atlas::Put(Key key, Bitmap bitmap) {
    if (bitmap.width + 2 > cSize || bitmap.height + 2 > cSize)
        throw ArgumentException("No page of the atlas holds " + std::to_string(bitmap.width) + " x " +
                                std::to_string(bitmap.height) + " pixels.");
    Place& place = _places[key];
    if (bitmap.pixels.empty()) return place;
    Bitmap framed(bitmap.width + 2, bitmap.height + 2);
    for (int y = 0; y < framed.height; ++y)
        for (int x = 0; x < framed.width; ++x)
            framed.At(x, y) =
                bitmap.At(std::clamp(x - 1, 0, bitmap.width - 1), std::clamp(y - 1, 0, bitmap.height - 1));
    Shelf& shelf = FindShelf(framed.width, framed.height);
    const auto part = [](int pixels) { return static_cast<float>(pixels) / cSize; };
    place = {{{part(shelf.x + 1), part(shelf.y + 1)}, {part(bitmap.width), part(bitmap.height)}}, shelf.page};
    _uploads.push_back({shelf.page, shelf.x, shelf.y, std::move(framed)});
    shelf.x += bitmap.width + 2;
    return place;
}

} // namespace Qz::Engine
