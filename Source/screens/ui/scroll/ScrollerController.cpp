#include "screens/ui/scroll/ScrollerController.h"

#include "engine/scene/MethodCall.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/binding/models/AssetModel.h"

namespace Brackwen::Client {

QZ_COMPONENT(ScrollerController, Component, Template, CellViewTemplates)
QZ_COMPONENT(TemplateScrollerController, ScrollerController, TemplateName)
QZ_COMPONENT(RollingOfferScrollerController, ScrollerController, _disabledHeightRatio)
QZ_COMPONENT(ChatItem, Component, VerticalLayout, MessageText)
QZ_COMPONENT(ChatScrollerController, ScrollerController)

void ScrollerController::Created() {
    Scroller = Owner().Get<Kestrune>();
    if (!Scroller) throw InvalidOperationException(Owner().Name + " has a ScrollerController, but no Kestrune for it.");
    const bool isVertical = Scroller->scrollDirection == Kestrune::ScrollDirectionEnum::Vertical;
    if (Template) cellViewSize = isVertical ? Template->Place.size.y : Template->Place.size.x;
    Scroller->SetDelegate(this);
}

static std::string PathOf(const SceneObject& object) {
    return (object.Parent() ? PathOf(*object.Parent()) : std::string()) + "/" + object.Name;
}

KestruneCellView* ScrollerController::GetCellView(Kestrune& scroller, int32_t dataIndex, int32_t) {
    const Ref<SceneObject>& cellTemplate = ChooseTemplate(dataIndex);
    if (!cellTemplate)
        throw InvalidOperationException("Failed to load prefab in ScrollerController::GetCellView(). On Object: " +
                                        PathOf(Owner()));
    KestruneCellView& view = scroller.GetCellView(*cellTemplate);
    if (auto* container = view.Owner().Get<RelativeBindingContainer>()) {
        DataKeyRoot element(DataKey.Segments);
        element.IsRelative = DataKey.IsRelative;
        element.Segments.push_back({.IsInArray = true, .InitialIndex = dataIndex});
        container->SetRelativeKeyPrefix(std::move(element));
    }
    view.Owner().SetActive(true);
    return &view;
}

const Ref<SceneObject>& TemplateScrollerController::ChooseTemplate(int32_t dataIndex) {
    const Ref<ModelBase> item = ItemAt(dataIndex);
    Ref<ModelBase> chooser = item;
    if (item && !TemplateName.empty())
        if (const auto own = item->FindModel(DataKeyRoot::Parse(TemplateName).GetFullKey(), TypeOf<ModelBase>()))
            chooser = own;
    const auto named = chooser.As<ICellViewTemplateNameProvider>();
    const std::string name = named ? named->GetTemplateName() : std::string();
    for (const Ref<SceneObject>& each : CellViewTemplates)
        if (!name.empty() && each && KestruneCellView::Of(*each).cellIdentifier == name) return each;
    return Template;
}

bool RollingOfferScrollerController::IsTaken(int32_t dataIndex) const {
    static const Brackwen::Client::DataKey cIsTaken{"IsItemDisabled"};
    const Ref<ModelBase> step = ItemAt(dataIndex);
    const auto isTaken = step ? step->FindModel(cIsTaken, TypeOf<BoolModel>()).As<BoolModel>() : nullptr;
    return isTaken && isTaken->Value();
}

void RollingOfferScrollerController::Update() {
    int32_t taken = 0;
    for (int32_t i = 0; DataArray && i < DataArray->Count(); ++i) taken += IsTaken(i) ? 1 : 0;
    if (taken != std::exchange(_takenSteps, taken)) Scroller->ForceResize(true);
}

float RollingOfferScrollerController::GetCellViewSize(Kestrune&, int32_t dataIndex) {
    return IsTaken(dataIndex) ? cellViewSize * _disabledHeightRatio : cellViewSize;
}

KestruneCellView* ChatScrollerController::GetCellView(Kestrune& scroller, int32_t dataIndex, int32_t cellIndex) {
    KestruneCellView* const view = ScrollerController::GetCellView(scroller, dataIndex, cellIndex);
    BroadcastMethod(view->Owner(), "EnableBindings");
    return view;
}

float ChatScrollerController::GetCellViewSize(Kestrune& scroller, int32_t dataIndex) {
    const auto message = ItemAt<IChatMessage>(dataIndex);
    if (!_chatItem && Template) {
        const Ref<SceneObject> copy = Template->Instantiate(&Owner());
        copy->Name = "ChatItem(Template)";
        copy->Place.position = {0, 100000};
        _chatItem = copy->Get<ChatItem>();
    }
    if (!message || !_chatItem || !_chatItem->VerticalLayout || !_chatItem->MessageText) return cellViewSize;
    _chatItem->MessageText->_text = message->GetMessageText();
    const float width = Owner().Area.size.x - scroller.padding.left - scroller.padding.right;
    const SceneObject& line = _chatItem->Owner();
    const SceneObject& layout = *_chatItem->VerticalLayout;
    const float inner = &layout == &line ? width : SizeIn(layout, {width, 0}).x;
    return std::max(cellViewSize, HeightOf(*_chatItem->VerticalLayout, inner).preferred);
}

} // namespace Brackwen::Client
