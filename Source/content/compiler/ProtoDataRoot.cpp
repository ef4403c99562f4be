#include "content/compiler/ProtoDataRoot.h"

#include "content/ProtoMarkers.h"
#include "content/ProtoTrace.h"
#include "core/hashing/FNVHasher.h"
#include "expressions/CompiledExpression.h"
#include "runtime/io/Base64.h"
#include "runtime/types/Types.h"
#include "serialization/Markup.h"
#include "serialization/Versioning.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

using namespace Serialization;

namespace {

// The file format of compiled content. A file contains the inspection tables of expressions, the packages of content,
// and the id, class and package of each content object.
struct StoredContent : Object {
    Ref<Express::InspectionTableRegistry> inspectionTables;
    Array<Array<uint8_t>> packages;
    Array<int32_t> protoIDs, typeIDs, packageIndices;
    Array<int32_t> classIDs, classHashes; // the content classes and the hashes of their members

    static void Describe(DescriptionOf<StoredContent>& type) {
        type.Namespace("Brackwen.Sim.Proto").Name("StoredContent").Mark(SerializedType());
        type.Constructor<>();
        type.Field("inspectionTables", &StoredContent::inspectionTables).Mark(SerializedField());
        type.Field("packages", &StoredContent::packages).Mark(SerializedField());
        type.Field("protoIDs", &StoredContent::protoIDs).Mark(SerializedField());
        type.Field("typeIDs", &StoredContent::typeIDs).Mark(SerializedField());
        type.Field("packageIndices", &StoredContent::packageIndices).Mark(SerializedField());
        type.Field("classIDs", &StoredContent::classIDs).Mark(SerializedField());
        type.Field("classHashes", &StoredContent::classHashes).Mark(SerializedField());
    }

    bool IsConsistent() const {
        return inspectionTables && typeIDs.size() == protoIDs.size() && packageIndices.size() == protoIDs.size() &&
               classHashes.size() == classIDs.size() && std::ranges::all_of(packageIndices, [&](int32_t index) {
                   return index >= 0 && static_cast<size_t>(index) < packages.size();
               });
    }
};

// Returns a hash of a class's members and of the values of its enumerations. The file doesn't store the versions of
// content classes, so a build rejects a file with different hashes instead of misreading it.
int32_t HashMembers(const TypeVersionInfo& version) {
    auto hasher = Core::Hashing::FNVHasher::Create();
    for (const MemberVersionInfo& member : version.members) {
        hasher.Combine(member.name);
        for (const TypeVersionInfo* type = member.version; type; type = type->element) { // including list element types
            hasher.Combine(type->fullName);
            if (!type->enumeration) continue;
            for (const auto& [word, number] : type->enumeration->values) hasher.Combine(word).Combine(number);
        }
    }
    return hasher.Hash();
}
void StoreClasses(StoredContent& stored) {
    const std::lock_guard lock(TypeRegistry::Lock());
    for (const TypeRecord* record : TypeRegistry::All()) {
        if (!record->current || !record->type || SerializationUtil::IsVersionedType(*record->type)) continue;
        stored.classIDs.push_back(record->typeID);
        stored.classHashes.push_back(HashMembers(*record->current));
    }
}
void RequireSameClasses(const StoredContent& stored) {
    for (size_t i = 0; i < stored.classIDs.size(); ++i) {
        const TypeRecord* record = TypeRegistry::Find(stored.classIDs[i]);
        if (!record || !record->current)
            throw SerializationException("The content was compiled by another build, which had a class that this one "
                                         "lacks.");
        if (HashMembers(*record->current) != stored.classHashes[i])
            throw SerializationException(
                Format("The content was compiled by another build, which had other members in {0}.", record->fullName));
    }
}

// Throws if expressions use a member that the program doesn't have. Otherwise, these expressions would fail during the
// game.
void RequireMembers(const Express::InspectionTableRegistry& tables) {
    for (const Type* type : Types::All()) {
        const Express::InspectionTable* table = tables.TryGetTable(*type);
        for (int32_t index = 0; table && index < table->Count(); ++index)
            if (const std::string& name = table->NameAt(index); !Express::FindMember(*type, name))
                throw SerializationException(
                    Format("The content was compiled by another build: its expressions need {0}.{1}.", *type, name));
    }
}

// Registers the collection types of all categories, such as ProtoCollection<ProtoQuest>. They are needed to load the
// collections, but no list of types contains them.
void RegisterCollectionTypes() {
    for (const Type* type : Types::All())
        if (const auto* markers = type->FindMarkup<ProtoMarkers>(); markers && markers->collection)
            TypeRegistry::Find(*markers->collection);
}

} // namespace

