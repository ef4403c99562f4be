#pragma once
// Fills described fields from JSON. Records are lists in the order of their fields, or objects; a string is converted
// to the field's type: an enumerator, a colour, an asset.
//
//     FieldReader reader;
//     reader.SetLoader<Picture>([&](const std::string& path) { return assets.GetPicture(path); });
//     reader.Read(*label, {{"_size", 38}, {"_color", "#ff8800"}});
//
// Its exceptions have the place, such as "_colors[2]", in their data under "place": see PlacedMessage.
#include "engine/scene/Handle.h"
#include "runtime/json/JsonValue.h"

namespace Qz::Engine {

class FieldReader {
public:
    // Sets how fields of the type Ref<T> are loaded. In JSON, such a field is a path.
    template<class T> void SetLoader(std::function<Ref<T>(const std::string&)> load) {
        _loaders[&TypeOf<T>()] = [load = std::move(load)](const std::string& path) { return Ref<Object>(load(path)); };
    }

    // Returns what the loader of that type loads from the path; null if the type has no loader.
    Ref<Object> Load(const Type& type, const std::string& path) const;

    void Read(const Place& target, const JsonObject& fields);
    void Read(void* at, const Storage& storage, const JsonValue& value);

    // Called for each field that refers to another object of the scene, with the string from the JSON. Without this
    // function, such fields can't be read. A Scope sets it while one file is read. Since reading a file may begin
    // another, the Scope then restores the function that was set before.
    using TakeReference = std::function<void(void* at, const Storage& storage, const std::string& text)>;
    class Scope {
    public:
        Scope(FieldReader& reader, TakeReference take)
            : _reader(reader), _before(std::exchange(reader._takeReference, std::move(take))) {}
        ~Scope() { _reader._takeReference = std::move(_before); }
        Scope(const Scope&) = delete;

    private:
        FieldReader& _reader;
        TakeReference _before;
    };

private:
    void ReadText(void* at, const Storage& storage, const std::string& text);
    void ReadElements(void* at, const Storage& storage, const JsonValue& value);
    void ReadRecord(void* at, const Type& type, const JsonValue& value);

    std::unordered_map<const Type*, std::function<Ref<Object>(const std::string&)>> _loaders;
    TakeReference _takeReference;
};

// Calls `work`. If that throws, adds the place to the exception.
template<class F> void At(const std::string& place, const F& work) {
    try {
        work();
    } catch (Exception& e) {
        std::string& inner = e.Data()["place"];
        inner = place + inner;
        throw;
    }
}
std::string PlacedMessage(const Exception& e); // "Card/Title:Label._size: …"

// Converts a JSON string, number or boolean to a Value.
Value PlainValue(const JsonValue& value);

} // namespace Qz::Engine
