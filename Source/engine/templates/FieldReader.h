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
    // Fields that hold a T by Ref are read as a path.
    template<class T> void SetLoader(std::function<Ref<T>(const std::string&)> load) {
        _loaders[&TypeOf<T>()] = [load = std::move(load)](const std::string& path) { return Ref<Object>(load(path)); };
    }

    // What such a loader returns for a path; null if there is none for that type.
    Ref<Object> Load(const Type& type, const std::string& path) const;

    void Read(const Place& target, const JsonObject& fields);
    void Read(void* at, const Storage& storage, const JsonValue& value);

    // Code that reads a file sets this. It handles the strings in fields that refer to other objects of the scene;
    // without it, such fields can't be read. Since reading one file may begin another, the end of a Scope restores the
    // function that was set before.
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
