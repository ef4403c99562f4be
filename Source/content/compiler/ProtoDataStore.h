#pragma once
// The content that a process uses, where it may be exchanged for another version.
//
//     Ref<ProtoDataStore> store = New<ProtoDataStore>(ClientEventDomains::Presentation());
//     store->SetLoadedData(root);                            // the domain hears of it: ProtoDataLoadedEvent
//     store->GetByID<ProtoPlayer>(HardCodedProtoIDs::Player);
//
// A server has several versions at once (ProtoDataStore_Multi): the compiled file's ("static") with or without a patch
// ("dynamic"), by the hashes of both.
//
//     versions->Add("1a2b", "", root);
//     versions->SetDefault("1a2b", "");
//     if (versions->Has("1a2b", patchHash)) sim->UseContent(versions->Get(Combine("1a2b", patchHash)));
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
    // Without a domain nobody is told of new content.
    explicit ProtoDataStore(Ref<EventDomain> listeners = {}) : _listeners(std::move(listeners)) {}

    const Ref<ProtoDataRoot>& LoadedData() const noexcept { return _loadedData; }
    void SetLoadedData(Ref<ProtoDataRoot> root);

    // Before there is any content, references keep their ids and lead nowhere, and GetByID() gives nothing.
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

    // The first one under a key stays.
    void Add(std::string_view staticHash, std::string_view dynamicHash, const Ref<ProtoDataRoot>& root);
    void Remove(std::string_view staticHash, std::string_view dynamicHash);
    bool Has(std::string_view staticHash, std::string_view dynamicHash) const;
    // By the combined key. Empty, and an error in the log, if there is none.
    Ref<ProtoDataRoot> Get(std::string_view combinedHash) const;

    void SetDefault(std::string staticHash, std::string dynamicHash);
    Ref<ProtoDataRoot> GetDefault() const { return Get(GetDefaultCombinedHash()); }
    const std::string& GetDefaultCombinedHash() const noexcept { return _defaultCombinedHash; }
    const std::string& GetDefaultStaticHash() const noexcept { return _defaultStaticHash; }
    const std::string& GetDefaultDynamicHash() const noexcept { return _defaultDynamicHash; }

private:
    mutable std::shared_mutex _mutex; // for the versions
    Dictionary<std::string, Ref<ProtoDataRoot>> _versions;
    std::string _defaultStaticHash, _defaultDynamicHash, _defaultCombinedHash;
};

} // namespace Brackwen::Sim
