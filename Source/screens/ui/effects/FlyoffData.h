#pragma once
// A short message that flies off from somewhere.
#include "engine/math/Vectors.h"

#include <string>

namespace Brackwen::Client {

struct FlyoffData {
    std::string TemplateName, Text, Icon; // paths, except for the text
    Qz::Engine::Color Color;
    float Scale = 1;

    bool IsEmpty() const { return TemplateName.empty() && Text.empty() && Icon.empty(); }
};

} // namespace Brackwen::Client
