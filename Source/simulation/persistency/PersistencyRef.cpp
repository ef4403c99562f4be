#include "simulation/persistency/PersistencyRef.h"

#include "core/hashing/FNVHasher.h"
#include "serialization/Markup.h"
#include "serialization/binary/Writer.h"

namespace Qz::DeferredSim {

using Serialization::SerializedField;
using Serialization::TypeHandler;
using Serialization::TypeVersionInfo;
using Serialization::Writer;

AnyPersistencyRef::AnyPersistencyRef(const Ref<Object>& target) : _target(target) {
    if (target) _pid = target.Cast<IPersistencyIdentifiable>()->PersistenceID();
}

void AnyPersistencyRef::Describe(TypeDescription& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("_refID", &AnyPersistencyRef::_refID).Mark(SerializedField());
    type.Field("PID", &AnyPersistencyRef::_pid).Mark(SerializedField());
}

int32_t AnyPersistencyRef::GetHashCode() const { return Core::Hashing::HashingUtils::Combine(_pid, _refID); }

Ref<Object> AnyPersistencyRef::Find(PersistentLoadOp loadOp) const {
    if (!_target.IsEmpty()) return _target.Lock();
    const Ref<IPersistencyStore> store = _store.Lock();
    return store ? store->GetRefTarget(_pid, _refID, loadOp) : nullptr;
}

void AnyPersistencyRef::Write(Writer& writer, IPersistencyStore& store) const {
    const std::optional<int64_t> refID = _target.IsEmpty() ? _refID : store.CreateRefID(_pid, _target);
    if (refID) store.RecordRef(_pid, *refID);
    writer.Write<int64_t>(refID.value_or(0));
    writer.SerializeValue(refID ? _pid : PersistenceID());
}

bool TryRegisterHandlers(TypeHandler::Cache& handlerCache, IPersistencyStore& store) {
    TypeHandler* handler = handlerCache.TryGetHandler(TypeOf<PersistencyRef<Param<0>>>());
    if (!handler) return false;
    handler->hooks.postDeserialize = [&store](const Place& place) {
        static_cast<AnyPersistencyRef*>(place.Address())->Bind(store);
    };
    handler->hooks.write = [&store](const TypeVersionInfo&, Writer& writer, const ValueView& value) {
        static_cast<const AnyPersistencyRef*>(value.Address())->Write(writer, store);
    };
    return true;
}

} // namespace Qz::DeferredSim
