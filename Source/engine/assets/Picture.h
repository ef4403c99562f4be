#pragma once
// An SVG, PNG or JPEG picture. An SVG is rendered for each scale at which it is shown, so it is always sharp.
//
// For nine-slice scaling, the <svg> element specifies the width of its borders: data-border="24", or four numbers for
// left, bottom, right and top.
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
    Picture(std::string name, const std::string& path, const std::string& content); // `path` is only for error messages
    ~Picture();
    // Changes the picture wherever it is shown.
    void ReplaceContent(const std::string& path, const std::string& content);

    const std::string& Name() const noexcept { return _name; }
    Vec2 Size() const noexcept { return _size; }
    const Engine::Border& Border() const noexcept { return _border; }

    // Returns the picture's place on the atlas. A picture that isn't there yet is drawn first, at `scale` or slightly
    // larger. If the atlas can draw large pictures in the background, another size is returned until then.
    Atlas::Place PlaceOn(Atlas& atlas, float scale) const;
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
