#pragma once
// The place of one content object in one version of the content. All references to the object lead here, so that it can
// be loaded late, replaced by a patch, and taken away with its version, wherever references to it are held.
//
//     ProtoIdentifiable* proto = entry->Find();      // loads it now if it must; null if there is no such content
//
// The version owns its entries and empties them when it goes: content refers to content, and would keep itself alive.
#include "content/ProtoIdentifiable.h"

namespace Qz::DeferredSim {

// Where a content object is as long as nobody has asked for it.
class IProtoSource {
public:
    virtual ~IProtoSource() = default;
    // Fills the entry, and may fill others. Any thread may call it.
    virtual void Load(ProtoEntry& entry) = 0;
};

class ProtoEntry final : public Object {
public:
    explicit ProtoEntry(int32_t protoID) : _protoID(protoID) {}
    // That of the object: its own, or a new one for an object that belongs to no version of the content.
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

    // For the version that owns the entry.
    void Fill(Ref<ProtoIdentifiable> proto); // with nothing: empties it
    void FillLater(IProtoSource& source, const Type& type);

private:
    void Load();

    const int32_t _protoID;
    const Type* _type = nullptr;
    Ref<ProtoIdentifiable> _proto;
    std::atomic<IProtoSource*> _source{nullptr}; // none once the object is there
};

} // namespace Qz::DeferredSim
