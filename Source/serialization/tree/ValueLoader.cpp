#include "serialization/tree/ValueLoader.h"

#include "core/logging/QzLogger.h"
#include "serialization/binary/CreateObject.h"
#include "serialization/binary/LoadObject.h"
#include "serialization/binary/Nesting.h"
#include "serialization/tree/CurrentForm.h"
#include "serialization/tree/StoredForms.h"
#include "serialization/versions/Held.h"

namespace Qz::Serialization {

using Core::QzLogger;

// One level of nested values during a load. Unless Complete() is called, everything that was loaded at this level is
// rolled back. The outermost level calls the hooks for the whole load.
class ValueLoader::NestingLevel {
public:
    explicit NestingLevel(ValueTree& tree) : _tree(tree), _before(tree.GetProgress()) {
        if (tree._depth == 0) _kept = tree.weak_from_this().lock();
        CheckNestingDepth(tree._depth);
        ++tree._depth;
    }
    ~NestingLevel() {
        if (!_isDone) _tree.RollBackTo(_before); // prevents references to unfinished values
        if (--_tree._depth == 0) _tree.ReleaseLoadedValues();
    }
    NestingLevel(const NestingLevel&) = delete;
    void Complete() {
        if (_tree._depth == 1) _tree.CallHooks();
        _isDone = true;
    }

private:
    std::shared_ptr<ValueTree> _kept; // keeps the tree alive if the load releases its last owner
    ValueTree& _tree;
    ValueTree::Progress _before;
    bool _isDone = false;
};

// Marks a value as being loaded. Throws if it is already marked, because the value then depends on itself.
class ValueLoader::LoadingMark {
public:
    explicit LoadingMark(ITypeValue& value) : _value(value) {
        if (value._isLoading) Reader::RaiseInvalidReference(Reader::PositionOf(value._position));
        value._isLoading = true;
    }
    ~LoadingMark() { _value._isLoading = false; }
    LoadingMark(const LoadingMark&) = delete;

private:
    ITypeValue& _value;
};

namespace {

QZ_EXCEPTION(MemberException, SerializationException, "error loading member");

// Adds a value to the exception's "deserialization_stack", the list of values that were being loaded.
void AddToStack(Exception& failure, const std::string& label, const TypeVersionInfo* version) {
    std::string& stack = failure.Data()["deserialization_stack"];
    if (!stack.empty()) stack += " in ";
    if (!label.empty()) stack += label + ' ';
    stack += '<' + (version ? version->VersionName() : "unknown type") + ">\n";
}

// Throws an exception that names the outermost member and has the innermost exception as its cause. Must be called
// while `failure` is being handled. Version exceptions are rethrown unchanged, because callers handle them by
// discarding outdated records.
[[noreturn]] void RaiseMemberFailure(Exception& failure, const std::string& name) {
    if (dynamic_cast<const SerializedVersionNotFoundException*>(&failure) ||
        dynamic_cast<const SerializedVersionNotCurrentException*>(&failure))
        throw;
    const auto* inner = dynamic_cast<const MemberException*>(&failure);
    MemberException outer("error loading member " + name, inner ? inner->Cause() : std::current_exception());
    if (!inner) QzLogger::LogWarning("Serialization", "{0}\n{1}", outer.Message(), outer.Cause());
    outer.Data() = inner ? std::move(failure.Data()) : failure.Data();
    throw outer;
}

[[noreturn]] void RaiseNoConstructor(const TypeVersionInfo& version) {
    throw SerializationException("no valid constructor for type " + version.fullName);
}
[[noreturn]] void RaiseOutdated(const TypeVersionInfo& version) {
    throw SerializationException("type " + version.fullName + " can no longer be deserialized");
}

} // namespace

// Iterates over the items of a value. Nodes that aren't in the tree yet are only created temporarily.
class ValueLoader::Items {
public:
    explicit Items(ITypeValue& value) : _value(value) {
        if (value._kind == NodeKind::Stored && !value._parts) _data = value._data;
    }

    int32_t ReadElementCount() { return _data ? ReadCount(*_data, _value.SerializedType()) : _value.ElementCount(); }
    // Loads the next item into `place`. Returns false if the item is a member that was never set.
    bool LoadNext(const Step& step, void* place) {
        if (_data && IsPlain(step)) {
            ++_next;
            ReadPlain(*_data, step, place);
            return true;
        }
        ITypeValue* item = Next();
        if (!item) return false;
        item->LoadInto(*step.storage, place, step.keepsObject);
        Drop(*item);
        return true;
    }
    ITypeValue* Next() {
        const int32_t index = _next++;
        if (!_data) return _value.FindItem(index);
        return &_value._tree->ReadItem(*_data, _value.VersionOfItem(static_cast<size_t>(index)));
    }

