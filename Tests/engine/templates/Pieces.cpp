#include "engine/templates/Pieces.h"

#include "engine/animation/AnimationFiles.h"
#include "runtime/types/Types.h"

namespace Qz::Engine::Testing {

QZ_ENUMERATION(Shape, Round, Square)

void Lamp::Describe(DescriptionOf<Lamp>& type) {
    using Self = Lamp;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _color, _shape, _text, _watts, _limit, _points, _glow, _next, _targets, _sparkTemplate,
            _onTap)
    type.Method("Switch", &Lamp::Switch, {"on", "times"});
    type.Method("Blink", &Lamp::Blink);
}

void RegisterTestComponents() {
    Types::Register({&TypeOf<Lamp>()});
    RegisterAnimationTypes();
}

} // namespace Qz::Engine::Testing
