#pragma once
// A ProtoEntry is the slot of one content object in one version of the content. References point to the entry instead
// of the object, so they stay valid when the object is loaded on demand, replaced by a patch, or removed with its
// version.
//
//     ProtoIdentifiable* proto = entry->Find();      // loads the object if it isn't loaded yet; null if there is none
//
// A version of the content owns its entries and clears them when it is destroyed. Otherwise, content objects that refer
// to each other would keep each other alive.
#include "content/ProtoIdentifiable.h"

namespace Qz::DeferredSim {

// Holds the data of content objects that haven't been loaded yet.
class IProtoSource {
public:
    virtual ~IProtoSource() = default;
    // Loads the object into `entry`, and the object's parts into their own entries. Can be called from any thread.
    virtual void Load(ProtoEntry& entry) = 0;
};

class ProtoEntry final : public Object {
public:
    explicit ProtoEntry(int32_t protoID) : _protoID(protoID) {}
    // Returns the object's entry, or a new entry if the object doesn't belong to any version of the content.
    static Ref<ProtoEntry> Of(ProtoIdentifiable& proto);

    int32_t ProtoID() const noexcept { return _protoID; }
    ProtoIdentifiable* Find() {
        if (_source.load(std::memory_order_acquire)) [[unlikely]]
            Load();
        return _proto.Get();
    }
    // Returns the object's class without loading the object, or null if there is no such content.
    const Type* ProtoType() const noexcept { return _type; }
    bool IsLoaded() const noexcept { return !_source.load(std::memory_order_acquire); }

    // Only the version that owns the entry may call SetProto() and SetSource().
    void SetProto(Ref<ProtoIdentifiable> proto); // null clears the entry
    void SetSource(IProtoSource& source, const Type& type);

private:
    void Load();

    const int32_t _protoID;
    const Type* _type = nullptr;
    Ref<ProtoIdentifiable> _proto;
    std::atomic<IProtoSource*> _source{nullptr}; // null once the object is loaded
};

} // namespace Qz::DeferredSim
