// Lists the faces (see Members.h): types that describe the members of other types for scripts.
#include "engine/animation/Body.h"
#include "engine/math/Curve.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "slots/animation/AnimatorDrivers.h"
#include "slots/bonus/jackpots/NTierProgressiveController.h"
#include "slots/controls/BaseButton.h"
#include "slots/model/CurrencyClaimer.h"
#include "slots/model/JsonPlace.h"
#include "slots/model/WagerController.h"
#include "slots/screens/DragSlider.h"
#include "slots/screens/SliderDialog.h"
#include "slots/scripts/ComponentFace.h"
#include "slots/scripts/ControlFaces.h"
#include "slots/scripts/GraphicFaces.h"
#include "slots/scripts/JsonFace.h"
#include "slots/scripts/SceneObjectFace.h"
#include "slots/scripts/ServiceFaces.h"
#include "slots/scripts/ValueFaces.h"

namespace ZodaDerira2 {

const Type* FaceOf(const Type& type) {
    static constexpr std::pair<const Type*, const Type*> cFaces[] = {
        {&TypeOf<JsonPlace>(), &TypeOf<JsonPlaceFace>()},
        {&TypeOf<JsonPlain>(), &TypeOf<JsonPlain>()},
        {&TypeOf<SceneObject>(), &TypeOf<SceneObjectFace>()},
        {&TypeOf<Vec2>(), &TypeOf<Vector2Face>()},
        {&TypeOf<Vec3>(), &TypeOf<Vector3Face>()},
        {&TypeOf<Color>(), &TypeOf<ColorFace>()},
        {&TypeOf<Rect>(), &TypeOf<RectFace>()},
        {&TypeOf<Matrix>(), &TypeOf<MatrixFace>()},
        {&TypeOf<Curve>(), &TypeOf<CurveFace>()},
        {&TypeOf<Component>(), &TypeOf<ComponentFace>()},
        {&TypeOf<Body>(), &TypeOf<BodyFace>()},
        {&TypeOf<Animator>(), &TypeOf<AnimatorFace>()},
        {&TypeOf<AnimationCurveUtil>(), &TypeOf<CurvesFace>()},
        {&TypeOf<Graphic>(), &TypeOf<GraphicFace>()},
        {&TypeOf<Image>(), &TypeOf<ImageFace>()},
        {&TypeOf<Label>(), &TypeOf<LabelFace>()},
        {&TypeOf<ScriptMaterial>(), &TypeOf<ScriptMaterial>()},
        {&TypeOf<BaseButton>(), &TypeOf<ButtonFace>()},
        {&TypeOf<DragSlider>(), &TypeOf<SliderFace>()},
        {&TypeOf<Dialog>(), &TypeOf<DialogFace>()},
        {&TypeOf<SliderDialog>(), &TypeOf<SliderDialogFace>()},
        {&TypeOf<CurrencyClaimer>(), &TypeOf<ClaimsFace>()},
        {&TypeOf<WagerController>(), &TypeOf<WagersFace>()},
        {&TypeOf<NTierProgressiveController>(), &TypeOf<JackpotsFace>()},
        {&TypeOf<LuaPool>(), &TypeOf<LuaPool>()},
    };
    const auto* face = std::ranges::find(cFaces, &type, &std::pair<const Type*, const Type*>::first);
    return face == std::end(cFaces) ? nullptr : face->second;
}

} // namespace ZodaDerira2
