#include "slots/controls/TextStrategy.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

namespace Strategies {

QZ_STRATEGY(TextStrategy, AViewStrategy,
            (TextSceneObject, TextComponent, ShowEventsList, HideEventsList, ShowParameters, HideParameters),
            (Show, SetText))

void TextStrategy::FinalizeStrategy() {
    if (TextSceneObject) TextComponent = TextSceneObject->GetBelow<Label>();
    for (const std::string& event : ShowEventsList) On(event, &TextStrategy::OnShowEvent);
    for (const std::string& event : HideEventsList) On(event, &TextStrategy::OnHideEvent);
}

Routine TextStrategy::Show(Words words) {
    if (TextComponent) TextComponent->Owner().SetActive(Word(words, 0, false));
    co_await NextFrame();
}

Routine TextStrategy::SetText(Words words) {
    if (TextComponent && !words.empty()) {
        words.erase(words.begin(), std::ranges::find_if(words, [](const auto& word) { return !word.empty(); }));
        TextComponent->_text = Join(words, " ");
    }
    co_await NextFrame();
}

} // namespace Strategies

void HintTextScript::Describe(DescriptionOf<HintTextScript>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Method("StartAnimation", &HintTextScript::StartAnimation, {"goAway"});
}
QZ_COMPONENT(CopyTextMesh, Component, sourceTextMesh, DestTextMeshes)
QZ_COMPONENT_WITH_METHODS(DecoratorTextCopier, Component, (sourceText, copyToText, updateEveryFrame), (CopyText))

void HintTextScript::MoveBy(float height, float seconds, Ease ease) {
    const Vec2 position = Owner().Place.position + Vec2{0, height};
    Tween tween = Toward(Owner(), &Placement::position, position, seconds);
    tween.ease = ease;
    GetWorld().Animations.Start(std::move(tween));
}

Routine HintTextScript::Animation(bool goAway) {
    Owner().Place.position.y -= 350;
    MoveBy(550, 1, Ease::BounceOut);
    co_await TimeSpan::FromSeconds(2.4);
    if (goAway) MoveBy(-650, 0.5f, Ease::BackIn);
}

void CopyTextMesh::Update() {
    if (!sourceTextMesh || sourceTextMesh->_text == _copied) return;
    _copied = sourceTextMesh->_text;
    for (const auto& copy : DestTextMeshes)
        if (copy) copy->_text = _copied;
}

void DecoratorTextCopier::CopyText() {
    if (sourceText && copyToText && copyToText->_text != sourceText->_text) copyToText->_text = sourceText->_text;
}

} // namespace ZodaDerira2
