#pragma once
// Reads JSON into described fields. A record is a list of its fields in their order, or an object. A string is
// converted to the field's type, such as an enumerator, a colour or an asset.
//
//     FieldReader reader;
//     reader.SetLoader<Picture>([&](const std::string& path) { return assets.GetPicture(path); });
//     reader.Read(*label, {{"_size", 38}, {"_color", "#ff8800"}});
//
// Exceptions contain the location of the error, such as "_colors[2]". MessageWithPlace adds it to their message.
#include "engine/scene/Handle.h"
#include "runtime/json/JsonValue.h"

namespace Qz::Engine {

class FieldReader {
public:
    // Sets the function that loads fields of the type Ref<T>. In JSON, such a field is a path.
    template<class T> void SetLoader(std::function<Ref<T>(const std::string&)> load) {
        _loaders[&TypeOf<T>()] = [load = std::move(load)](const std::string& path) { return Ref<Object>(load(path)); };
    }

    // Loads an object with the loader for its type. Returns null if the type has no loader.
    Ref<Object> Load(const Type& type, const std::string& path) const;

    void Read(const Place& target, const JsonObject& fields);
    void Read(void* at, const Storage& storage, const JsonValue& value);

    // Called for each field that refers to another object of the scene, with the string from the JSON. Without a
    // handler, such fields can't be read. A Scope sets the handler while a file is read. Since reading one file may
    // start reading another, the Scope restores the previous handler afterwards.
    using ReferenceHandler = std::function<void(void* at, const Storage& storage, const std::string& text)>;
    class Scope {
    public:
        Scope(FieldReader& reader, ReferenceHandler handler)
            : _reader(reader), _before(std::exchange(reader._handleReference, std::move(handler))) {}
        ~Scope() { _reader._handleReference = std::move(_before); }
        Scope(const Scope&) = delete;

    private:
        FieldReader& _reader;
        ReferenceHandler _before;
    };

private:
    void ReadText(void* at, const Storage& storage, const std::string& text);
    void ReadElements(void* at, const Storage& storage, const JsonValue& value);
    void ReadRecord(void* at, const Type& type, const JsonValue& value);

    std::unordered_map<const Type*, std::function<Ref<Object>(const std::string&)>> _loaders;
    ReferenceHandler _handleReference;
};

// Calls `work`. If it throws, adds `place` to the exception's location.
template<class F> void At(const std::string& place, const F& work) {
    try {
        work();
    } catch (Exception& e) {
        std::string& inner = e.Data()["place"];
        inner = place + inner;
        throw;
    }
}
std::string MessageWithPlace(const Exception& e); // such as "Card/Title:Label._size: …"

// Converts a JSON string, number or boolean to a Value.
Value PlainValue(const JsonValue& value);

} // namespace Qz::Engine
