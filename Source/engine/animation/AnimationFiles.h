#pragma once
// Loads clips, timelines and animator controllers by their paths below a folder. Each file is read once.
//
//     AnimationFiles animations("Data/animations/", templates.Fields);      // templates' fields can name animations, too
//     Ref<Timeline> intro = animations.Get<Timeline>("Cards/Intro");        // reads Data/animations/Cards/Intro.json
#include "engine/assets/ProvidedFiles.h"
#include "engine/templates/FieldReader.h"

namespace Qz::Engine {

void RegisterAnimationTypes(); // registers the components; call this once, at start

class AnimationFiles {
public:
    AnimationFiles(std::string folder, FieldReader& fields); // `fields` must not be used after this object is destroyed
    AnimationFiles(const AnimationFiles&) = delete;

    template<class T> Ref<T> Get(const std::string& path) { return Get(path, &ReadAs<T>).template Cast<T>(); }
    // From now on, `source` provides the text of the file with that path, unless it returns an empty optional.
    void Provide(const std::string& path, ProvidedFiles::Source source);

private:
    using Reader = Ref<Object> (*)(const JsonValue& node, FieldReader& fields);
    template<class T> static Ref<Object> ReadAs(const JsonValue& node, FieldReader& fields) {
        return T::Read(node, fields);
    }
    Ref<Object> Get(const std::string& path, Reader read);

    std::string _folder;
    FieldReader& _fields;
    std::unordered_map<std::string, Ref<Object>> _read;
    ProvidedFiles _provided;
};

} // namespace Qz::Engine
