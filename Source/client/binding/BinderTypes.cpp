#include "client/binding/BinderTypes.h"

#include "client/binding/RelativeBindingContainer.h"
#include "client/binding/binders/AnimatorBinders.h"
#include "client/binding/binders/ColorBinders.h"
#include "client/binding/binders/EffectBinders.h"
#include "client/binding/binders/FillBinders.h"
#include "client/binding/binders/IdBinders.h"
#include "client/binding/binders/ImageBinder.h"
#include "client/binding/binders/KeyConditions.h"
#include "client/binding/binders/LabelBinders.h"
#include "client/binding/binders/Object3DBinders.h"
#include "client/binding/binders/PlaceBinders.h"
#include "client/binding/binders/PlaybackBinders.h"
#include "client/binding/binders/StarBinders.h"
#include "client/binding/binders/TemplateLoaderBinder.h"
#include "client/binding/binders/TextLocalizer.h"
#include "client/binding/binders/ValueBinders.h"
#include "client/binding/binders/VisibilityBinders.h"
#include "client/binding/controls/ButtonControl.h"
#include "client/binding/controls/HoldControls.h"
#include "client/binding/controls/InputControls.h"
#include "client/binding/controls/SmallControls.h"
#include "client/binding/controls/TapTipTrigger.h"
#include "client/binding/lists/ArrayBinders.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

void RegisterBinderTypes() {
    Types::Register({&TypeOf<AnchorBinder>(),
                     &TypeOf<AnchorPositionRectTransformBinder>(),
                     &TypeOf<AnimatorBinder>(),
                     &TypeOf<AnimatorIntParameterBinder>(),
                     &TypeOf<AnimatorParameterBinder>(),
                     &TypeOf<ArrayAssociationBinder>(),
                     &TypeOf<ArrayLengthVisibilityBinder>(),
                     &TypeOf<ArrayTemplateAssetBinder>(),
                     &TypeOf<ArrayTemplateBinder>(),
                     &TypeOf<BoolBinder>(),
                     &TypeOf<BoundedNumberButtonControl>(),
                     &TypeOf<BringToFrontBinder>(),
                     &TypeOf<ButtonActionOverrideBinder>(),
                     &TypeOf<ButtonControl>(),
                     &TypeOf<CenteredStarBinder>(),
                     &TypeOf<ChangeScaleBinder>(),
                     &TypeOf<CircleArcAngleBinder>(),
                     &TypeOf<ComponentMultiKeyVisibilityBinder>(),
                     &TypeOf<ComponentVisibilityBinder>(),
                     &TypeOf<ControlActionBinder>(),
                     &TypeOf<DeepLinkControl>(),
                     &TypeOf<DropdownBinder>(),
                     &TypeOf<FTUETargetBinder>(),
                     &TypeOf<FillBinder>(),
                     &TypeOf<FloatBinder>(),
                     &TypeOf<FlyoffBinderSource>(),
                     &TypeOf<FlyoffSourceIdBinder>(),
                     &TypeOf<GraphicTintBinder>(),
                     &TypeOf<GrayScaleBinder>(),
                     &TypeOf<HoldPressControl>(),
                     &TypeOf<IDBinder>(),
                     &TypeOf<ImageBinder>(),
                     &TypeOf<ImageFillBinder>(),
                     &TypeOf<ImageOpacityBinder>(),
                     &TypeOf<ImageTintBinder>(),
                     &TypeOf<InputControl>(),
                     &TypeOf<IntBinder>(),
                     &TypeOf<InteractivityBinder>(),
                     &TypeOf<LabelBinder>(),
                     &TypeOf<LabelColorBinder>(),
                     &TypeOf<LabelSpriteBinder>(),
                     &TypeOf<LogicalComparisonImageTintBinder>(),
                     &TypeOf<LogicalComponentVisibilityBinder>(),
                     &TypeOf<LogicalImageTintBinder>(),
                     &TypeOf<LogicalInteractivityBinder>(),
                     &TypeOf<LogicalPositionBinder>(),
                     &TypeOf<LogicalVisibilityBinder>(),
                     &TypeOf<LongPressControl>(),
                     &TypeOf<LootVomitSource>(),
                     &TypeOf<LootVomitTargetIdBinder>(),
                     &TypeOf<MilestoneGraphCellsRelativeListBinder>(),
                     &TypeOf<MultiKeyInteractivityBinder>(),
                     &TypeOf<MultiKeyTargetDelayedVisibilityBinder>(),
                     &TypeOf<MultiKeyTargetVisibilityBinder>(),
                     &TypeOf<MultiKeyVisibilityBinder>(),
                     &TypeOf<MultiTargetVisibilityBinder>(),
                     &TypeOf<NumberChangeAnimationBinder>(),
                     &TypeOf<OnScreenKeyboardBinder>(),
                     &TypeOf<ParticleSystemControlBinder>(),
                     &TypeOf<PlayableDirectorBinder>(),
                     &TypeOf<ProtoResourceVisibleBinder>(),
                     &TypeOf<RectTransformCustomSizeBinder>(),
                     &TypeOf<RectTransformSizeBinder>(),
                     &TypeOf<ScaleBinder>(),
                     &TypeOf<ScrollSnapBinder>(),
                     &TypeOf<ScrollSnapJumpToIndexBinder>(),
                     &TypeOf<SimpleFillBinder>(),
                     &TypeOf<SliderControl>(),
                     &TypeOf<SpacingVerticalLayoutGroupBinder>(),
                     &TypeOf<StarBinder>(),
                     &TypeOf<StarControl>(),
                     &TypeOf<StringBinder>(),
                     &TypeOf<TapTipTargetIdBinder>(),
                     &TypeOf<TapTipTrigger>(),
                     &TypeOf<TemplateLoaderBinder>(),
                     &TypeOf<TextLocalizer>(),
                     &TypeOf<TimelineBinder>(),
                     &TypeOf<TimelineModelWithMuteGroupBinder>(),
                     &TypeOf<ToggleControl>(),
                     &TypeOf<ToggleGroupActiveBinder>(),
                     &TypeOf<ToggleVisibilityBinder>(),
                     &TypeOf<TransitionManagerBinder>(),
                     &TypeOf<TruncatedTextBinder>(),
                     &TypeOf<UIObject3DBinder>(),
                     &TypeOf<UIObject3DCharacterUXBinder>(),
                     &TypeOf<UIParticalScaleBinder>(),
                     &TypeOf<VisibilityBinder>(),
                     &TypeOf<VisibilityFadeBinder>()});
}

} // namespace Brackwen::Client
