#include "engine/animation/AnimationFiles.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Body.h"
#include "engine/animation/TimelinePlayer.h"
#include "runtime/io/Files.h"
#include "runtime/types/Types.h"

namespace Qz::Engine {

void RegisterAnimationTypes() { Types::Register({&TypeOf<Animator>(), &TypeOf<TimelinePlayer>(), &TypeOf<Body>()}); }

AnimationFiles::AnimationFiles(std::string folder, FieldReader& fields) : _folder(std::move(folder)), _fields(fields) {
    if (!_folder.ends_with('/')) _folder += '/';
    fields.SetLoader<Clip>([this](const std::string& path) { return Get<Clip>(path); });
    fields.SetLoader<Timeline>([this](const std::string& path) { return Get<Timeline>(path); });
    fields.SetLoader<AnimatorController>([this](const std::string& path) { return Get<AnimatorController>(path); });
}

void AnimationFiles::Provide(const std::string& path, ProvidedFiles::Source source) {
    _provided.Provide(path, std::move(source));
    _loaded.erase(path);
}

Ref<Object> AnimationFiles::Get(const std::string& path, Reader read) {
    if (const auto known = _loaded.find(path); known != _loaded.end()) return known->second;
    // Animations can't refer to scene objects, because each animation is shared by many objects.
    const FieldReader::Scope scope(_fields, nullptr);
    try {
        const std::optional<std::string> text = _provided.Read(path);
        return _loaded[path] = read(JsonValue::Parse(text ? *text : ReadTextFile(_folder + path + ".json")), _fields);
    } catch (const Exception& e) {
        throw FormatException(path + ".json: " + MessageWithPlace(e), std::current_exception());
    }
}

} // namespace Qz::Engine
