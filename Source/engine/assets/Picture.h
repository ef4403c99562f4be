#pragma once
// A picture of the game: SVG, PNG or JPEG. An SVG is drawn again for each scale at which it is seen, so it is always
// sharp.
//
// An SVG that is stretched in nine pieces says in its <svg> how wide its borders are: data-border="24", or four numbers
// for left, bottom, right and top.
#include "engine/render/Atlas.h"

#include <memory>

namespace Qz::Engine {

struct Border {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool IsEmpty() const noexcept { return left + bottom + right + top == 0; }
};

class Picture : public Object {
public:
    Picture(std::string name, const std::string& path);
    Picture(std::string name, const std::string& path, const std::string& content); // the path is for messages
    ~Picture();
    void Repaint(const std::string& path, const std::string& content); // changes the picture wherever it is shown

    const std::string& Name() const noexcept { return _name; }
    Vec2 Size() const noexcept { return _size; }
    const Engine::Border& Border() const noexcept { return _border; }

    // Draws the picture on the atlas if it isn't there yet, at `scale` or a little larger, and returns its place.
    Atlas::Place On(Atlas& atlas, float scale) const;
    Bitmap Draw(float scale) const;

private:
    struct Source;

    std::string _name;
    uint64_t _owner;
    Vec2 _size;
    Engine::Border _border;
    std::unique_ptr<Source> _source;
};

} // namespace Qz::Engine
