#pragma once
// A short animation that an Animator plays on its object.
//
//     { "isLooping": true, "length": 1.2, "fields": […], "calls": […] }        // see Motion.h
//
// Without a "length", the clip ends with its last key or call.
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
