#pragma once
// The names that the expressions in the content can use: members of objects, and global contexts. The members and
// functions of global contexts are available to all expressions, regardless of the object that they are evaluated for.
//
//     Ref<InspectionTableRegistry> registry = New<InspectionTableRegistry>(New<ContextResolver>(), configs);
//     … compile all expressions with this registry …
//     registry->PrepareToSerialize();                        // the registry is stored with the content
//     loaded->SetContextResolver(resolver);                  // before the loaded expressions are bound
//
// A global context is configured by the full name of its type. Expressions can use the full name or the short one:
// {"type": "Qz.Express.GlobalContext.Math"} makes Math.Max(a, b) available. A "quickPath" replaces the short name. If
// it is empty, the members can also be used without a path.
#include "core/config/QzConfig.h"
#include "expressions/members/ContextResolver.h"
#include "expressions/members/InspectionTable.h"
#include "expressions/nodes/Expression.h"
#include "serialization/versions/SerializedTypeRef.h"

#include <span>

namespace Qz::Express {

struct ConfiguredContext {
    const Type* type;
    bool hasInstance;
    std::vector<std::string> fullPath;
    std::vector<std::string> quickPath;
    bool isPathOptional; // its members can be used without a path

    Ref<Expression> CreateRoot() const;              // the instance if there is one, otherwise the static members
    Ref<Expression> CreateRoot(bool isStatic) const; // null if `isStatic` is false and there is no instance
};

class InspectionTableRegistry : public Object {
public:
    static constexpr std::string_view LOG_CHANNEL = "Expression";
    using Configs = std::span<const Ref<Core::Config::QzConfig>>;

    InspectionTableRegistry() = default;
    InspectionTableRegistry(Ref<IContextResolver> contextResolver, Configs globalContexts);
    static void Describe(DescriptionOf<InspectionTableRegistry>& type);

    // Invalid configurations are logged and skipped. If the registry already has a resolver, `contextResolver` is
    // ignored.
    void InitGlobalContexts(const Ref<IContextResolver>& contextResolver, Configs globalContexts);
    void SetContextResolver(Ref<IContextResolver> contextResolver) { _contextResolver = std::move(contextResolver); }
    Value CreateContextInstance(const Type& type) const;
    std::span<const ConfiguredContext> GlobalContexts() const noexcept { return _globalContexts; }

    InspectionTable& GetOrCreateTable(const Type& type);
    const InspectionTable* TryGetTable(const Type& type) const;
    const InspectionTable& GetTable(const Type& type) const; // throws if the type has no table
    void PrepareToSerialize();                               // removes the empty tables

    // Stored expressions refer to the type of their context by index.
    int32_t GetOrAddContextIndex(const Type& type); // adds the type if it is new
    const Type& ContextAt(int32_t index) const;

private:
    void AddGlobalContext(const Core::Config::QzConfig& config);

    Dictionary<int32_t, Ref<InspectionTable>> _inspectionTables; // by type id
    Array<Serialization::SerializedTypeRef> _contextTypes;
    Ref<IContextResolver> _contextResolver;
    std::vector<ConfiguredContext> _globalContexts;
};

} // namespace Qz::Express
