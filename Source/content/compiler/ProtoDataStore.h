#pragma once
// Holds the content that a process uses, and can switch to another version of it.
//
//     Ref<ProtoDataStore> store = New<ProtoDataStore>(ClientEventDomains::Presentation());
//     store->SetLoadedData(root);                            // publishes a ProtoDataLoadedEvent on the domain
//     store->GetByID<ProtoPlayer>(HardCodedProtoIDs::Player);
//
// A server uses several versions at the same time (ProtoDataStore_Multi). Each version is a compiled file ("static"),
// with or without a patch ("dynamic"), and is identified by the hashes of both. Each call to the server uses one
// version.
//
//     versions->Add("1a2b", "", root);
//     versions->SetDefault("1a2b", "");
//     versions->Use("1a2b", patchHash);                      // switches the store to that version
#include "content/compiler/ProtoDataRoot.h"
#include "core/events/EventDomain.h"

#include <shared_mutex>

namespace Brackwen::Sim {

using Proto::ProtoDataRoot;

struct ProtoDataLoadedEvent {
    Ref<ProtoDataRoot> LoadedData;

    static void Describe(DescriptionOf<ProtoDataLoadedEvent>& type);
};

class ProtoDataStore : public Object, public IProtoResolver {
public:
    // `listeners` receives a ProtoDataLoadedEvent for new content. It may be null.
    explicit ProtoDataStore(Ref<EventDomain> listeners = {}) : _listeners(std::move(listeners)) {}

    const Ref<ProtoDataRoot>& LoadedData() const noexcept { return _loadedData; }
    void SetLoadedData(Ref<ProtoDataRoot> root);

    // While the store has no content, references keep their ids but are unbound, and GetByID() returns null.
    bool HasContent() const override { return static_cast<bool>(_loadedData); }
    Ref<ProtoEntry> EntryOf(int32_t protoID) override;
    const Type* GetTypeByID(int32_t protoID) override;

private:
    Ref<EventDomain> _listeners;
    Ref<ProtoDataRoot> _loadedData;
};

class ProtoDataStore_Multi : public ProtoDataStore {
public:
    using ProtoDataStore::ProtoDataStore;
    static constexpr std::string_view ClassName = "ProtoDataStore_Multi";
    static std::string Combine(std::string_view staticHash, std::string_view dynamicHash);

    // If the store already has this version, keeps the existing one and logs a warning.
    void Add(std::string_view staticHash, std::string_view dynamicHash, const Ref<ProtoDataRoot>& root);
    void Remove(std::string_view staticHash, std::string_view dynamicHash);
    bool Has(std::string_view staticHash, std::string_view dynamicHash) const;
    // Returns the version with this combined hash. If there is none, logs an error and returns null.
    Ref<ProtoDataRoot> Get(std::string_view combinedHash) const;

    // Makes this version the loaded data. If the static hash is empty, the hash of the default version is used. If
    // there is no such version, throws InvalidDCCVersionException and keeps the current version.
    void Use(std::string_view staticHash, std::string_view dynamicHash);

    // Makes this version the default. It is also the loaded data until the next call to Use().
    void SetDefault(std::string staticHash, std::string dynamicHash);
    Ref<ProtoDataRoot> GetDefault() const { return Get(GetDefaultCombinedHash()); }
    const std::string& GetDefaultCombinedHash() const noexcept { return _defaultCombinedHash; }
    const std::string& GetDefaultStaticHash() const noexcept { return _defaultStaticHash; }
    const std::string& GetDefaultDynamicHash() const noexcept { return _defaultDynamicHash; }

private:
    mutable std::shared_mutex _mutex; // guards _versions
    Dictionary<std::string, Ref<ProtoDataRoot>> _versions;
    std::string _defaultStaticHash, _defaultDynamicHash, _defaultCombinedHash;
};

} // namespace Brackwen::Sim
