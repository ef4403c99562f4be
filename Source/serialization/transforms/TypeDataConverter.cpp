#include "serialization/transforms/TypeDataConverter.h"

#include "core/logging/QzLogger.h"
#include "serialization/SerializationException.h"
#include "serialization/transforms/VersionTypeData.h"
#include "serialization/tree/StoredForms.h"
#include "serialization/versions/TypeNames.h"

#include <algorithm>
#include <deque>
#include <map>

namespace Qz::Serialization::TypeDataConverter {

namespace {

using Versions = std::vector<const TypeVersionInfo*>;
using Pair = std::pair<const TypeVersionInfo*, const TypeVersionInfo*>;

struct Custom {
    TypeVersionKey source, target;
    CustomTransform run;
};

// Guarded by TypeRegistry::Lock(). The outermost call holds the lock until all transforms that it needs are created.
// After that, transforms never move or change, so they can run without the lock.
struct {
    std::vector<Custom> custom;
    std::map<Pair, VersionTransform> byTypes;
    std::vector<Pair> inProgress;         // transforms under construction, the outermost first
    std::deque<VersionTransform> current; // the transforms to which TypeVersionInfo::toCurrent points
} sKnown;

ValueTransform FindCustom(const TypeVersionInfo& source, const TypeVersionInfo& target) {
    auto names = [](const TypeVersionKey& key, const TypeVersionInfo& version) {
        const TypeVersionInfo& named = version.definition ? *version.definition : version;
        return key.typeID == named.typeID && key.version == named.version;
    };
    for (const Custom& custom : sKnown.custom)
        if (names(custom.source, source) && names(custom.target, target))
            return [&target, run = custom.run](ITypeValue& value) -> ITypeValue& { return run(value, target); };
    return {};
}

std::string Describe(const Pair& pair) {
    const auto& [source, target] = pair;
    return "version " + std::to_string(source->version) + " of type " + source->fullName + " to version " +
           std::to_string(target->version) + " of type " + target->fullName;
}

const TypeVersionInfo& LastOf(const TypeVersionInfo& version) {
    const TypeVersionInfo* last = &version;
    while (last->next) last = last->next;
    return *last;
}

const TypeVersionInfo* FindByName(const std::string& fullName) {
    const TypeRecord* record = TypeRegistry::Find(TypeNames::IdOf(fullName));
    return record ? record->current : nullptr;
}

// Returns the version that this program uses for values of `last`, or null if there is none. `last` must be the newest
// version of its type.
const TypeVersionInfo* FindProgramVersion(const TypeVersionInfo& last) {
    if (last.isGenericParameter || last.isGenericDefinition) return nullptr;
    if (last.isCurrent || last.isBuiltin) return &last;
    if (last.isArray) {
        const TypeVersionInfo* element = FindProgramVersion(LastOf(*last.element));
        return element ? FindByName(element->fullName + "[]") : nullptr;
    }
    if (!last.definition || !last.definition->isCurrent) return nullptr;
    Versions parameters;
    for (const TypeVersionInfo* parameter : last.parameters) {
        parameters.push_back(FindProgramVersion(LastOf(*parameter)));
        if (!parameters.back()) return nullptr;
    }
    return FindByName(TypeRegistry::InstanceName(last.definition->fullName, parameters));
}

ValueTransform Join(ValueTransform first, ValueTransform second) {
    if (!first) return second;
    return [first = std::move(first), second = std::move(second)](ITypeValue& value) -> ITypeValue& {
        return second(first(value));
    };
}

// Returns the transform from the first version of the chain to the last one.
ValueTransform MakeTransform(VersionChain chain) {
    ValueTransform transform;
    size_t start = 0; // start of the part without custom transforms
    auto endPart = [&](size_t end) {
        if (end > start)
            transform = Join(std::move(transform), MakeChainTransform(chain.subspan(start, end - start + 1)));
    };
    for (size_t at = 0; at + 1 < chain.size(); ++at) {
        for (size_t to : {chain.size() - 1, at + 1}) {
            ValueTransform custom = FindCustom(*chain[at], *chain[to]);
            if (!custom) continue;
            endPart(at);
            transform = Join(std::move(transform), std::move(custom));
            start = to;
            break;
        }
        if (start > at + 1) return transform;
        if (start == at + 1 || at + 2 == chain.size() || chain[at + 1]->typeID == chain[start]->typeID) continue;
        throw SerializationException("a custom transform must be provided to support version " +
                                     std::to_string(chain[at]->version) + " of type " + chain[at]->fullName +
                                     " versioning into version " + std::to_string(chain[at + 1]->version) +
                                     " of type " + chain[at + 1]->fullName);
    }
    endPart(chain.size() - 1);
    return transform;
}

// Returns null if the program has no such type. This result isn't cached, because the type may be registered later.
const VersionTransform* MakeCurrentTransform(const TypeVersionInfo& version) {
    std::lock_guard lock(TypeRegistry::Lock());
    if (const VersionTransform* made = version.toCurrent.load(std::memory_order_relaxed)) return made;
    const TypeVersionInfo* current = FindProgramVersion(LastOf(version));
    if (!current) return nullptr;
    Versions chain;
    for (const TypeVersionInfo* each = &version; each->next; each = each->next) chain.push_back(each);
    if (chain.empty()) chain.push_back(&version);
    chain.push_back(current);
    const VersionTransform& made = sKnown.current.emplace_back(VersionTransform{MakeTransform(chain)});
    version.toCurrent.store(&made, std::memory_order_release);
    return &made;
}

bool CanConvert(const TypeVersionInfo& source, const TypeVersionInfo& target) {
    return target.IsAssignableFrom(&source) || FindTransform(source, target);
}

// Returns a transform between an optional type and one that isn't optional.
ValueTransform MakeOptionalTransform(const TypeVersionInfo& source, const TypeVersionInfo& target) {
    const TypeVersionInfo& content = *(IsOptional(target) ? target : source).members[0].version;
    if (IsOptional(source))
        return CanConvert(content, target)
               ? [&target](ITypeValue& value) -> ITypeValue& { return Convert(value.Item(0), target); }
               : ValueTransform();
    return CanConvert(source, content) ? [&target, &content](ITypeValue& value) -> ITypeValue& {
        ITypeValue& made = value.Tree().Make(target);
        made.SetItem(0, Convert(value, content));
        return made;
    } : ValueTransform();
}

// Returns a transform between two weak references, or between a weak reference and an owning one. The types of the
// objects may differ, too.
ValueTransform MakeWeakTransform(const TypeVersionInfo& source, const TypeVersionInfo& target) {
    const TypeVersionInfo& from = IsWeakReference(source) ? *source.parameters[0] : source;
    const TypeVersionInfo& to = IsWeakReference(target) ? *target.parameters[0] : target;
    if (!CanConvert(from, to)) return {};
    if (&to == &target) return [&to](ITypeValue& value) -> ITypeValue& { return Convert(value.Reference(), to); };
    return [&target, &to](ITypeValue& value) -> ITypeValue& {
        return value.Tree().MakeWeak(target, Convert(value.Reference(), to));
    };
}

bool HaveSameStructure(const TypeVersionInfo& source, const TypeVersionInfo& target) {
    if (source.isCollection && target.isCollection) return CanConvert(*source.element, *target.element);
    if (source.isBuiltin || !source.definition || !target.definition ||
        source.definition->typeID != target.definition->typeID)
        return false;
    // An entry of a dictionary is lost without its key.
    const TypeVersionInfo& object = TypeRegistry::ObjectVersion();
    return source.definition != TypeRegistry::PairVersion(object, object).definition ||
           CanConvert(*source.parameters[0], *target.parameters[0]);
}

ValueTransform MakeTransform(const TypeVersionInfo& source, const TypeVersionInfo& target) {
    if (source.isEnum || target.isEnum)
        if (ValueTransform custom = FindCustom(source, target)) return custom;
    if (ValueTransform builtin = MakeBuiltinTransform(source, target)) return builtin;
    Versions chain;
    for (const TypeVersionInfo* version = &source; version; version = version->next) {
        chain.push_back(version);
        if (ValueTransform custom = FindCustom(*version, target))
            return Join(chain.size() > 1 ? MakeTransform(chain) : ValueTransform(), std::move(custom));
    }
    if (IsWeakReference(source) || IsWeakReference(target)) return MakeWeakTransform(source, target);
    if (IsOptional(source) != IsOptional(target)) return MakeOptionalTransform(source, target);
    return HaveSameStructure(source, target) ? MakeChainTransform(Versions{&source, &target}) : ValueTransform();
}

void LogFailure(const Pair& failed) {
    std::string trace = "at transform of " + Describe(failed);
    for (size_t i = sKnown.inProgress.size(); i-- > 0;) trace += "\nin transform of " + Describe(sKnown.inProgress[i]);
    Core::QzLogger::LogWarning("Serialization", "unable to convert {0}\n{1}", Describe(failed), trace);
}

} // namespace

ITypeValue* ToCurrent(ITypeValue& value) {
    const TypeVersionInfo& version = value.SerializedType();
    if (version.IsCurrent() || version.isBuiltin) return &value;
    const VersionTransform* transform = version.toCurrent.load(std::memory_order_acquire);
    if (!transform) transform = MakeCurrentTransform(version);
    return transform ? &transform->run(value) : nullptr;
}

ITypeValue& Convert(ITypeValue& value, const TypeVersionInfo& target) {
    const TypeVersionInfo& source = value.SerializedType();
    if (target.IsAssignableFrom(&source)) return value;
    const VersionTransform* transform = value.IsNull() ? nullptr : FindTransform(source, target);
    return transform ? transform->run(value) : MakeDefault(value.Tree(), target);
}

const VersionTransform* FindTransform(const TypeVersionInfo& source, const TypeVersionInfo& target) {
    std::lock_guard lock(TypeRegistry::Lock());
    const Pair pair(&source, &target);
    // Transforms under construction count as available, because none of them runs before the outermost one is complete.
    static const VersionTransform cInProgress;
    if (std::find(sKnown.inProgress.begin(), sKnown.inProgress.end(), pair) != sKnown.inProgress.end())
        return &cInProgress;
    auto known = sKnown.byTypes.find(pair);
    if (known == sKnown.byTypes.end()) {
        struct Progress {
            explicit Progress(const Pair& pair) { sKnown.inProgress.push_back(pair); }
            ~Progress() { sKnown.inProgress.pop_back(); }
        };
        VersionTransform transform;
        {
            Progress progress(pair);
            transform.run = MakeTransform(source, target);
        }
        if (!transform.run) LogFailure(pair);
        known = sKnown.byTypes.emplace(pair, std::move(transform)).first;
    }
    return known->second.run ? &known->second : nullptr;
}

void AddTransform(std::string_view source, std::string_view target, CustomTransform transform) {
    std::lock_guard lock(TypeRegistry::Lock());
    Custom added{TypeVersionKey::Parse(source), TypeVersionKey::Parse(target), std::move(transform)};
    for (const Custom& custom : sKnown.custom)
        if (custom.source == added.source && custom.target == added.target)
            throw InvalidOperationException("multiple transformations defined for converting " + std::string(source) +
                                            " to " + std::string(target));
    sKnown.custom.push_back(std::move(added));
}

} // namespace Qz::Serialization::TypeDataConverter
