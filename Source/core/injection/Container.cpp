#include "core/injection/Container.h"

#include "runtime/types/Describe.h"

#include <ranges>

namespace Qz::Core {

Container::~Container() {
    for (const auto& single : std::views::reverse(_singles))
        if (const auto service = single.lock()) service->made = nullptr;
}

void Container::Add(std::initializer_list<const Type*> types, Maker make, bool isSingle, Ref<Object> made) {
    const auto service = std::make_shared<Service>(std::move(make), isSingle, std::move(made));
    for (const Type* type : types)
        if (!_services.emplace(type, service).second)
            throw InvalidOperationException("The container has a " + type->FullName() + " already.");
    if (service->made) _singles.push_back(service);
}

Ref<Object> Container::Resolve(const Type& type) {
    if (&type == &TypeOf<Container>()) return RefTo<Object>(this);
    const auto found = _services.find(&type);
    if (found == _services.end()) throw KeyNotFoundException("The container has no " + type.FullName() + ".");
    const std::shared_ptr<Service> service = found->second; // kept alive, because `make` may remove it
    if (service->made) return service->made;
    if (service->isSingle && service->isBeingMade)
        throw InvalidOperationException("To make a " + type.FullName() + ", the container needs one already.");
    service->isBeingMade = true;
    Ref<Object> made;
    try {
        made = service->make(*this);
    } catch (...) {
        service->isBeingMade = false;
        throw;
    }
    service->isBeingMade = false;
    if (!made) throw InvalidOperationException("The container made no " + type.FullName() + ".");
    if (service->isSingle) { // stored before Inject, because the injected services may need this one
        service->made = made;
        _singles.push_back(service);
    }
    Inject(*made);
    return made;
}

Ref<Object> Container::Create(const Type& type, std::vector<Value> arguments) {
    Ref<Object> made = Construct(type, std::move(arguments));
    Inject(*made);
    return made;
}

Ref<Object> Container::Construct(const Type& type, std::vector<Value> arguments) {
    if (type.Constructors().empty()) throw InvalidOperationException(type.FullName() + " describes no constructor.");
    const Constructor& constructor = type.Constructors().front();
    std::vector<Value> all;
    for (const Parameter& parameter : constructor.parameters) all.push_back(ArgumentFor(parameter, arguments));
    if (!arguments.empty())
        throw ArgumentException("No parameter of " + type.FullName() + " takes a " +
                                arguments.front().GetType().FullName() + ".");
    return constructor.Invoke(all).As<Ref<Object>>();
}

Value Container::ArgumentFor(const Parameter& parameter, std::vector<Value>& given) {
    const Type& type = *parameter.storage->type;
    const auto fits = [&](const Value& value) { return !value.IsEmpty() && value.GetType().IsA(type); };
    if (const auto found = std::ranges::find_if(given, fits); found != given.end()) {
        Value argument = std::move(*found);
        given.erase(found);
        return argument;
    }
    if (parameter.defaultValue && !_services.contains(&type)) return *parameter.defaultValue;
    return Resolve(type);
}

void Container::Inject(Object& object) {
    for (const Type* type = &object.GetType(); type; type = type->Base())
        for (const InjectedField& field : type->InjectedFields()) {
            const Type& wanted = field.GetType();
            if (field.isOptional && !_services.contains(&wanted)) continue;
            field.storage->ref->set(const_cast<void*>(field.AddressIn(object)), Resolve(wanted).Get());
        }
}

} // namespace Qz::Core