    void Drop(ITypeValue& item) {
        if (_data) _value._tree->Drop(item);
    }

private:
    ITypeValue& _value;
    std::optional<Reader> _data;
    int32_t _next = 0;
};

// Converts the value to the current version of its type, or of the type that has replaced it.
ITypeValue& ValueLoader::ToCurrent(ITypeValue& value) {
    if (value._resolved) return *value._resolved;
    if (value.SerializedType().IsCurrent()) return *(value._resolved = &value);
    const LoadingMark mark(value);
    ITypeValue* current = CurrentForm(value);
    if (!current) RaiseOutdated(value.SerializedType());
    return *(value._resolved = &current->Reference());
}

// Returns the value if it doesn't have to be created: null, a number, a string or an existing object.
std::optional<Value> ValueLoader::FindExisting(ITypeValue& value) {
    if (value._isLoaded) return value._value;
    if (Ref<Object> object = value._object.Lock()) return Value(std::move(object));
    const bool isPlain = IsPlain(value.SerializedType());
    if (isPlain ? value.SerializedType().IsCurrent() : value._kind == NodeKind::Leaf) return value._value;
    // A member refers back to the value, but the value can't be created before all its members are loaded. The
    // reference becomes null.
    if (value._isLoading && value._resolved) return Value();
    return {};
}

Value ValueLoader::Load(ITypeValue& given, Object* existing) {
    ITypeValue& value = given.Reference();
    ValueTree& tree = *value._tree;
    if (std::optional<Value> found = FindExisting(value)) {
        // Counts the value again for each reference to it. It exists only once, but code that traverses the loaded data
        // visits it every time.
        if (value._rereadSize > 0) tree._startReader->Stream().rereadSize += value._rereadSize;
        return *std::move(found);
    }
    const size_t before = tree.RereadSize();
    NestingLevel level(tree);
    ITypeValue& current = ToCurrent(value);
    std::optional<Value> loaded = FindExisting(current);
    if (!loaded) loaded = Make(current, existing);
    if (tree._context.limitsReferences) value._rereadSize = tree.RereadSize() - before;
    level.Complete();
    return *std::move(loaded);
}

void ValueLoader::LoadInto(ITypeValue& given, const Storage& storage, void* place, bool keepsObject) {
    ITypeValue& value = given.Reference();
    const bool hasParts = value._kind != NodeKind::Leaf && !IsPlain(value.SerializedType());
    if (hasParts && storage.hold == Hold::InPlace) {
        NestingLevel level(*value._tree);
        ITypeValue& current = ToCurrent(value);
        if (current._kind != NodeKind::Leaf && current.SerializedType().type == storage.type) {
            Fill(current, place);
            return level.Complete();
        }
    }
    const Value loaded = Load(value, keepsObject ? storage.ref->target(place) : nullptr);
    if (!loaded.IsEmpty() || storage.hold != Hold::InPlace) return storage.write(place, loaded);
    if (!storage.elements && storage.type != &TypeOf<std::string>())
        throw SerializationException("cannot assign null to non-nullable value type " + storage.type->FullName());
    Held nothing(storage);
    storage.assign(place, nothing.Address());
}

Value ValueLoader::Make(ITypeValue& value, Object* existing) {
    const TypeVersionInfo& version = value.SerializedType();
    if (IsOptional(version)) {
        Items items(value);
        ITypeValue* content = items.Next();
        if (!content) return {};
        Value loaded = Load(*content);
        items.Drop(*content);
        return loaded;
    }
    if (!version.type || !version.IsCurrent()) RaiseOutdated(version);
    if (version.type->IsHeldByRef()) return MakeObject(value, existing);
    Held held(*version.type->ValueStorage());
    Fill(value, held.Address());
    value._tree->SetLoadedValue(value, held.Read());
    return value._value;
}

Value ValueLoader::MakeObject(ITypeValue& value, Object* existing) {
    const TypeVersionInfo& version = value.SerializedType();
    ValueTree& tree = *value._tree;
    const TypeHooks* hooks = tree._context.HooksOf(*version.record);
    if (hooks && hooks->postDeserializeRoot) tree._rootCalls.push_back({&value, hooks});

    if (hooks && (hooks->loadNode || hooks->load)) {
        const LoadingMark mark(value);
        Value made = hooks->loadNode ? hooks->loadNode(value) : hooks->load(ReadParts(value));
        if (!made.As<Ref<Object>>()) RaiseNoConstructor(version);
        tree.SetLoadedValue(value, std::move(made));
    } else {
        if (existing && &existing->GetType() != version.type)
            throw SerializationException("unable to use load object of type " + existing->GetType().FullName() +
                                         " to deserialize type " + version.type->FullName());
        const Ref<Object> made = existing ? RefTo(existing) : CreateObject(version, hooks);
        tree.SetLoadedValue(value, Value(made)); // set first, because the members may refer to the object
        FillMembers(value, made.Get());
    }
    if (hooks && hooks->postDeserialize) hooks->postDeserialize(Place(*value._value.As<Ref<Object>>()));
    if (hooks && hooks->postDeserializeStream) tree._streamCalls.push_back({&value, hooks});
    return value._value;
}

// Loads the value into a place of the same type.
void ValueLoader::Fill(ITypeValue& value, void* place) {
    const TypeVersionInfo& version = value.SerializedType();
    const Storage& storage = *version.type->ValueStorage();
    const TypeHooks* hooks = value._tree->_context.HooksOf(*version.record);
    value._isExposed = hooks && hooks->loadNode;
    if (value._isExposed)
        storage.write(place, hooks->loadNode(value));
    else if (version.isCollection)
        FillElements(value, place);
    else if (hooks && hooks->load)
        storage.write(place, hooks->load(ReadParts(value)));
    else
        FillMembers(value, place);
    if (hooks && hooks->postDeserialize) hooks->postDeserialize(Place(*version.type, place));
}

void ValueLoader::FillMembers(ITypeValue& value, void* instance) {
    const TypeVersionInfo& version = value.SerializedType();
    Items items(value);
    for (size_t i = 0; i < version.steps.size(); ++i) {
        const Step& step = version.steps[i];
        try {
            if (step.wire != Wire::Property) {
                items.LoadNext(step, static_cast<uint8_t*>(instance) + step.offset);
                continue;
            }
            const Place place(*step.property->declaringType, instance);
            Held held(*step.storage);
            if (step.content->keepsObject) step.storage->write(held.Address(), step.property->Read(place));
            if (items.LoadNext(*step.content, held.Address())) step.property->Write(place, held.Read());
        } catch (Exception& failure) {
            AddToStack(failure, version.members[i].name, version.members[i].version);
            RaiseMemberFailure(failure, version.members[i].name);
        }
    }
}

void ValueLoader::FillElements(ITypeValue& value, void* collection) {
    const TypeVersionInfo& version = value.SerializedType();
    const ElementAccess& access = *version.whole.storage->elements;
    access.clear(collection);
    Items items(value);
    const int32_t count = items.ReadElementCount();
    // An attacker could slow down every lookup with keys whose hashes collide.
    static constexpr int32_t cMaxUntrustedKeys = 1000;
    if (count > cMaxUntrustedKeys && !access.first && value._tree->_context.limitsReferences)
        throw SerializationException("a dictionary or set has too many keys");
    int32_t index = 0;
    try {
        for (; index < count; ++index) {
            Held element(*access.element);
            if (!access.value) {
                items.LoadNext(version.steps[0], element.Address());
                access.add(collection, element.Address(), nullptr);
                continue;
            }
            ITypeValue& item = *items.Next();
            ITypeValue& pair = ToCurrent(item.Reference());
            if (&pair.SerializedType() != version.element)
                throw SerializationException("invalid cast: unable to assign type " + version.element->fullName +
                                             " from type " + pair.SerializedType().fullName);
            Items parts(pair);
            Held mapped(*access.value);
            parts.LoadNext(version.steps[0], element.Address());
            // Keys from an older build can become equal, because removed enumerators become the default one. The first
            // entry is kept.
            if (value._kind == NodeKind::Made && access.find(collection, element.Address())) continue;
            parts.LoadNext(version.steps[1], mapped.Address());
            access.add(collection, element.Address(), mapped.Address());
            items.Drop(item);
        }
    } catch (Exception& failure) {
        AddToStack(failure, '[' + std::to_string(index) + ']', version.element);
        RaiseMemberFailure(failure, "");
    }
}

LoadObject ValueLoader::ReadParts(ITypeValue& value) {
    const TypeVersionInfo& version = value.SerializedType();
    std::vector<Value> parts;
    parts.reserve(version.steps.size());
    Items items(value);
    for (const Step& step : version.steps) {
        Held held(*step.storage);
        items.LoadNext(step.wire == Wire::Property ? *step.content : step, held.Address());
        parts.push_back(held.Read());
    }
    return {version, std::move(parts)};
}

Value ValueLoader::LoadRoot(ITypeValue& root, int32_t header) {
    const TypeVersionInfo& version = root.SerializedType();
    const std::string label = header < -1 ? "Reference " + std::to_string(header) + ':' : "";
    try {
        return Load(root);
    } catch (Exception& failure) {
        AddToStack(failure, label, &version);
        const auto* inner = dynamic_cast<const MemberException*>(&failure);
        if (!inner) throw;
        SerializationException outer("failed to deserialize type " + version.fullName + ", header " + label +
                                         ", _position: " + std::to_string(root.PositionInStream()),
                                     inner->Cause());
        outer.Data() = std::move(failure.Data());
        QzLogger::LogError("Serialization", "{0}\n{1}", outer.Message(), outer.Data()["deserialization_stack"]);
        throw outer;
    }
}

Value ITypeValue::GetValue() { return ValueLoader::Load(*this); }

void ITypeValue::LoadInto(const Storage& storage, void* place, bool keepsObject) {
    ValueLoader::LoadInto(*this, storage, place, keepsObject);
}

} // namespace Qz::Serialization
