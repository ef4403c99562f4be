#pragma once
// The store has the content that a process uses, and can exchange it for another version.
//
//     Ref<ProtoDataStore> store = New<ProtoDataStore>(ClientEventDomains::Presentation());
//     store->SetLoadedData(root);                            // publishes a ProtoDataLoadedEvent on the domain
//     store->GetByID<ProtoPlayer>(HardCodedProtoIDs::Player);
//
// A server has several versions at the same time (ProtoDataStore_Multi): the compiled file ("static"), with or without
// a patch ("dynamic"). The hashes of both identify a version. Each call to the server uses one version.
//
//     versions->Add("1a2b", "", root);
//     versions->SetDefault("1a2b", "");
//     versions->Use("1a2b", patchHash);                      // from here on the store answers from that version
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
    // New content is announced on the domain, if there is one.
    explicit ProtoDataStore(Ref<EventDomain> listeners = {}) : _listeners(std::move(listeners)) {}

    const Ref<ProtoDataRoot>& LoadedData() const noexcept { return _loadedData; }
    void SetLoadedData(Ref<ProtoDataRoot> root);

    // While the store has no content, references keep their ids and lead nowhere, and GetByID() returns null.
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

    // If the store has that version already, keeps it and logs a warning.
    void Add(std::string_view staticHash, std::string_view dynamicHash, const Ref<ProtoDataRoot>& root);
    void Remove(std::string_view staticHash, std::string_view dynamicHash);
    bool Has(std::string_view staticHash, std::string_view dynamicHash) const;
    // Finds a version by its combined key. If there is none, returns null and logs an error.
    Ref<ProtoDataRoot> Get(std::string_view combinedHash) const;

    // Makes that version the loaded data. If the static hash is empty, that of the default version is used. Throws
    // InvalidDCCVersionException if there is no such version, and keeps the one in use.
    void Use(std::string_view staticHash, std::string_view dynamicHash);

    // The version that is in use until the first call of Use().
    void SetDefault(std::string staticHash, std::string dynamicHash);
    Ref<ProtoDataRoot> GetDefault() const { return Get(GetDefaultCombinedHash()); }
    const std::string& GetDefaultCombinedHash() const noexcept { return _defaultCombinedHash; }
    const std::string& GetDefaultStaticHash() const noexcept { return _defaultStaticHash; }
    const std::string& GetDefaultDynamicHash() const noexcept { return _defaultDynamicHash; }

private:
    mutable std::shared_mutex _mutex; // guards the versions
    Dictionary<std::string, Ref<ProtoDataRoot>> _versions;
    std::string _defaultStaticHash, _defaultDynamicHash, _defaultCombinedHash;
};

} // namespace Brackwen::Sim
