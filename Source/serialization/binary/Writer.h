#pragma once
// Serializes values, including all objects that they refer to.
//
//     Writer writer(context);
//     writer.Serialize(player);                    // with its type
//     writer.SerializeValue(id);                   // without its type, so the reader must know it
//     connection.Send(writer.Bytes());
//     writer.Reset();                              // the next message won't refer to this one
//
// Each object and string is written only once. All later occurrences are references to it. Records, lists and
// dictionaries are written every time. The output is deterministic: the same object graph results in the same bytes on
// every platform.
//
// The functions that write single numbers are for TypeHooks::write and for types with custom serialization code.
#include "serialization/binary/ObjectTable.h"
#include "serialization/binary/SerializationContext.h"
#include "serialization/binary/TextTable.h"

#include <cstdlib>
#include <cstring>
#include <unordered_map>
#include <unordered_set>

namespace Qz::Serialization {

enum class ReferenceType : int32_t { Normal, Weak }; // Weak: the reference doesn't own the object

class Writer {
public:
    // With `optimize`, a block that repeats an earlier one is replaced with a reference to it.
    explicit Writer(SerializationContext& context, bool optimize = false) : _context(context), _optimizes(optimize) {}
    Writer(const Writer&) = delete;

    template<class T> void Serialize(const T& value) { SerializeAnything(ValueView::Of(value)); }
    template<class T> void SerializeValue(const T& value) {
        static_assert(Detail::cHold<T> == Hold::InPlace, "References and optional values have no type of their own");
        WriteStep(_context.VersionOf(TypeOf<T>()).whole, &value);
    }
    // Writes null, a reference to the object if it was written before, or the object itself.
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
    void ResetReferenceTracking(); // later values won't refer to earlier ones
    void Reset();                  // resets reference tracking and discards all written bytes

    // From now on, weak references are written as null unless `root` owns the object, directly or indirectly.
    void TrackReferences(const Value& root);

    template<class T>
        requires std::is_arithmetic_v<T> || std::is_enum_v<T>
    void Write(std::type_identity_t<T> value) {
        std::memcpy(Reserve(sizeof value), &value, sizeof value);
        _at += sizeof value;
    }
    void WriteBytes(std::span<const uint8_t> bytes) {
        if (!bytes.empty()) WriteRaw(bytes.data(), bytes.size());
    }
    void WriteEncodedBool(bool value); // packs eight booleans into one byte
    void Write7BitEncoded(uint64_t value);
    void Write7BitEncoded(int64_t value);
    void WriteText(std::string_view text);    // writes a reference if the string was written before
    void WriteTypeName(const Type& type);     // the same for names; names and strings never refer to each other
    void WriteNewText(std::string_view text); // always writes the whole string; later strings don't refer to it

    void SerializeData(const TypeVersionInfo& version, const void* value);

private:
    class Block;

    void SerializeAnything(const ValueView& value);
    void SerializeTextValue(std::string_view text);
    // Returns the position of the string if it was written before, in either form (SharedForms.h). Otherwise, records
    // the current position for it and returns a negative number.
    int32_t FindOrAddText(std::string_view text);
    void SerializeObject(const TypeVersionInfo& declared, Object* object, ReferenceType type);
    // `value` points to the member or element that the step describes. For a property, it points to the object instead.
    void WriteStep(const Step& step, const void* value) {
        switch (step.wire) { // handles numbers and booleans, the most common steps, without another call
        case Wire::Bool: return WriteEncodedBool(*static_cast<const bool*>(value));
        case Wire::Raw4: return WriteRaw(value, 4);
        case Wire::Raw8: return WriteRaw(value, 8);
        default: return WriteOtherStep(step, value);
        }
    }
    void WriteOtherStep(const Step& step, const void* value);
    void WriteBlock(const TypeVersionInfo& declared, const TypeVersionInfo& version, const void* value);
    void WriteElements(const TypeVersionInfo& version, const void* collection);
    void WriteOptional(const Step& step, const void* optional);
    void WriteProperty(const Step& step, const void* instance);

    static int32_t ReferenceTo(int32_t position) noexcept { return -position - 2; }
    void ReplaceRepeatedBlock(size_t start, size_t objectsBefore, int32_t declaredID);

    uint8_t* Reserve(size_t size) {
        if (static_cast<size_t>(_end - _at) < size) [[unlikely]]
            Grow(size);
        return _at;
    }
    void Grow(size_t size);
    void WriteRaw(const void* from, size_t size) {
        std::memcpy(Reserve(size), from, size);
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
    Dictionary<const Type*, int32_t> _typeNames; // positions of the names written so far

    int32_t _depth = 0;
    uint32_t _boolCount = 0; // number of booleans in the current byte of booleans
    size_t _boolPosition = 0;

    bool _optimizes;
    std::unordered_multimap<uint64_t, std::pair<size_t, size_t>> _blocks; // start and length by hash; for `optimize`
    // True for the temporary writer with which TrackReferences() collects the objects that the root owns.
    bool _findsOwned = false;
    std::optional<std::unordered_set<const Object*>> _owned;
};

} // namespace Qz::Serialization
