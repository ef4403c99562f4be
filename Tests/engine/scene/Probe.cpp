#include "engine/scene/Probe.h"

namespace Qz::Engine::Testing {

void Probe::Describe(DescriptionOf<Probe>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("Friend", &Probe::Friend);
    type.Field("Friends", &Probe::Friends);
}

Ref<SceneObject> MakeProbe(const char* name, SceneObject* parent) {
    Ref<SceneObject> made = New<SceneObject>();
    made->Name = name;
    made->Add<Probe>();
    if (parent) made->SetParent(parent);
    return made;
}

} // namespace Qz::Engine::Testing
