#pragma once
// One version of the game's content: every content object, by id.
//
//     Ref<ProtoDataRoot> root = compiler.Compile();                 // ProtoDataCompiler.h; empty if there were errors
//     WriteFile(path, root->SaveToBinary());
//     root = ProtoDataRoot::LoadFromBinary(bytes, contextResolver, LoadType::Deferred);
//     root->GetByID<ProtoPlayer>(HardCodedProtoIDs::Player)
//
// Deferred content stays packed until somebody asks for it: a server starts at once and holds what it uses. Any number
// of threads may read a version, of either kind. It is changed (by the compiler, and by patches) before others see it,
// or where there are no other threads.
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "runtime/collections/Dictionary.h"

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

    // What expressions find beside the content comes from the context resolver. Content that was made by another build
    // can only be loaded deferred.
    static Ref<ProtoDataRoot> LoadFromBinary(std::vector<uint8_t> data, Ref<Express::IContextResolver> contextResolver,
                                             LoadType loadType = LoadType::Direct);
    static Ref<ProtoDataRoot> LoadFromBase64(std::string_view data, Ref<Express::IContextResolver> contextResolver,
                                             LoadType loadType = LoadType::Direct);
    std::vector<uint8_t> SaveToBinary();

    Ref<ProtoEntry> EntryOf(int32_t protoID) override;
    const Type* GetTypeByID(int32_t protoID) override;

    int32_t Count() const noexcept { return _entries.Count(); }
    std::vector<int32_t> GetAllProtoIds() const;
    std::vector<int32_t> GetUnloadedIDs() const;
    Protos GetAllProtos(); // loads all
    std::string ToPath(int32_t protoID);
    const Ref<Express::InspectionTableRegistry>& InspectionTableRegistry() const noexcept { return _inspectionTables; }

    // What has the id of new content already is replaced, for all references to it.
    void AddProto(const Ref<ProtoIdentifiable>& proto);
    void RemoveProto(int32_t protoID);

private:
    // One object with its parts, as it was stored.
    struct Package final : IProtoSource {
        Package(ProtoDataRoot& root, std::vector<uint8_t> data) : root(root), data(std::move(data)) {}
        void Load(ProtoEntry& entry) override { root.Load(*this, entry); }

        ProtoDataRoot& root;
        std::vector<uint8_t> data;
    };
    void Load(Package& package, ProtoEntry& entry);

    Ref<Express::InspectionTableRegistry> _inspectionTables;
    Dictionary<int32_t, Ref<ProtoEntry>> _entries;
    Dictionary<int32_t, WeakRef<ProtoEntry>> _absent; // ids that are referred to, and nothing has
    int32_t _absentLimit = 64;
    std::recursive_mutex _mutex; // for _absent, and for loading

    std::deque<Package> _packages;
    Ref<Serialization::TypeHandler::Cache> _handlers;
    bool _isDirect = false;
};

} // namespace Brackwen::Sim::Proto
