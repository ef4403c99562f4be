#include "content/compiler/ProtoDataStore.h"

#include "content/patches/InvalidDCCVersionException.h"
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Format.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim {

QZ_RECORD(ProtoDataLoadedEvent, LoadedData)

void ProtoDataStore::SetLoadedData(Ref<ProtoDataRoot> root) {
    _loadedData = std::move(root);
    if (_loadedData && _listeners) PublishGlobal(_listeners, ProtoDataLoadedEvent{_loadedData});
}

Ref<ProtoEntry> ProtoDataStore::EntryOf(int32_t protoID) {
    return _loadedData ? _loadedData->EntryOf(protoID) : New<ProtoEntry>(protoID);
}
const Type* ProtoDataStore::GetTypeByID(int32_t protoID) {
    return _loadedData ? _loadedData->GetTypeByID(protoID) : nullptr;
}

std::string ProtoDataStore_Multi::Combine(std::string_view staticHash, std::string_view dynamicHash) {
    return std::string(staticHash) + '-' + std::string(dynamicHash);
}

void ProtoDataStore_Multi::Add(std::string_view staticHash, std::string_view dynamicHash,
                               const Ref<ProtoDataRoot>& root) {
    const std::string key = Combine(staticHash, dynamicHash);
    const std::string_view type = TypeOf<ProtoDataRoot>().Name();
    const bool isNew = [&] {
        const std::lock_guard lock(_mutex);
        return _versions.TryAdd(key, root);
    }();
    if (isNew)
        QzLogger::LogNormal(ClassName, "Add a new {0} instance with hash '{1}' to {2}", type, key, ClassName);
    else
        QzLogger::LogWarning(ClassName, "Duplicated hash ({0}) for {1} in {2}", key, type, ClassName);
}

void ProtoDataStore_Multi::Remove(std::string_view staticHash, std::string_view dynamicHash) {
    Ref<ProtoDataRoot> removed; // destroyed after the lock is released, because destruction takes a while
    const std::lock_guard lock(_mutex);
    if (const Ref<ProtoDataRoot>* known = _versions.Find(Combine(staticHash, dynamicHash))) removed = *known;
    _versions.Remove(Combine(staticHash, dynamicHash));
}

bool ProtoDataStore_Multi::Has(std::string_view staticHash, std::string_view dynamicHash) const {
    const std::shared_lock lock(_mutex);
    return _versions.Contains(Combine(staticHash, dynamicHash));
}

Ref<ProtoDataRoot> ProtoDataStore_Multi::Get(std::string_view combinedHash) const {
    {
        const std::shared_lock lock(_mutex);
        if (const Ref<ProtoDataRoot>* root = _versions.Find(combinedHash)) return *root;
    }
    QzLogger::LogError(ClassName, "An instance with hash '{0}' not found in the {1}", combinedHash, ClassName);
    return {};
}

void ProtoDataStore_Multi::Use(std::string_view staticHash, std::string_view dynamicHash) {
    const std::string key = Combine(staticHash.empty() ? _defaultStaticHash : staticHash, dynamicHash);
    const Ref<ProtoDataRoot> root = Get(key);
    if (!root) throw DCC::Shared::InvalidDCCVersionException(Format("Instance {0} not found", key));
    if (root != LoadedData()) SetLoadedData(root);
}

void ProtoDataStore_Multi::SetDefault(std::string staticHash, std::string dynamicHash) {
    _defaultStaticHash = std::move(staticHash);
    _defaultDynamicHash = std::move(dynamicHash);
    _defaultCombinedHash = Combine(_defaultStaticHash, _defaultDynamicHash);
    SetLoadedData(GetDefault());
}

} // namespace Brackwen::Sim
