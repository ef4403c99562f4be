#pragma once
// One version of the game's content. It holds all content objects by id.
//
//     Ref<ProtoDataRoot> root = compiler.Compile();                 // ProtoDataCompiler.h; null if there were errors
//     WriteFile(path, root->SaveToBinary());
//     root = ProtoDataRoot::LoadFromBinary(bytes, contextResolver, LoadType::Deferred);
//     root->GetByID<ProtoPlayer>(HardCodedProtoIDs::Player)
//
// With LoadType::Deferred, content stays serialized until it is first needed, so a server starts immediately and loads
// only what it uses. Any number of threads may read a version at the same time. The compiler and patches only change a
// version before other threads can access it.
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"

#include <atomic>
#include <deque>
#include <mutex>

namespace Brackwen::Sim::Proto {

enum class LoadType : int32_t { Deferred, Direct };

class ProtoDataRoot : public Object, public IProtoResolver {
public:
    using Protos = std::vector<Ref<ProtoIdentifiable>>;
    static constexpr std::string_view NOT_FOUND = "<not_found>";

    explicit ProtoDataRoot(
        Ref<Express::InspectionTableRegistry> inspectionTableRegistry = New<Express::InspectionTableRegistry>());
    ~ProtoDataRoot() override;

    // `contextResolver` creates the global contexts of expressions. Content from another build of the program can only
    // be loaded with LoadType::Deferred. Throws SerializationException if that build had different content classes.
    static Ref<ProtoDataRoot> LoadFromBinary(std::vector<uint8_t> data, Ref<Express::IContextResolver> contextResolver,
                                             LoadType loadType = LoadType::Direct);
    static Ref<ProtoDataRoot> LoadFromBase64(std::string_view data, Ref<Express::IContextResolver> contextResolver,
                                             LoadType loadType = LoadType::Direct);
    std::vector<uint8_t> SaveToBinary();

    Ref<ProtoEntry> EntryOf(int32_t protoID) override;
    const Type* GetTypeByID(int32_t protoID) override;
    // While tracking is on, the ids that are passed to GetTypeByID() are collected. TryRetrieveTypeRequests() returns
    // and clears them, or returns nullopt if there are none.
    void TrackTypeLoadRequests(bool isOn);
    std::optional<std::vector<int32_t>> TryRetrieveTypeRequests();

    int32_t Count() const noexcept { return _entries.Count(); }
    std::vector<int32_t> GetAllProtoIds() const;
    std::vector<int32_t> GetUnloadedIDs() const;
    Protos GetAllProtos(); // loads all content that isn't loaded yet
    std::string ToPath(int32_t protoID);
    const Ref<Express::InspectionTableRegistry>& InspectionTableRegistry() const noexcept { return _inspectionTables; }

    // Adds a content object. If another object has the same id, replaces it for all references to it.
    void AddProto(const Ref<ProtoIdentifiable>& proto);
    void RemoveProto(int32_t protoID);

private:
    // The data of one content object and its parts.
    struct Package final : IProtoSource {
        Package(ProtoDataRoot& root, std::vector<uint8_t> data) : root(root), data(std::move(data)) {}
        void Load(ProtoEntry& entry) override { root.Load(*this, entry); }

        ProtoDataRoot& root;
        std::vector<uint8_t> data;
    };
    void Load(Package& package, ProtoEntry& entry);

    Ref<Express::InspectionTableRegistry> _inspectionTables;
    Dictionary<int32_t, Ref<ProtoEntry>> _entries;
    Dictionary<int32_t, WeakRef<ProtoEntry>> _absent; // entries of ids without content
    int32_t _absentLimit = 64;
    HashSet<int32_t> _typeRequests;
    std::atomic<bool> _tracksTypeRequests = false;
    std::recursive_mutex _mutex; // guards _absent, the tracked requests, and the loading of packages

    std::deque<Package> _packages;
    Ref<Serialization::TypeHandler::Cache> _handlers;
    bool _isDirect = false;
};

} // namespace Brackwen::Sim::Proto
