#include "client/ui/ComponentTypes.h"

#include "client/assets/helpers/Motions.h"
#include "client/assets/helpers/QzCamera.h"
#include "client/assets/helpers/SafeArea.h"
#include "client/assets/helpers/TextureMotions.h"
#include "client/ui/input/FingerInputAnimationDriver.h"
#include "client/ui/input/QzInputModule.h"
#include "client/ui/scene/LineRendererPath.h"
#include "client/ui/scene/SceneComponents.h"
#include "client/ui/scene/TimelineActions.h"
#include "client/ui/scene/UIObject3D.h"
#include "client/ui/scroll/ContinuousScrollerController.h"
#include "client/ui/scroll/KestruneBinders.h"
#include "client/ui/scroll/ScrollMessagers.h"
#include "client/ui/tabs/TabControl.h"
#include "client/ui/tabs/TabGroup.h"
#include "client/ui/taptips/TapTips.h"
#include "client/ui/toasts/Toaster.h"
#include "client/ui/transitions/DialogTransitionFade.h"
#include "client/ui/transitions/DialogTransitionModal.h"
#include "client/ui/transitions/DialogTransitionPop.h"
#include "client/ui/transitions/DialogTransitionRectTransform.h"
#include "client/ui/transitions/DialogTransitionSlide.h"
#include "client/ui/transitions/TimelineTransitions.h"
#include "client/ui/widgets/CircleGraphic.h"
#include "client/ui/widgets/GrayScale.h"
#include "client/ui/widgets/Placing.h"
#include "client/ui/widgets/Switches.h"
#include "client/ui/widgets/TapTipTarget.h"
#include "client/ui/widgets/Touchables.h"
#include "client/ui/widgets/WaitingUIController.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

template<class... T> static void Register() { Types::Register({&TypeOf<T>()...}); }

void RegisterUIComponentTypes() {
    Register<DialogTransitionFade, DialogTransitionFadeTo, DialogTransitionPop, DialogTransitionSimpleShow,
             DialogTransitionSlide, DialogTransitionSlideConfigurable, DialogTransitionModal,
             DialogTransitionRectTransform, DialogTransitionAnimator, DialogTransitionTimeline,
             ElementTransitionTimeline>();
    Register<KestruneCellView, Kestrune, ScrollerController, TemplateScrollerController, RollingOfferScrollerController,
             ChatItem, ChatScrollerController, KestruneBinder, KestruneCellViewBinder, KestruneJumpToIndexBinder,
             KestruneJumptoElementBinder, VerticalScrollingBinder, ContinuousScrollerTargetBinder,
             ContinuousScrollerController>();
    Register<QzInputModule, FingerInputPanel, FingerInputTapAction, FingerInputAnimationDriver>();
    Register<ScrollViewIndexChangeMessager, ScrollViewVisibilityChangedMessager, ScrollRectSnap>();
    Register<ToggleVisibilityHelper, ToggleElement, AddToToggleGroup, PressAndHoldToggle, ActiveObjectBaseOnIntValue,
             SceneObjectStateListener, TextChangeGrayScale, TextHasMaterialChangeGrayScale, SceneObjectChangeGrayScale,
             GradientChangeGrayScale, ImageChangeGrayScale, ImageChangeColorGrayScale, CircleGraphic,
             CircleGraphicArcFollow, FlexibleGrid, AspectReposition, ResizeGridLayout, Vector2PositionBinder, QzButton,
             BrackwenEventTrigger, DragDisabledScrollRect, QzENameInputValidator, TapTipTarget, TapTipProvider,
             TapTipButton, WaitingUIController>();
    Register<SafeAreaController, SafeAreaRectTransform, SafeAreaTestFrame, FX_Rock, FX_Rotate, FX_Rotate_3D,
             ArrangeLayoutGroup, RelativeSortingOrder, TouchFeedback, UVScrollControl, AnimatedUVs, FX_UV_Scroll,
             AnimateFlipBook, QzCamera>();
    Register<UITabPage, TabGroup, TabControl, Toaster, ToasterStack>();
    Register<LineRendererPath, LineFillReveal, LineTweener, PlayableDirectorReporter, PlayableDirectorSync,
             RandomTrigger, CameraClone, CameraFit, EnvironmentControl, UIObject3DRenderer_Template,
             UIObject3DRenderer_CharacterUX, CharacterLibrary, UIObject3D_AutoRotate, UIObject3D_DragRotate,
             TimelineActions, ScreenFade>();
}

} // namespace Brackwen::Client