ProtoDataRoot::ProtoDataRoot(Ref<Express::InspectionTableRegistry> inspectionTableRegistry)
    : _inspectionTables(std::move(inspectionTableRegistry)) {}

ProtoDataRoot::~ProtoDataRoot() {
    for (const auto& [protoID, entry] : _entries) entry->SetProto(nullptr);
}

std::vector<uint8_t> ProtoDataRoot::SaveToBinary() {
    const auto stored = New<StoredContent>();
    Dictionary<int32_t, int32_t> packageOf;
    SerializationContext context;
    for (const auto& [protoID, entry] : _entries) {
        // The parts of an object follow it in `_entries` and are already in its package.
        if (packageOf.Contains(protoID)) continue;
        ProtoTrace trace;
        Writer writer(context);
        writer.Serialize(RefTo(entry->Find()));
        for (const Ref<ProtoIdentifiable>& part : trace.Take())
            packageOf.Add(part->ProtoID(), static_cast<int32_t>(stored->packages.size()));
        const std::span<const uint8_t> bytes = writer.Bytes();
        stored->packages.emplace_back(bytes.begin(), bytes.end());
    }
    for (const auto& [protoID, entry] : _entries) {
        stored->protoIDs.push_back(protoID);
        stored->typeIDs.push_back(TypeRegistry::Get(*entry->ProtoType()).typeID);
        stored->packageIndices.push_back(packageOf.At(protoID));
    }
    StoreClasses(*stored);
    _inspectionTables->PrepareToSerialize();
    stored->inspectionTables = _inspectionTables;

    Writer writer(context);
    writer.Serialize(stored);
    return {writer.Bytes().begin(), writer.Bytes().end()};
}

Ref<ProtoDataRoot> ProtoDataRoot::LoadFromBase64(std::string_view data, Ref<Express::IContextResolver> contextResolver,
                                                 LoadType loadType) {
    return LoadFromBinary(DecodeBase64(data), std::move(contextResolver), loadType);
}

Ref<ProtoDataRoot> ProtoDataRoot::LoadFromBinary(std::vector<uint8_t> data,
                                                 Ref<Express::IContextResolver> contextResolver, LoadType loadType) {
    SerializationContext context;
    context.directLoad = loadType == LoadType::Direct;
    TypeRegistry::Get(TypeOf<StoredContent>()); // registers the type, because no list of types contains it
    Reader reader(context, std::move(data));
    const auto stored = reader.Deserialize<Ref<StoredContent>>();
    reader.Close();
    if (!stored || !stored->IsConsistent()) throw SerializationException("The content file is damaged.");
    RequireSameClasses(*stored);
    RequireMembers(*stored->inspectionTables);

    RegisterCollectionTypes();
    const auto root = New<ProtoDataRoot>(stored->inspectionTables);
    root->_inspectionTables->SetContextResolver(std::move(contextResolver));
    root->_isDirect = context.directLoad;
    root->_handlers = TypeHandler::Cache::Global()->CreateCache();
    TryRegisterLoad(*root->_handlers, *root);
    for (Array<uint8_t>& package : stored->packages) root->_packages.emplace_back(*root, std::move(package));
    for (size_t i = 0; i < stored->protoIDs.size(); ++i) {
        const TypeRecord* record = TypeRegistry::Find(stored->typeIDs[i]);
        if (!record || !record->type)
            throw SerializationException(
                Format("The program has no class for the content with id {0}.", stored->protoIDs[i]));
        const auto entry = New<ProtoEntry>(stored->protoIDs[i]);
        entry->SetSource(root->_packages[static_cast<size_t>(stored->packageIndices[i])], *record->type);
        root->_entries.Add(stored->protoIDs[i], entry);
    }
    if (loadType == LoadType::Direct) root->GetAllProtos();
    return root;
}

