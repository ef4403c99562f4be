#include "engine/render/Atlas.h"

namespace Qz::Engine {

uint64_t Atlas::NewOwner() {
    static std::atomic<uint64_t> last = 0;
    return ++last;
}

// Adds at most one bitmap from the background, because copying a large one to the texture takes some milliseconds.
// Failed drawings stay in the list, so that they aren't repeated in each frame.
void Atlas::BeginFrame() {
    ++_frame;
    const auto done = std::ranges::find_if(_drawings, [](const Drawing& each) { return each.task.HasSucceeded(); });
    if (done == _drawings.end()) return;
    Put(done->key, std::move(*done->task.State().value));
    _drawings.erase(done);
}

std::optional<Atlas::Place> Atlas::TryFind(Key key) {
    const auto found = _places.find(key);
    if (found == _places.end()) return std::nullopt;
    _pages[static_cast<size_t>(found->second.page)].lastFrame = _frame;
    return found->second;
}

Atlas::Shelf& Atlas::FindShelf(int width, int height) {
    for (Shelf& shelf : _shelves)
        if (height <= shelf.height && shelf.height <= height + height / 4 + 4 && shelf.x + width <= cSize) return shelf;
    const size_t page = FindPage(height);
    _shelves.push_back({static_cast<int>(page), _pages[page].used, height, 0});
    _pages[page].used += height;
    return _shelves.back();
}

// Returns a page with space for a shelf. If all are full, this is the page that hasn't been shown for the longest time,
// or a new one if there are fewer than cPages, or if the current and the last frame show them all.
size_t Atlas::FindPage(int height) {
    for (size_t page = 0; page < _pages.size(); ++page)
        if (_pages[page].used + height <= cSize) return page;
    const auto oldest = std::ranges::min_element(_pages, {}, &Page::lastFrame);
    if (_pages.size() < cPages || oldest->lastFrame >= _frame - 1) {
        _pages.emplace_back();
        return _pages.size() - 1;
    }
    const auto page = static_cast<int>(oldest - _pages.begin());
    std::erase_if(_places, [&](const auto& entry) { return entry.second.page == page; });
    std::erase_if(_shelves, [&](const Shelf& shelf) { return shelf.page == page; });
    oldest->used = 0;
    return static_cast<size_t>(page);
}

// Surrounds a bitmap with copies of its outermost pixels. Otherwise, neighbours on the page would bleed into its edges
// when it is enlarged.
Bitmap Atlas::AddMargin(const Bitmap& bitmap) {
    if (bitmap.pixels.empty()) return {};
    Bitmap result(bitmap.width + 2, bitmap.height + 2);
    for (int y = 0; y < result.height; ++y)
        for (int x = 0; x < result.width; ++x)
            result.At(x, y) =
                bitmap.At(std::clamp(x - 1, 0, bitmap.width - 1), std::clamp(y - 1, 0, bitmap.height - 1));
    return result;
}

Atlas::Place Atlas::Put(Key key, Bitmap withMargin) {
    if (withMargin.pixels.empty()) return _places[key] = {};
    const int width = withMargin.width - 2, height = withMargin.height - 2;
    if (withMargin.width > cSize || withMargin.height > cSize)
        throw ArgumentException("No page of the atlas holds " + std::to_string(width) + " x " + std::to_string(height) +
                                " pixels.");
    Shelf& shelf = FindShelf(withMargin.width, withMargin.height);
    const auto part = [](int pixels) { return static_cast<float>(pixels) / cSize; };
    const Place place{{{part(shelf.x + 1), part(shelf.y + 1)}, {part(width), part(height)}}, shelf.page};
    _pages[static_cast<size_t>(shelf.page)].lastFrame = _frame;
    _uploads.push_back({shelf.page, shelf.x, shelf.y, std::move(withMargin)});
    shelf.x += width + 2;
    return _places[key] = place;
}

} // namespace Qz::Engine
