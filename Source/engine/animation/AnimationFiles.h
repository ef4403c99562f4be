#pragma once
// Loads and caches clips, timelines and animator controllers. Their paths are relative to a folder.
//
//     AnimationFiles animations("Data/animations/", templates.Fields);      // lets templates refer to animations
//     Ref<Timeline> intro = animations.Get<Timeline>("Cards/Intro");        // reads Data/animations/Cards/Intro.json
#include "engine/assets/ProvidedFiles.h"
#include "engine/templates/FieldReader.h"

namespace Qz::Engine {

void RegisterAnimationTypes(); // registers the animation components; must be called once during startup

class AnimationFiles {
public:
    AnimationFiles(std::string folder, FieldReader& fields); // this object must outlive every use of `fields`
    AnimationFiles(const AnimationFiles&) = delete;

    template<class T> Ref<T> Get(const std::string& path) { return Get(path, &ReadAs<T>).template Cast<T>(); }
    // Replaces the file at `path` with the text that `source` returns. If `source` returns an empty optional, the file
    // itself is read.
    void Provide(const std::string& path, ProvidedFiles::Source source);

private:
    using Reader = Ref<Object> (*)(const JsonValue& node, FieldReader& fields);
    template<class T> static Ref<Object> ReadAs(const JsonValue& node, FieldReader& fields) {
        return T::Read(node, fields);
    }
    Ref<Object> Get(const std::string& path, Reader read);

    std::string _folder;
    FieldReader& _fields;
    std::unordered_map<std::string, Ref<Object>> _loaded;
    ProvidedFiles _provided;
};

} // namespace Qz::Engine
