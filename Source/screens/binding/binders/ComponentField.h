#pragma once
// Sets a described field of a component. The component and the field are given by name, as in templates.
//
//     SetField(Owner(), "CircleGraphic", "arcAngle", 90.0f);
//
// Does nothing if the object has no such component, or the field already has that value.
#include "runtime/types/Type.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

template<class T>
void SetField(const SceneObject& object, std::string_view component, std::string_view field, const T& value) {
    for (const auto& each : object.Components()) {
        if (each->IsDestroyed() || each->GetType().Name() != component) continue;
        const Field* found = each->GetType().FindField(field);
        if (!found)
            throw KeyNotFoundException(each->GetType().FullName() + " has no field " + std::string(field) + ".");
        if (found->Read(*each) == Value(value)) return;
        found->Write(*each, Value(value));
        each->FieldsChanged();
        return;
    }
}

} // namespace Brackwen::Client
