#pragma once
// Attaches data to scene objects. An object can have one value of each type.
//
//     SetData(*card, SelectedBet{3});
//     GetData(*card, SelectedBet{1}).level               // returns the default if there is no value
//     ClearData<SelectedBet>(*card);
//
// No program uses this header yet.
#include "runtime/collections/Dictionary.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class DataComponent final : public Component {
public:
    static void Describe(DescriptionOf<DataComponent>& type) { type.Base<Component>(); }
    Dictionary<const Type*, Value> Data;
};

template<class T> void SetData(SceneObject& object, T value) {
    auto* data = object.Get<DataComponent>();
    (data ? *data : object.Add<DataComponent>()).Data[&TypeOf<T>()] = std::move(value);
}
template<class T> T GetData(const SceneObject& object, T defaultValue = {}) {
    const auto* data = object.Get<DataComponent>();
    const Value* value = data ? data->Data.Find(&TypeOf<T>()) : nullptr;
    return value ? value->As<T>() : defaultValue;
}
template<class T> bool ClearData(SceneObject& object) {
    auto* data = object.Get<DataComponent>();
    return data && data->Data.Remove(&TypeOf<T>());
}

} // namespace Brackwen::Client
