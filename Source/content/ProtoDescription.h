#pragma once
// A content class describes its fields once, in its .cpp file. The description is used to read, store and validate the
// content, and to make it available to expressions.
//
//     QZ_CONTENT(ProtoCheatResource, Category("cheat_resources"), QZ_KEY(Resource, "resource").Required(),
//             QZ_KEY(Quantity, "quantity"))
//
//     QZ_CONTENT_PART(BetTier, QZ_KEY(Chips, "chips"))                 // a component, defined inside other content
//
// A class whose description needs more than keys defines the function itself:
//
//     void ProtoCheatResource::Describe(DescriptionOf<ProtoCheatResource>& type) {
//         ProtoDescription b(type);
//         b.Category("cheat_resources");
//         QZ_KEY(Resource, "resource").Required();
//     }
//
// If a key is missing or can't be read, the field keeps the value from the constructor, except that a list that can't
// be read is cleared. JsonReaders.h lists the types that fields can have. A field that is stored but not read from JSON
// is declared with Field(…) and marked as SerializedField. Expressions can use fields whose names don't begin with an
// underscore, and properties: b.Property("Rewards", &ProtoQuest::Rewards).
//
// The base class's Validate() reports errors in the order of the keys. Nothing else depends on that order.
//
// A class that doesn't derive directly from ProtoObject or ProtoComponent must name its base:
// Category("daub_quests").Base<ProtoQuest>().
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
    std::string missingError, maxKey;

    // Makes a missing value an error, with the message `error` or "Value for 'resource' must be defined." by default.
    // References must also refer to existing content.
    ProtoKey& Required(std::string error = {}) {
        isRequired = true;
        missingError = std::move(error);
        return *this;
    }
    // Requires a number or time span greater than 0: "Value for 'max_players' must be > 0." Expressions are only
    // checked if they are literals, because other results aren't known before the game runs.
    ProtoKey& Positive() {
        isPositive = true;
        return *this;
    }
    ProtoKey& NotNegative() {
        isNotNegative = true;
        return *this;
    }
    // Requires a number that isn't greater than the value of `key`: "Value for 'min_value' must be <= 'max_value'."
    ProtoKey& UpTo(std::string key) {
        maxKey = std::move(key);
        return *this;
    }
    // Requires that all references in the field are null or refer to existing content.
    ProtoKey& Resolved() {
        isResolved = true;
        return *this;
    }
    // Also validates the components in the field, before this object.
    ProtoKey& Validated() {
        isValidated = true;
        return *this;
    }
    // Marks text that is shown to players. The text is added to the text table, and code that shows it must call
    // Translated(…).
    ProtoKey& Translated() {
        isTranslated = true;
        return *this;
    }
};

// The part of ProtoDescription<T> that doesn't depend on T. It isn't a template, so that the many content classes
// compile quickly.
class AnyProtoDescription : public TypeDescription {
public:
    ProtoKey& Key(std::string fieldName, const Storage& storage, ptrdiff_t offset, std::string key);

    // Specify where the source files define content of this class: see ProtoMarkers.h.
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

// Describes a class that specializes `base` for one context. For example, ProtoRequirement<IShopContext> is an
// AnyProtoRequirement whose expressions are evaluated for an IShopContext.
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
