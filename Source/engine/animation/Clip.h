#pragma once
// A short animation that an Animator plays on its object.
//
//     { "isLooping": true, "length": 1.2, "fields": […], "calls": […] }        // Motion.h; it ends with its last key
//                                                                              // if it gives no length
#include "engine/animation/Motion.h"

namespace Qz::Engine {

class Clip : public Object {
public:
    static Ref<Clip> Read(const JsonValue& node, FieldReader& reader);

    Motion Content;
    float Length = 0;
    bool IsLooping = false;
};

} // namespace Qz::Engine
