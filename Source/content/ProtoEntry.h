#pragma once
// An entry is the place of one content object in one version of the content. All references to the object lead to its
// entry. So they stay valid when the object is loaded late, replaced by a patch, or removed with its version.
//
//     ProtoIdentifiable* proto = entry->Find();      // loads the object if it isn't loaded yet; null if there is none
//
// A version of the content owns its entries, and empties them when it is destroyed. Otherwise content objects that
// refer to each other would keep each other alive.
#include "content/ProtoIdentifiable.h"

namespace Qz::DeferredSim {

// A source has the data of content objects that haven't been needed yet.
class IProtoSource {
public:
    virtual ~IProtoSource() = default;
    // Loads the object into its entry, and the parts of the object into theirs. Any thread may call this.
    virtual void Load(ProtoEntry& entry) = 0;
};

class ProtoEntry final : public Object {
public:
    explicit ProtoEntry(int32_t protoID) : _protoID(protoID) {}
    // The entry that the object has, or a new one for an object that belongs to no version of the content.
    static Ref<ProtoEntry> Of(ProtoIdentifiable& proto);

    int32_t ProtoID() const noexcept { return _protoID; }
    ProtoIdentifiable* Find() {
        if (_source.load(std::memory_order_acquire)) [[unlikely]]
            Load();
        return _proto.Get();
    }
    // The class of the object, without loading it; null if there is no such content.
    const Type* ProtoType() const noexcept { return _type; }
    bool IsLoaded() const noexcept { return !_source.load(std::memory_order_acquire); }

    // Only the version that owns the entry calls these.
    void Fill(Ref<ProtoIdentifiable> proto); // null empties the entry
    void FillLater(IProtoSource& source, const Type& type);

private:
    void Load();

    const int32_t _protoID;
    const Type* _type = nullptr;
    Ref<ProtoIdentifiable> _proto;
    std::atomic<IProtoSource*> _source{nullptr}; // null once the object is there
};

} // namespace Qz::DeferredSim
