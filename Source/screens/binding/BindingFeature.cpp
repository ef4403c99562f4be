#include "screens/Feature.h"
#include "screens/binding/DataProvidingService.h"
#include "screens/binding/RelativeBindingContainer.h"
#include "screens/binding/binders/AnimatorBinders.h"
#include "screens/binding/binders/ColorBinders.h"
#include "screens/binding/binders/EffectBinders.h"
#include "screens/binding/binders/FillBinders.h"
#include "screens/binding/binders/IdBinders.h"
#include "screens/binding/binders/ImageBinder.h"
#include "screens/binding/binders/KeyConditions.h"
#include "screens/binding/binders/LabelBinders.h"
#include "screens/binding/binders/Object3DBinders.h"
#include "screens/binding/binders/PlaceBinders.h"
#include "screens/binding/binders/PlaybackBinders.h"
#include "screens/binding/binders/StarBinders.h"
#include "screens/binding/binders/TemplateLoaderBinder.h"
#include "screens/binding/binders/TextLocalizer.h"
#include "screens/binding/binders/ValueBinders.h"
#include "screens/binding/binders/VisibilityBinders.h"
#include "screens/binding/controls/ButtonControl.h"
#include "screens/binding/controls/HoldControls.h"
#include "screens/binding/controls/InputControls.h"
#include "screens/binding/controls/SmallControls.h"
#include "screens/binding/controls/TapTipTrigger.h"
#include "screens/binding/lists/ArrayBinders.h"

namespace Brackwen::Client {

Feature BindingFeature() {
    return {.Components = {&TypeOf<RelativeBindingContainer>(),
                           &TypeOf<AnchorBinder>(),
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
                           &TypeOf<VisibilityFadeBinder>()},
            .Install = [](Container& services) { services.AddSingle<DataProvidingService, IDataProvidingService>(); }};
}

} // namespace Brackwen::Client
