#include "engine/ui/Types.h"

#include "engine/render/Collider.h"
#include "engine/space/CameraView.h"
#include "engine/space/DisableCameraFog.h"
#include "engine/space/Solid.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LineRendererPath.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Particles.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "runtime/types/Types.h"

namespace Qz::Engine {

void RegisterUITypes() {
    Types::Register({&TypeOf<Camera>(),
                     &TypeOf<Canvas>(),
                     &TypeOf<CanvasGroup>(),
                     &TypeOf<Image>(),
                     &TypeOf<Label>(),
                     &TypeOf<Mask>(),
                     &TypeOf<Row>(),
                     &TypeOf<Column>(),
                     &TypeOf<Grid>(),
                     &TypeOf<LayoutElement>(),
                     &TypeOf<SizeFitter>(),
                     &TypeOf<AspectFitter>(),
                     &TypeOf<Button>(),
                     &TypeOf<Toggle>(),
                     &TypeOf<ToggleGroup>(),
                     &TypeOf<Slider>(),
                     &TypeOf<ScrollView>(),
                     &TypeOf<InputField>(),
                     &TypeOf<Dropdown>(),
                     &TypeOf<Particles>(),
                     &TypeOf<LineRendererPath>(),
                     &TypeOf<LineFillReveal>(),
                     &TypeOf<LineTweener>()});
    Types::Register(
        {&TypeOf<Collider>(), &TypeOf<Solid>(), &TypeOf<Light>(), &TypeOf<CameraView>(), &TypeOf<DisableCameraFog>()});
}

} // namespace Qz::Engine
