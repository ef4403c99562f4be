#pragma once
// The names that the expressions of one body of content use: the members of objects, and the global contexts. All
// expressions can use the members and functions of global contexts, whatever object they are evaluated for.
//
//     Ref<InspectionTableRegistry> registry = New<InspectionTableRegistry>(New<ContextResolver>(), configs);
//     … every expression is compiled against it …
//     registry->PrepareToSerialize();                        // it is stored with the content
//     loaded->SetContextResolver(resolver);                  // before the loaded expressions are bound
//
// A global context is configured by the name of its type, and reached by that name, or by its short one:
// {"type": "Qz.Express.GlobalContext.Math"} makes Math.Max(a, b) work. A "quickPath" replaces the short name; if it is
// empty, the members need no name before them.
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
    bool isOpen; // its members can be named without a path

    Ref<Expression> Root() const; // evaluates to its instance, or else to its static members
    Ref<Expression> RootOf(bool isStatic) const;
};

class InspectionTableRegistry : public Object {
public:
    static constexpr std::string_view LOG_CHANNEL = "Expression";
    using Configs = std::span<const Ref<Core::Config::QzConfig>>;

    InspectionTableRegistry() = default;
    InspectionTableRegistry(Ref<IContextResolver> contextResolver, Configs globalContexts);
    static void Describe(DescriptionOf<InspectionTableRegistry>& type);

    // Entries that can't be used are logged and left out. If the registry already has a resolver, it keeps that one.
    void InitGlobalContexts(const Ref<IContextResolver>& contextResolver, Configs globalContexts);
    void SetContextResolver(Ref<IContextResolver> contextResolver) { _contextResolver = std::move(contextResolver); }
    Value CreateContextInstance(const Type& type) const;
    std::span<const ConfiguredContext> GlobalContexts() const noexcept { return _globalContexts; }

    InspectionTable& GetOrCreateTable(const Type& type);
    const InspectionTable* TryGetTable(const Type& type) const;
    const InspectionTable& GetTable(const Type& type) const; // throws if the content knows no such type
    void PrepareToSerialize();                               // drops the tables that no expression needed

    // The types of the contexts of expressions are stored as numbers.
    int32_t IndexOfContext(const Type& type); // added if it is new
    const Type& ContextAt(int32_t index) const;

private:
    void AddGlobalContext(const Core::Config::QzConfig& config);

    Dictionary<int32_t, Ref<InspectionTable>> _inspectionTables; // by type id
    Array<Serialization::SerializedTypeRef> _contextTypes;
    Ref<IContextResolver> _contextResolver;
    std::vector<ConfiguredContext> _globalContexts;
};

} // namespace Qz::Express
