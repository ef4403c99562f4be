#include "screens/Feature.h"
#include "screens/assets/helpers/Motions.h"
#include "screens/assets/helpers/QzCamera.h"
#include "screens/assets/helpers/SafeArea.h"
#include "screens/assets/helpers/TextureMotions.h"
#include "screens/ui/TweenTransform.h"
#include "screens/ui/effects/FlyoffManager.h"
#include "screens/ui/effects/LootVomitParticles.h"
#include "screens/ui/effects/LootVomitTarget.h"
#include "screens/ui/effects/LootVomitTimelines.h"
#include "screens/ui/effects/ResourceDooberParticles.h"
#include "screens/ui/input/FingerInputAnimationDriver.h"
#include "screens/ui/input/QzInputModule.h"
#include "screens/ui/layers/FillsScreen.h"
#include "screens/ui/layers/HudWish.h"
#include "screens/ui/messages/GenericMessageBox.h"
#include "screens/ui/panels/PanelSoundPlayer.h"
#include "screens/ui/root/EventSystemManager.h"
#include "screens/ui/root/UIManager.h"
#include "screens/ui/scene/SceneComponents.h"
#include "screens/ui/scene/TimelineActions.h"
#include "screens/ui/scene/UIObject3D.h"
#include "screens/ui/scroll/ContinuousScrollerController.h"
#include "screens/ui/scroll/KestruneBinders.h"
#include "screens/ui/scroll/ScrollArrow.h"
#include "screens/ui/scroll/ScrollMessagers.h"
#include "screens/ui/tabs/TabControl.h"
#include "screens/ui/tabs/TabGroup.h"
#include "screens/ui/taptips/TapTips.h"
#include "screens/ui/toasts/Toaster.h"
#include "screens/ui/toasts/ToasterManager.h"
#include "screens/ui/transitions/DialogTransitionFade.h"
#include "screens/ui/transitions/DialogTransitionModal.h"
#include "screens/ui/transitions/DialogTransitionPop.h"
#include "screens/ui/transitions/DialogTransitionRectTransform.h"
#include "screens/ui/transitions/DialogTransitionSlide.h"
#include "screens/ui/transitions/TimelineTransitions.h"
#include "screens/ui/widgets/CircleGraphic.h"
#include "screens/ui/widgets/GrayScale.h"
#include "screens/ui/widgets/Placing.h"
#include "screens/ui/widgets/PressedByBack.h"
#include "screens/ui/widgets/Switches.h"
#include "screens/ui/widgets/TapTipTarget.h"
#include "screens/ui/widgets/Touchables.h"
#include "screens/ui/widgets/WaitingUIController.h"

