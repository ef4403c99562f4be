#include "engine/animation/Clip.h"

#include "core/config/Json.h"

namespace Qz::Engine {

Ref<Clip> Clip::Read(const JsonValue& node, FieldReader& reader) {
    const Ref<Clip> clip = New<Clip>();
    clip->Content = Motion::Read(node, reader);
    clip->Length = Json::GetValue<float>(node, "length", clip->Content.Length());
    clip->IsLooping = Json::GetValue<bool>(node, "isLooping");
    return clip;
}

} // namespace Qz::Engine
