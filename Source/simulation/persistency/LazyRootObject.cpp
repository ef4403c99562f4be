#include "simulation/persistency/LazyRootObject.h"

#include "core/logging/QzLogger.h"
#include "serialization/Markup.h"
#include "serialization/binary/Reader.h"
#include "serialization/binary/Writer.h"
#include "serialization/tree/ITypeValue.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/DefaultArchiver.h"
#include "simulation/persistency/LazyPersistencyStore.h"

namespace Qz::DeferredSim {

using Core::QzLogger;
using Serialization::Reader;
using Serialization::SerializedField;
using Serialization::SerializedType;
using Serialization::Writer;

void RemovedRootObjectData::Describe(DescriptionOf<RemovedRootObjectData>& type) { type.Mark(SerializedType()); }

void LazyRootObject::Describe(DescriptionOf<LazyRootObject>& type) {
    type.Name("ILazilyLoadedRootObject"); // the type's name in stored lists
    type.Mark(SerializedType());
    type.Field("_freeRefIndex", &LazyRootObject::_freeRefIndex).Mark(SerializedField());
    type.Field("Flags", &LazyRootObject::_flags).Mark(SerializedField());
    type.Field("_persistenceID", &LazyRootObject::_persistenceID).Mark(SerializedField());
    type.Field("_savedData", &LazyRootObject::_savedData).Mark(SerializedField());
}
void LazyRootObject::Describe(TypeDescription& type, Ref<Object> (*make)()) {
    type.Base<LazyRootObject>();
    SerializedType markup;
    markup.hooks.create = [make](const Type&) { return make(); };
    type.Mark(std::move(markup));
}

LazyRootObject::LazyRootObject() = default;
LazyRootObject::~LazyRootObject() = default;

bool LazyRootObject::DataRemoved() const { return &ValueType() == &TypeOf<RemovedRootObjectData>(); }

void LazyRootObject::Create(const PersistenceID& id, PersistenceFlags flags, Value value) {
    _persistenceID = id;
    _flags = flags;
    _value = std::move(value);
    _state = State::LoadedWritable;
}

void LazyRootObject::Attach(IPersistencyStore& owner, const ArchiverRegistry& archivers) {
    _owner = &owner;
    _archivers = &archivers;
}

void LazyRootObject::UpdateFromOldForm(const PersistenceID& id) {
    _persistenceID = id;
    _isOldForm = true;
}

void LazyRootObject::Inspect(const std::function<void(Serialization::ITypeValue&)>& look) const {
    Serialization::SerializationContext context;
    Reader reader(context, _savedData);
    look(*Serialization::ValueTree::Read(reader));
}

const Value& LazyRootObject::GetOrLoadValue(PersistentLoadOp loadOp) {
    if (!IsLoaded()) Load(loadOp);
    if (!IsReadOnlyOp(loadOp)) {
        _state = State::LoadedWritable;
        if (Has(loadOp, PersistentLoadOp::DiscardSaveData)) _savedData = Array<uint8_t>();
    }
    return _value;
}

void LazyRootObject::Load(PersistentLoadOp loadOp) {
    if (_state == State::Loading)
        throw InvalidOperationException(Format("'{0}' is requested while it is being loaded.", _persistenceID));
    _state = State::Loading;
    try {
        try {
            if (Has(loadOp, PersistentLoadOp::DirectLoad))
                Read(true);
            else
                ReadAnyVersion();
        } catch (const std::exception&) {
            if (!TryRecover()) throw;
        }
        _state = State::LoadedReadOnly;
    } catch (const std::exception&) {
        _context.reset();
        _refs = {};
        _state = State::NotLoaded;
        QzLogger::LogError(LazyPersistencyStore::LogChannel, "Loading exception for '{0}':\n{1}", _persistenceID,
                           MessageOf(std::current_exception()));
        throw;
    }
}

void LazyRootObject::Read(bool isDirect) {
    Context().directLoad = isDirect;
    Reader reader(Context(), _savedData);
    FinishReading(reader, reader.Deserialize<Value>());
}

// Reads the data directly if this build has written it, because that takes half the time. Other data contains the
// versions of its types and is converted.
void LazyRootObject::ReadAnyVersion() {
    try {
        return Read(true);
    } catch (const std::exception&) {
        _context.reset();
        _refs = {};
    }
    Read(false);
}

bool LazyRootObject::TryRecover() {
    _context.reset();
    try {
        Reader reader(Context(), _savedData);
        Value value;
        if (!_archivers->GetArchiver(ValueType()).TryRecover(reader, value)) return false;
        FinishReading(reader, std::move(value));
        return true;
    } catch (const std::exception&) {
        return false; // the original exception is more informative
    }
}

void LazyRootObject::FinishReading(Reader& reader, Value value) {
    const Type& wanted = ValueType();
    if (!value.IsEmpty() && &wanted != &TypeOf<Object>() && !value.GetType().IsA(wanted))
        RaiseWrongType(value.GetType(), wanted);
    if (!_isOldForm) _refs.Read(reader);
    reader.Close();
    _value = std::move(value);
}

Serialization::SerializationContext& LazyRootObject::Context() {
    if (!_context) _context = _archivers->GetArchiver(ValueType()).CreateContext(*_owner);
    return *_context;
}

Ref<Object> LazyRootObject::RootObject() const {
    return !_value.IsEmpty() && _value.GetType().IsHeldByRef() ? _value.As<Ref<Object>>() : nullptr;
}

int32_t LazyRootObject::GetOrCreateRefEntryIndex(const WeakRef<Object>& target) {
    if (const int32_t known = _refs.IndexOf(target); known >= 0) return known;
    _state = State::LoadedWritable;
    return _refs.Add(target);
}

void LazyRootObject::BeginFlush() { _writer.reset(); } // a failed flush may leave a writer behind

bool LazyRootObject::FlushRoot() {
    if (_state != State::LoadedWritable || _writer) return false;
    auto writer = std::make_unique<Writer>(Context());
    writer->Serialize(_value);
    _writer = std::move(writer);
    return true;
}

void LazyRootObject::FlushReferences() {
    if (!_writer) return;
    _refs.Write(*_writer);
    const std::span<const uint8_t> bytes = _writer->Bytes();
    _savedData.assign(bytes.begin(), bytes.end());
    _writer.reset();
}

} // namespace Qz::DeferredSim
