#pragma once
// A serializable object that holds one constant value.
//
//     Ref<SerializedImmutable<std::string>> title = New<SerializedImmutable<std::string>>("Ann");
//     title->Data
//
// No program uses this header yet.
#include "serialization/Markup.h"
#include "serialization/binary/LoadObject.h"

namespace Qz::Serialization {

template<class T> class SerializedImmutable : public Object {
public:
    explicit SerializedImmutable(T data) : Data(std::move(data)) {}

    const T Data;

    static void Describe(DescriptionOf<SerializedImmutable>& type) {
        type.Mark(
            SerializedType().Load(+[](const LoadObject& parts) { return New<SerializedImmutable>(parts.Get<T>(0)); }));
        type.Property("Data", &SerializedImmutable::Get).Mark(SerializedProperty());
    }

private:
    const T& Get() const { return Data; }
};

} // namespace Qz::Serialization
