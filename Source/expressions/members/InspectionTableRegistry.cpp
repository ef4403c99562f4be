#include "expressions/members/InspectionTableRegistry.h"

#include "core/logging/QzLogger.h"
#include "expressions/nodes/ContextExpressions.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Types.h"
#include "serialization/Markup.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Express {

using namespace Serialization;

using Core::QzLogger;

namespace {

std::vector<std::string> SplitPath(std::string_view path) {
    const std::vector<std::string_view> names = Split(path, '.');
    return {names.begin(), names.end()};
}

// Whether the paths are equal, or one is a prefix of the other.
bool Collide(const std::vector<std::string>& a, const std::vector<std::string>& b) {
    if (a.empty() || b.empty()) return false;
    return std::equal(a.begin(), a.begin() + static_cast<ptrdiff_t>(std::min(a.size(), b.size())), b.begin());
}

} // namespace

Ref<Expression> ConfiguredContext::CreateRoot(bool isStatic) const {
    if (isStatic) return New<StaticContextExpression>(type);
    return hasInstance ? Ref<Expression>(New<GlobalContextExpression>(type)) : nullptr;
}
Ref<Expression> ConfiguredContext::CreateRoot() const { return CreateRoot(!hasInstance); }

InspectionTableRegistry::InspectionTableRegistry(Ref<IContextResolver> contextResolver, Configs globalContexts)
    : _contextResolver(std::move(contextResolver)) {
    InitGlobalContexts(_contextResolver, globalContexts);
}

void InspectionTableRegistry::Describe(DescriptionOf<InspectionTableRegistry>& type) {
    type.Mark(SerializedType());
    type.Constructor<>();
    type.Field("_inspectionTables", &InspectionTableRegistry::_inspectionTables).Mark(SerializedField());
    type.Field("_contextTypes", &InspectionTableRegistry::_contextTypes).Mark(SerializedField());
}

void InspectionTableRegistry::InitGlobalContexts(const Ref<IContextResolver>& contextResolver, Configs globalContexts) {
    if (!_contextResolver) _contextResolver = contextResolver;
    _globalContexts.clear();
    for (const Ref<Core::Config::QzConfig>& config : globalContexts) AddGlobalContext(*config);
}

void InspectionTableRegistry::AddGlobalContext(const Core::Config::QzConfig& config) {
    const auto typeName = config.GetValue<std::string>("type");
    if (typeName.empty()) return QzLogger::LogWarning(LOG_CHANNEL, "global context is null or empty");
    const Type* type = Types::Find(typeName.substr(0, typeName.find(", "))); // omits the library's name, if any
    if (!type) return QzLogger::LogError(LOG_CHANNEL, "global context type '{0}' is invalid", typeName);
    for (const ConfiguredContext& other : _globalContexts)
        if (other.type == type)
            return QzLogger::LogError(LOG_CHANNEL, "global context type '{0}' is listed multiple times", typeName);

    ConfiguredContext context{type, _contextResolver->CanCreateInstance(type), SplitPath(type->FullName())};
    const auto quickPath = config.GetValue<std::string>("quickPath", std::string(type->Name()));
    context.isPathOptional = quickPath.empty();
    if (!context.isPathOptional && quickPath != type->FullName()) context.quickPath = SplitPath(quickPath);
    for (const auto* path : {&context.fullPath, &context.quickPath})
        for (const ConfiguredContext& known : _globalContexts)
            for (const auto* other : {&known.fullPath, &known.quickPath})
                if (Collide(*path, *other))
                    QzLogger::LogError(LOG_CHANNEL, "global context path collision on '{0}'",
                                       Join(path->size() < other->size() ? *path : *other, "."));
    _globalContexts.push_back(std::move(context));
}

Value InspectionTableRegistry::CreateContextInstance(const Type& type) const {
    if (!_contextResolver)
        throw InvalidOperationException("unable to create global context instances without a valid context resolver");
    Value instance = _contextResolver->CreateInstance(&type);
    if (instance.IsEmpty())
        throw InvalidOperationException("unable to create global context for type '" + type.FullName() + "'");
    return instance;
}

InspectionTable& InspectionTableRegistry::GetOrCreateTable(const Type& type) {
    Ref<InspectionTable>& table = _inspectionTables[TypeRegistry::IdOf(type)];
    if (!table) table = New<InspectionTable>(TypeRegistry::IdOf(type));
    return *table;
}

const InspectionTable* InspectionTableRegistry::TryGetTable(const Type& type) const {
    const Ref<InspectionTable>* table = _inspectionTables.Find(TypeRegistry::IdOf(type));
    return table ? table->Get() : nullptr;
}

const InspectionTable& InspectionTableRegistry::GetTable(const Type& type) const {
    if (const InspectionTable* table = TryGetTable(type)) return *table;
    throw KeyNotFoundException("type of " + type.FullName() + " not found");
}

int32_t InspectionTableRegistry::GetOrAddContextIndex(const Type& type) {
    const auto known = std::ranges::find(_contextTypes, &type, &SerializedTypeRef::GetType);
    const auto index = static_cast<int32_t>(known - _contextTypes.begin());
    if (known == _contextTypes.end()) _contextTypes.emplace_back(&type);
    return index;
}

const Type& InspectionTableRegistry::ContextAt(int32_t index) const {
    const bool isThere = index >= 0 && static_cast<size_t>(index) < _contextTypes.size();
    const Type* type = isThere ? _contextTypes[static_cast<size_t>(index)].GetType() : nullptr;
    if (!type) throw InvalidOperationException("An expression is for objects of a type that the program doesn't know.");
    return *type;
}

void InspectionTableRegistry::PrepareToSerialize() {
    _inspectionTables.RemoveWhere([](const auto& entry) { return entry.second->Count() == 0; });
}

} // namespace Qz::Express