namespace Brackwen::Client {

Feature UIFeature() {
    return {.Components = {&TypeOf<TransitionManager>(),
                           &TypeOf<DialogTransitionOffsetter>(),
                           &TypeOf<UILayer>(),
                           &TypeOf<FillsScreen>(),
                           &TypeOf<HudWish>(),
                           &TypeOf<BrackwenScrim>(),
                           &TypeOf<BrackwenScrimProvider>(),
                           &TypeOf<BrackwenPanel>(),
                           &TypeOf<BrackwenStackedPanel>(),
                           &TypeOf<GenericMessageBox>(),
                           &TypeOf<PanelSoundPlayer>(),
                           &TypeOf<TweenTransform>(),
                           &TypeOf<UIManager>(),
                           &TypeOf<EventSystemManager>(),
                           &TypeOf<FlyoffManager>(),
                           &TypeOf<FlyoffSource>(),
                           &TypeOf<GenericFlyoff>(),
                           &TypeOf<LootVomitProvider>(),
                           &TypeOf<LootVomitTarget>(),
                           &TypeOf<LootVomitEffectTemplates>(),
                           &TypeOf<LootVomitCurve>(),
                           &TypeOf<LootVomitLinear>(),
                           &TypeOf<LootVomitPowerupEnergy>(),
                           &TypeOf<LootVomitEffectParticles>(),
                           &TypeOf<LootVomitExternalForce>(),
                           &TypeOf<LootVomitEffectTimeline>(),
                           &TypeOf<LootVomitEffectBeam>(),
                           &TypeOf<LightningBoltScript>(),
                           &TypeOf<ParticlesMoveToTarget>(),
                           &TypeOf<ResourceDooberParticles>(),
                           &TypeOf<DialogTransitionFade>(),
                           &TypeOf<DialogTransitionFadeTo>(),
                           &TypeOf<DialogTransitionPop>(),
                           &TypeOf<DialogTransitionSimpleShow>(),
                           &TypeOf<DialogTransitionSlide>(),
                           &TypeOf<DialogTransitionSlideConfigurable>(),
                           &TypeOf<DialogTransitionModal>(),
                           &TypeOf<DialogTransitionRectTransform>(),
                           &TypeOf<DialogTransitionAnimator>(),
                           &TypeOf<DialogTransitionTimeline>(),
                           &TypeOf<ElementTransitionTimeline>(),
                           &TypeOf<KestruneCellView>(),
                           &TypeOf<Kestrune>(),
                           &TypeOf<ScrollerController>(),
                           &TypeOf<TemplateScrollerController>(),
                           &TypeOf<RollingOfferScrollerController>(),
                           &TypeOf<ChatItem>(),
                           &TypeOf<ChatScrollerController>(),
                           &TypeOf<KestruneBinder>(),
                           &TypeOf<KestruneCellViewBinder>(),
                           &TypeOf<KestruneJumpToIndexBinder>(),
                           &TypeOf<KestruneJumptoElementBinder>(),
                           &TypeOf<VerticalScrollingBinder>(),
                           &TypeOf<ContinuousScrollerTargetBinder>(),
                           &TypeOf<ContinuousScrollerController>(),
                           &TypeOf<QzInputModule>(),
                           &TypeOf<FingerInputPanel>(),
                           &TypeOf<FingerInputTapAction>(),
                           &TypeOf<FingerInputAnimationDriver>(),
                           &TypeOf<ScrollViewIndexChangeMessager>(),
                           &TypeOf<ScrollViewVisibilityChangedMessager>(),
                           &TypeOf<ScrollRectSnap>(),
                           &TypeOf<ScrollArrow>(),
                           &TypeOf<ToggleVisibilityHelper>(),
                           &TypeOf<ToggleElement>(),
                           &TypeOf<AddToToggleGroup>(),
                           &TypeOf<PressAndHoldToggle>(),
                           &TypeOf<PressedByBack>(),
                           &TypeOf<ActiveObjectBaseOnIntValue>(),
                           &TypeOf<SceneObjectStateListener>(),
                           &TypeOf<TextChangeGrayScale>(),
                           &TypeOf<TextHasMaterialChangeGrayScale>(),
                           &TypeOf<SceneObjectChangeGrayScale>(),
                           &TypeOf<GradientChangeGrayScale>(),
                           &TypeOf<ImageChangeGrayScale>(),
                           &TypeOf<ImageChangeColorGrayScale>(),
                           &TypeOf<CircleGraphic>(),
                           &TypeOf<CircleGraphicArcFollow>(),
                           &TypeOf<FlexibleGrid>(),
                           &TypeOf<AspectReposition>(),
                           &TypeOf<ResizeGridLayout>(),
                           &TypeOf<Vector2PositionBinder>(),
                           &TypeOf<QzButton>(),
                           &TypeOf<BrackwenEventTrigger>(),
                           &TypeOf<DragDisabledScrollRect>(),
                           &TypeOf<QzENameInputValidator>(),
                           &TypeOf<TapTipTarget>(),
                           &TypeOf<TapTipProvider>(),
                           &TypeOf<TapTipButton>(),
                           &TypeOf<WaitingUIController>(),
                           &TypeOf<SafeAreaController>(),
                           &TypeOf<SafeAreaRectTransform>(),
                           &TypeOf<SafeAreaTestFrame>(),
                           &TypeOf<FX_Rock>(),
                           &TypeOf<FX_Rotate>(),
                           &TypeOf<FX_Rotate_3D>(),
                           &TypeOf<ArrangeLayoutGroup>(),
                           &TypeOf<RelativeSortingOrder>(),
                           &TypeOf<TouchFeedback>(),
                           &TypeOf<UVScrollControl>(),
                           &TypeOf<AnimatedUVs>(),
                           &TypeOf<FX_UV_Scroll>(),
                           &TypeOf<AnimateFlipBook>(),
                           &TypeOf<QzCamera>(),
                           &TypeOf<UITabPage>(),
                           &TypeOf<TabGroup>(),
                           &TypeOf<IconTabGroup>(),
                           &TypeOf<TabControl>(),
                           &TypeOf<Toaster>(),
                           &TypeOf<ToasterStack>(),
                           &TypeOf<PlayableDirectorReporter>(),
                           &TypeOf<PlayableDirectorSync>(),
                           &TypeOf<RandomTrigger>(),
                           &TypeOf<CameraClone>(),
                           &TypeOf<CameraFit>(),
                           &TypeOf<EnvironmentControl>(),
                           &TypeOf<UIObject3DRenderer_Template>(),
                           &TypeOf<UIObject3DRenderer_CharacterUX>(),
                           &TypeOf<CharacterLibrary>(),
                           &TypeOf<DissolveController>(),
                           &TypeOf<UIObject3D_AutoRotate>(),
                           &TypeOf<UIObject3D_DragRotate>(),
                           &TypeOf<TimelineActions>(),
                           &TypeOf<ScreenFade>()},
            .Install = [](Container& services) {
                services.AddSingle<BrackwenPanelProvider>();
                services.AddSingle<BrackwenStackedPanelProvider>();
                services.AddSingle<BrackwenSceneProvider>();
                services.AddSingle<UILayerManager>();
                services.AddSingle<HudWishes>();
                services.AddSingle<BrackwenPanelManager>();
                services.AddSingle<BrackwenStackPanelManager>();
                services.AddSingle<UIActionRegistry>();
                services.AddSingle<ToasterManager>();
            }};
}

} // namespace Brackwen::Client