void ProtoDataRoot::Load(Package& package, ProtoEntry& entry) {
    const std::lock_guard lock(_mutex);
    if (entry.IsLoaded()) return; // another thread has loaded the entry in the meantime
    SerializationContext context(_handlers);
    context.directLoad = _isDirect;
    Reader reader(context, package.data);
    ProtoTrace trace;
    Express::NewExpressions expressions;
    const auto proto = reader.Deserialize<Ref<ProtoIdentifiable>>();
    reader.Close();
    for (const Ref<Express::ICompiledExpression>& expression : expressions.Take())
        expression->PostDeserializeRoot(*_inspectionTables);
    for (const Ref<ProtoIdentifiable>& part : trace.Take())
        if (const Ref<ProtoEntry>* partEntry = _entries.Find(part->ProtoID()); partEntry && !(*partEntry)->IsLoaded())
            (*partEntry)->SetProto(part);
    if (!entry.IsLoaded())
        throw SerializationException(
            Format("The content file is damaged: the content with id {0} isn't in its package.", entry.ProtoID()));
    package.data = {};
}

Ref<ProtoEntry> ProtoDataRoot::EntryOf(int32_t protoID) {
    if (const Ref<ProtoEntry>* entry = _entries.Find(protoID)) return *entry;
    const std::lock_guard lock(_mutex);
    if (const WeakRef<ProtoEntry>* known = _absent.Find(protoID))
        if (Ref<ProtoEntry> entry = known->Lock()) return entry;
    if (_absent.Count() >= _absentLimit) {
        _absent.RemoveWhere([](const auto& known) { return !known.second.IsAlive(); });
        _absentLimit = std::max(64, 2 * _absent.Count());
    }
    auto entry = New<ProtoEntry>(protoID);
    _absent[protoID] = entry;
    return entry;
}

const Type* ProtoDataRoot::GetTypeByID(int32_t protoID) {
    const Ref<ProtoEntry>* entry = _entries.Find(protoID);
    if (!entry) return nullptr;
    if (_tracksTypeRequests) {
        const std::lock_guard lock(_mutex);
        _typeRequests.Add(protoID);
    }
    return (*entry)->ProtoType();
}
void ProtoDataRoot::TrackTypeLoadRequests(bool isOn) {
    const std::lock_guard lock(_mutex);
    _tracksTypeRequests = isOn;
    if (!isOn) _typeRequests.Clear();
}
std::optional<std::vector<int32_t>> ProtoDataRoot::TryRetrieveTypeRequests() {
    const std::lock_guard lock(_mutex);
    if (_typeRequests.IsEmpty()) return std::nullopt;
    std::vector<int32_t> protoIDs(_typeRequests.begin(), _typeRequests.end());
    _typeRequests.Clear();
    return protoIDs;
}

std::vector<int32_t> ProtoDataRoot::GetAllProtoIds() const {
    std::vector<int32_t> ids;
    for (const auto& [protoID, entry] : _entries) ids.push_back(protoID);
    return ids;
}
std::vector<int32_t> ProtoDataRoot::GetUnloadedIDs() const {
    std::vector<int32_t> ids;
    for (const auto& [protoID, entry] : _entries)
        if (!entry->IsLoaded()) ids.push_back(protoID);
    return ids;
}
ProtoDataRoot::Protos ProtoDataRoot::GetAllProtos() {
    Protos protos;
    for (const auto& [protoID, entry] : _entries) protos.push_back(RefTo(entry->Find()));
    return protos;
}

std::string ProtoDataRoot::ToPath(int32_t protoID) {
    const Ref<ProtoEntry>* entry = _entries.Find(protoID);
    return entry ? (*entry)->Find()->ProtoPath() : std::string(NOT_FOUND);
}

void ProtoDataRoot::AddProto(const Ref<ProtoIdentifiable>& proto) {
    const Ref<ProtoEntry> entry = EntryOf(proto->ProtoID());
    _absent.Remove(proto->ProtoID());
    _entries.TryAdd(proto->ProtoID(), entry);
    entry->SetProto(proto);
}

void ProtoDataRoot::RemoveProto(int32_t protoID) {
    const Ref<ProtoEntry>* known = _entries.Find(protoID);
    if (!known) return;
    const Ref<ProtoEntry> entry = *known;
    _entries.Remove(protoID);
    _absent[protoID] = entry;
    entry->SetProto(nullptr);
}

} // namespace Brackwen::Sim::Proto
