#pragma once
// The contents of a flyoff, a short message that flies off an object, such as "Bingo!".
#include "engine/math/Vectors.h"

#include <string>

namespace Brackwen::Client {

struct FlyoffData {
    std::string TemplateName, Text, Icon; // TemplateName and Icon are asset paths
    Qz::Engine::Color Color;
    float Scale = 1;

    bool IsEmpty() const { return TemplateName.empty() && Text.empty() && Icon.empty(); }
};

} // namespace Brackwen::Client
