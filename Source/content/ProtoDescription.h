#pragma once
// A content class describes its fields once, in its .cpp file. This description is used to read, store and check the
// content, and to make it known to expressions.
//
//     QZ_CONTENT(ProtoCheatResource, Category("cheat_resources"), QZ_KEY(Resource, "resource").Required(),
//             QZ_KEY(Quantity, "quantity"))
//
//     QZ_CONTENT_PART(BetTier, QZ_KEY(Chips, "chips"))                 // a component, which is written inside others
//
// A class that has more to describe than keys defines the function itself:
//
//     void ProtoCheatResource::Describe(DescriptionOf<ProtoCheatResource>& type) {
//         ProtoDescription b(type);
//         b.Category("cheat_resources");
//         QZ_KEY(Resource, "resource").Required();
//     }
//
// A key that is missing, or can't be read, leaves the field as the constructor made it. JsonReaders.h lists the types
// that fields can have. A field that is stored but not read from JSON is a Field(…) marked as SerializedField.
// Expressions see fields that don't begin with an underscore, and properties: b.Property("Rewards",
// &ProtoQuest::Rewards).
//
// The errors of an object are reported in the order of its keys, when Validate() calls its base. Nothing else depends
// on that order.
//
// If the base isn't ProtoObject or ProtoComponent itself, name it: Category("daub_quests").Base<ProtoQuest>().
#include "content/ProtoCollection.h"
#include "content/ProtoMarkers.h"
#include "content/ProtoObject.h"
#include "serialization/Markup.h"

namespace Qz::DeferredSim {

// Marks a field that is read from JSON.
struct ProtoKey {
    std::string name;
    bool isRequired = false, isPositive = false, isResolved = false, isValidated = false, isTranslated = false,
         isNotNegative = false;
    std::string whenMissing, upTo;

    // A missing value is an error: "Value for 'resource' must be defined.", or `error`. References must lead to
    // content, too.
    ProtoKey& Required(std::string error = {}) {
        isRequired = true;
        whenMissing = std::move(error);
        return *this;
    }
    // The number must be greater than 0: "Value for 'max_players' must be > 0." Time spans are checked, too, and
    // expressions that are just a number; the results of other expressions are known only in the game.
    ProtoKey& Positive() {
        isPositive = true;
        return *this;
    }
    ProtoKey& NotNegative() {
        isNotNegative = true;
        return *this;
    }
    // The number mustn't be larger than that of the given key: "Value for 'min_value' must be <= 'max_value'."
    ProtoKey& UpTo(std::string key) {
        upTo = std::move(key);
        return *this;
    }
    // The reference, or each of several, must lead to content unless it is null.
    ProtoKey& Resolved() {
        isResolved = true;
        return *this;
    }
    // The component, or each of several, is validated, too, before this object.
    ProtoKey& Validated() {
        isValidated = true;
        return *this;
    }
    // Players read this text, or each of several. It is added to the text table, and code that shows it must call
    // Translated(…).
    ProtoKey& Translated() {
        isTranslated = true;
        return *this;
    }
};

// The part of a description that doesn't depend on the class. It isn't a template, so that the many content classes
// compile quickly.
class AnyProtoDescription : public TypeDescription {
public:
    ProtoKey& Key(std::string fieldName, const Storage& storage, ptrdiff_t offset, std::string key);

    // Say where the source files have the content of this class: see ProtoMarkers.h.
    AnyProtoDescription& CustomCollection(std::string name);
    AnyProtoDescription& Instance(std::string name) { return Instance({}, std::move(name)); }
    AnyProtoDescription& Instance(std::string category, std::string name);
    AnyProtoDescription& GeneratedFrom(std::string path);
    AnyProtoDescription& Ignored();

    AnyProtoDescription(const TypeDescription& type, const Type& base, Ref<Object> (*make)());

protected:
    ProtoMarkers& Markers();
};

template<class T> class ProtoDescription : public AnyProtoDescription {
public:
    using Self = T;

    explicit ProtoDescription(DescriptionOf<T>& type) : AnyProtoDescription(type, FindBase(), FindFactory()) {}

    ProtoDescription& Category(std::string name) { return AddCategory(Markers().categories, std::move(name)); }
    ProtoDescription& Alias(std::string name) { return AddCategory(Markers().aliases, std::move(name)); }

private:
    static const Type& FindBase() {
        return std::is_base_of_v<ProtoObject, T> ? TypeOf<ProtoObject>() : TypeOf<ProtoComponent>();
    }
    static auto FindFactory() -> Ref<Object> (*)() {
        if constexpr (requires { T(); })
            return &NewObject<T>;
        else
            return nullptr;
    }
    ProtoDescription& AddCategory(std::vector<std::string>& names, std::string name) {
        Markers().collection = &TypeOf<ProtoCollection<T>>();
        names.push_back(std::move(name));
        return *this;
    }
};

// Describes a class that is `base` for one context only: ProtoRequirement<IShopContext> is an AnyProtoRequirement whose
// expressions see an IShopContext.
//
//     static void Describe(DescriptionOf<ProtoRequirement>& type) {
//         DescribeFor(type, TypeOf<TContext>(), TypeOf<AnyProtoRequirement>(), &NewObject<ProtoRequirement>);
//     }
void DescribeFor(TypeDescription& type, const Type& context, const Type& base, Ref<Object> (*make)());

} // namespace Qz::DeferredSim

#define QZ_CONTENT(TYPE, PLACE, ...)                                                                                   \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        ::Qz::DeferredSim::ProtoDescription b(type);                                                                   \
        b.PLACE __VA_OPT__(, __VA_ARGS__);                                                                             \
    }
#define QZ_CONTENT_PART(TYPE, ...)                                                                                     \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        ::Qz::DeferredSim::ProtoDescription b(type);                                                                   \
        __VA_ARGS__;                                                                                                   \
    }
#define QZ_KEY(FIELD, NAME)                                                                                            \
    b.Key(#FIELD, ::Qz::StorageOf<decltype(decltype(b)::Self::FIELD)>::cStorage,                                       \
          __builtin_bit_cast(ptrdiff_t, &decltype(b)::Self::FIELD), NAME)
