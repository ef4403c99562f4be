#include "expressions/nodes/IndexExpression.h"

#include "core/helpers/UntypedData.h"
#include "expressions/Conversions.h"
#include "expressions/members/MemberPath.h"
#include "expressions/nodes/ArrayExpression.h"
#include "expressions/nodes/CastOperator.h"
#include "serialization/Markup.h"

namespace Qz::Express {

using namespace Serialization;

using enum IndexExpressionType;

QZ_ENUMERATION(IndexExpressionType, IndexArray, IndexDictionary, IndexList, IndexMethod)

void IndexExpression::Describe(DescriptionOf<IndexExpression>& type) {
    type.Base<Expression>().Mark(SerializedType());
    type.Constructor<>();
    type.Field("_root", &IndexExpression::_root).Mark(SerializedField());
    type.Field("_key", &IndexExpression::_key).Mark(SerializedField());
    type.Field("_nullConditional", &IndexExpression::_nullConditional).Mark(SerializedField());
    type.Field("_type", &IndexExpression::_type).Mark(SerializedField());
}

namespace {

struct Kind {
    IndexExpressionType type;
    std::string_view name;
};

// Returns the address of the key's value, or null. If the dictionary stores its keys in another form, such as a Ref,
// the key is converted first.
const void* FindValue(const ElementAccess& elements, const ValueView& dictionary, const ValueView& key) {
    const Storage& keyStorage = *elements.element;
    if (keyStorage.hold == Hold::InPlace) return elements.find(dictionary.Address(), key.Address());
    alignas(16) std::byte storedKey[sizeof(Value) + 16];
    if (keyStorage.size > sizeof storedKey)
        throw NotSupportedException(keyStorage.type->FullName() + " is too large a key.");
    keyStorage.construct(storedKey);
    const std::unique_ptr<void, void (*)(void*) noexcept> destroyer(storedKey, keyStorage.destroy);
    keyStorage.write(storedKey, Value(key));
    return elements.find(dictionary.Address(), storedKey);
}

std::optional<Kind> KindOf(const Type& type) {
    if (&type == &TypeOf<JsonArray>()) return Kind{IndexList, "List"};
    if (&type == &TypeOf<JsonObject>()) return Kind{IndexDictionary, "Dictionary"};
    const Storage* storage = type.ValueStorage();
    if (!storage || !storage->elements) return {};
    if (storage->elements->value) return Kind{IndexDictionary, "Dictionary"};
    if (type.Kind() == TypeKind::Array) return Kind{IndexArray, "Array"};
    if (storage->resize) return Kind{IndexList, "List"};
    return {};
}

// Returns the bit at an index. Iterates over the bits, because they have no addresses.
bool ReadBit(const ElementAccess& elements, const void* bits, int32_t index) {
    struct Walk {
        int32_t left;
        bool bit;
    } walk{index, false};
    elements.walk(bits, &walk, [](void* context, const void* element, const void*) {
        Walk& now = *static_cast<Walk*>(context);
        if (now.left-- == 0) now.bit = *static_cast<const bool*>(element);
    });
    return walk.bit;
}

} // namespace

Ref<Expression> IndexExpression::CompileOffline(ExpressionCompilationContext& compilation, const Type* expectedType) {
    CompileChild(_root, compilation);
    CompileChild(_key, compilation);
    if (!_root || !_key || !_root->ResultType() || !_key->ResultType()) return RefTo(this);
    return TryDetermineType(&compilation.Diagnostics) ? CheckResultType(compilation, expectedType)
                                                      : RefTo<Expression>(this);
}

void IndexExpression::Bind(Binding& binding) {
    _root->CompileRuntime(binding);
    _key->CompileRuntime(binding);
    if (!_root->ResultType() || !_key->ResultType() || !TryDetermineType(nullptr)) _resultType = nullptr;
}

bool IndexExpression::TryDetermineType(Diagnostics* diagnostics) {
    const Type& type = *_root->ResultType();
    const Type& key = *_key->ResultType();
    _element = nullptr;
    _indexer = nullptr;

    const std::optional<Kind> kind = KindOf(type);
    _type = kind ? kind->type : IndexMethod;
    if (!kind) {
        _indexer = FindIndexer(type, key);
        if (!_indexer) {
            if (diagnostics) diagnostics->LogError("Index used on incorrect type: {0}", type);
            return false;
        }
        _element = _indexer->getter.result;
        ConvertKey(*_indexer->getter.parameters[0].storage->type);
    } else if (kind->type == IndexDictionary) {
        const ElementAccess* elements = type.ValueStorage()->elements;
        const Type& wanted = elements ? *elements->element->type : TypeOf<std::string>();
        if (!CanConvertTo(key, wanted) || !ConvertKey(wanted)) {
            if (diagnostics)
                diagnostics->LogError("Dictionary index is wrong type. Expected: {0} but was supplied with: {1}",
                                      wanted, key);
            return false;
        }
        if (elements) _element = elements->value;
    } else {
        const bool isNumber = Core::IsNumericType(key);
        if (!isNumber || !ConvertKey(&key == &TypeOf<int32_t>() ? key : TypeOf<Object>())) {
            if (diagnostics) diagnostics->LogError("{0} index is wrong type: {1}", kind->name, key);
            return false;
        }
        if (const ElementAccess* elements = type.ValueStorage()->elements) _element = elements->element;
    }
    _resultType = _element ? _element->type : &TypeOf<Object>();
    if (const Ref<ArrayExpression> array = _root.As<ArrayExpression>()) _resultType = &array->ElementType();
    _isOptional = _element && _element->hold == Hold::Optional;
    return true;
}

bool IndexExpression::ConvertKey(const Type& type) {
    _convertedKey = CastOperator::TryCast(_key, type);
    return _convertedKey != nullptr;
}

ValueView IndexExpression::EvaluateView(const Context& context, Value& scratch) const {
    if (!_resultType || !_convertedKey) RaiseUnbound(context, {_root.Get(), _key.Get()});
    // The key is evaluated before the root, because methods that the key calls may move the elements.
    const Value key = _convertedKey->Evaluate(context);
    Value rootScratch;
    const ValueView root = _root->EvaluateView(context, rootScratch);
    if (!root.IsEmpty()) {
        const ValueView found = FindElement(root, key, scratch);
        if (rootScratch.IsEmpty() || found.IsEmpty()) return found;
        scratch = Value(found); // a copy, because `found` may be a part of `rootScratch`
        return scratch;
    }
    if (!_nullConditional) RaiseNullReference();
    scratch = _element ? NullConditionalResult(*_element) : Value();
    return scratch;
}

ValueView IndexExpression::FindElement(const ValueView& root, const ValueView& key, Value& scratch) const {
    if (_indexer) {
        Value argument(key);
        const Method& getter = _indexer->getter;
        scratch = getter.call(getter.function, const_cast<void*>(PointerAs(*_indexer->declaringType, root)), &argument);
        return scratch;
    }
    const ElementAccess* elements = root.GetType().ValueStorage()->elements;
    if (_type == IndexDictionary) {
        if (!elements) {
            const JsonValue* value = root.As<JsonObject>().Find(key.As<std::string>());
            return value ? Core::ViewOf(*value) : ValueView();
        }
        const void* value = key.IsEmpty() ? nullptr : FindValue(*elements, root, key);
        return value ? ViewStored(*_element, value, scratch) : ValueView();
    }
    const int32_t index = Core::ConvertTo<int32_t>(key);
    if (!elements) return Core::ViewOf(root.As<JsonArray>()[static_cast<size_t>(index)]);
    if (index < 0 || static_cast<size_t>(index) >= elements->count(root.Address())) throw IndexOutOfRangeException();
    if (!elements->first) {
        scratch = ReadBit(*elements, root.Address(), index);
        return scratch;
    }
    auto* first = static_cast<const std::byte*>(elements->first(const_cast<void*>(root.Address())));
    return ViewStored(*_element, first + static_cast<size_t>(index) * _element->size, scratch);
}

} // namespace Qz::Express
