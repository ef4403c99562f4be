#pragma once
// Writes values, with all objects that they refer to.
//
//     Writer writer(context);
//     writer.Serialize(player);                    // with its type
//     writer.SerializeValue(id);                   // without its type, which the reader has to know
//     connection.Send(writer.Bytes());
//     writer.Reset();                              // the next message doesn't refer to this one
//
// An object or string is written once. If the writer meets it again, it writes a reference to the first place, so the
// same graph results in the same bytes everywhere. Records, lists and dictionaries are written each time.
//
// The functions that write single numbers are for TypeHooks::write and for types that write their data with their own
// code.
#include "serialization/binary/ObjectTable.h"
#include "serialization/binary/SerializationContext.h"
#include "serialization/binary/TextTable.h"

#include <cstdlib>
#include <cstring>
#include <unordered_map>
#include <unordered_set>

namespace Qz::Serialization {

enum class ReferenceType : int32_t { Normal, Weak }; // whether the reference owns the object

class Writer {
public:
    // With `optimize`, a block that equals an earlier one becomes a reference to it.
    explicit Writer(SerializationContext& context, bool optimize = false) : _context(context), _optimizes(optimize) {}
    Writer(const Writer&) = delete;

    template<class T> void Serialize(const T& value) { SerializeAnything(ValueView::Of(value)); }
    template<class T> void SerializeValue(const T& value) {
        static_assert(Detail::cHold<T> == Hold::InPlace, "References and optional values have no type of their own");
        WriteStep(_context.VersionOf(TypeOf<T>()).whole, &value);
    }
    // Writes null, or a reference to where the object was written before, or the object itself.
    template<class T> void SerializeReference(const Ref<T>& object, ReferenceType type = ReferenceType::Normal) {
        SerializeObject(_context.VersionOf(TypeOf<T>()), object.AsObject(), type);
    }
    template<class T> bool IsReferenceTracked(const Ref<T>& object) const {
        return _objects.Find(object.AsObject()) >= 0;
    }

    SerializationContext& Context() const noexcept { return _context; }
    size_t Position() const noexcept { return static_cast<size_t>(_at - _bytes.get()); }
    std::span<const uint8_t> Bytes() const noexcept { return {_bytes.get(), Position()}; }
    std::vector<uint8_t> ToArray() const { return {_bytes.get(), _at}; }
    void ResetReferenceTracking(); // forgets what was written: the next values won't refer to it
    void Reset();                  // the same, and drops the bytes

    // From now on, a weak reference is written as null if `root` doesn't own the object, directly or through others.
    void TrackReferences(const Value& root);

    template<class T>
        requires std::is_arithmetic_v<T> || std::is_enum_v<T>
    void Write(std::type_identity_t<T> value) {
        std::memcpy(Room(sizeof value), &value, sizeof value);
        _at += sizeof value;
    }
    void WriteBytes(std::span<const uint8_t> bytes) {
        if (!bytes.empty()) WriteRaw(bytes.data(), bytes.size());
    }
    void WriteEncodedBool(bool value); // eight share a byte
    void Write7BitEncoded(uint64_t value);
    void Write7BitEncoded(int64_t value);
    void WriteText(std::string_view text);    // in full, or as a reference if it was written before
    void WriteTypeName(const Type& type);     // the same, but names and strings never refer to each other
    void WriteNewText(std::string_view text); // always in full; later strings don't refer to it

    void SerializeData(const TypeVersionInfo& version, const void* value);

private:
    class Block;

    void SerializeAnything(const ValueView& value);
    void SerializeTextValue(std::string_view text);
    // Returns the position at which the string was written, alone or as a value with its type in front. If it is new,
    // remembers the current position for it and returns a negative number.
    int32_t FindOrAddText(std::string_view text);
    void SerializeObject(const TypeVersionInfo& declared, Object* object, ReferenceType type);
    // `value` is the address of the member or element that the step describes; for a property, it is that of the
    // object.
    void WriteStep(const Step& step, const void* value) {
        switch (step.wire) { // most steps are numbers, which need no call
        case Wire::Bool: return WriteEncodedBool(*static_cast<const bool*>(value));
        case Wire::Raw4: return WriteRaw(value, 4);
        case Wire::Raw8: return WriteRaw(value, 8);
        default: return WriteLongStep(step, value);
        }
    }
    void WriteLongStep(const Step& step, const void* value);
    void WriteBlock(const TypeVersionInfo& declared, const TypeVersionInfo& version, const void* value);
    void WriteElements(const TypeVersionInfo& version, const void* collection);
    void WriteOptional(const Step& step, const void* optional);
    void WriteProperty(const Step& step, const void* instance);

    static int32_t ReferenceTo(int32_t position) noexcept { return -position - 2; }
    void ReplaceByTwin(size_t start, size_t objectsBefore, int32_t declaredID);

    uint8_t* Room(size_t size) {
        if (static_cast<size_t>(_end - _at) < size) [[unlikely]]
            Grow(size);
        return _at;
    }
    void Grow(size_t size);
    void WriteRaw(const void* from, size_t size) {
        std::memcpy(Room(size), from, size);
        _at += size;
    }

    struct Free {
        void operator()(uint8_t* bytes) const noexcept { std::free(bytes); }
    };

    SerializationContext& _context;
    std::unique_ptr<uint8_t[], Free> _bytes;
    uint8_t* _at = nullptr;
    uint8_t* _end = nullptr;

    ObjectTable _objects;
    TextTable _texts;
    Dictionary<const Type*, int32_t> _typeNames; // the positions of written names

    int32_t _depth = 0;
    uint32_t _boolCount = 0; // how many booleans the last byte of booleans holds
    size_t _boolPosition = 0;

    bool _optimizes;
    std::unordered_multimap<uint64_t, std::pair<size_t, size_t>> _blocks; // start and length, when optimizing
    // Set in the writer with which TrackReferences collects the objects that its root owns.
    bool _findsOwned = false;
    std::optional<std::unordered_set<const Object*>> _owned;
};

} // namespace Qz::Serialization
