#include "expressions/members/ContextResolver.h"

#include "runtime/types/Describe.h"

namespace Qz::Express {

void ContextResolver::Describe(DescriptionOf<ContextResolver>& type) { type.Implements<IContextResolver>(); }

bool ContextResolver::CanCreateInstance(const Type* type) const {
    if (!type) return false;
    if (const auto* create = _createFuncs.Find(type)) return static_cast<bool>(*create);
    if (const Storage* storage = type->ValueStorage()) return storage->construct != nullptr;
    if (type->IsAbstract()) return false;
    return std::ranges::any_of(type->Constructors(), [](const Constructor& each) { return each.parameters.empty(); });
}

Value ContextResolver::CreateInstance(const Type* type) const {
    if (!CanCreateInstance(type)) return {};
    const auto* create = _createFuncs.Find(type);
    return create ? (*create)() : type->New();
}

} // namespace Qz::Express
