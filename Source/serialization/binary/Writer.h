#pragma once
// Writes values, with all that they lead to.
//
//     Writer writer(context);
//     writer.Serialize(player);                    // a value by itself: its type comes along
//     writer.SerializeValue(id);                   // one that the reader will ask for by type
//     connection.Send(writer.Bytes());
//     writer.Reset();                              // the next message knows nothing of this one
//
// An object that is met again is written as the place where it was written first, and so is text: the same graph gives
// the same bytes everywhere. What is held by value (records, lists, dictionaries) is written each time. Reader.h reads
// it all back.
//
// The parts of this class that write single numbers are for TypeHooks::write and for what is written by code.
#include "serialization/binary/ObjectTable.h"
#include "serialization/binary/SerializationContext.h"
#include "serialization/binary/TextTable.h"

#include <cstdlib>
#include <cstring>
#include <unordered_map>
#include <unordered_set>

namespace Qz::Serialization {

enum class ReferenceType : int32_t { Normal, Weak }; // whether whoever leads to an object owns it

class Writer {
public:
    // How deep values may lie in one another, for writers and readers alike.
    static constexpr int32_t cMaxDepth = 1000;

    // `optimize`: blocks that equal an earlier one become references to it.
    explicit Writer(SerializationContext& context, bool optimize = false) : _context(context), _optimizes(optimize) {}
    Writer(const Writer&) = delete;

    template<class T> void Serialize(const T& value) { SerializeAnything(ValueView::Of(value)); }
    template<class T> void SerializeValue(const T& value) { WriteStep(_context.VersionOf(TypeOf<T>()).whole, &value); }
    // Nothing, where the object was written, or the object.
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
    void ResetReferenceTracking(); // what comes next doesn't refer to what was written
    void Reset();                  // and starts a new stream

    // From now on, weak references to what `root` doesn't own lead nowhere.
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
    void WriteText(std::string_view text); // or where it was written

    void SerializeData(const TypeVersionInfo& version, const void* value);

private:
    class Block;

    void SerializeAnything(const ValueView& value);
    void SerializeObject(const TypeVersionInfo& declared, Object* object, ReferenceType type);
    // `value` is what the step's offset leads to.
    void WriteStep(const Step& step, const void* value);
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

    int32_t _depth = 0;
    uint32_t _boolCount = 0;  // how many the current byte of them holds
    size_t _boolPosition = 0; //

    bool _optimizes;
    std::unordered_multimap<uint64_t, std::pair<size_t, size_t>> _blocks; // start and length, when optimizing
    bool _findsOwned = false;                                             // this writer only finds out what is owned
    std::optional<std::unordered_set<const Object*>> _owned;
};

} // namespace Qz::Serialization
