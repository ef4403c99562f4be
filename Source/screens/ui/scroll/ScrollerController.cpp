#include "screens/ui/scroll/ScrollerController.h"

#include "engine/scene/MethodCall.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/binding/models/AssetModel.h"

namespace Brackwen::Client {

QZ_COMPONENT(ScrollerController, Component, Template, CellViewTemplates)
QZ_COMPONENT(TemplateScrollerController, ScrollerController, TemplateName)
QZ_COMPONENT(RollingOfferScrollerController, ScrollerController, _disabledHeightRatio)
QZ_COMPONENT(ChatItem, Component, VerticalLayout, MessageText)
QZ_COMPONENT(ChatScrollerController, TemplateScrollerController)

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
        container->ShowElement(ItemAt(dataIndex), std::move(element));
    }
    view.Owner().SetActive(true);
    return &view;
}

const Ref<SceneObject>& TemplateScrollerController::ChooseTemplate(int32_t dataIndex) {
    const Ref<ModelBase> item = ItemAt(dataIndex);
    Ref<ModelBase> chooser = item;
    if (item && !TemplateName.empty())
        if (const auto inner = item->FindModel(DataKeyRoot::Parse(TemplateName).GetFullKey(), TypeOf<ModelBase>()))
            chooser = inner;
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

int32_t ChatScrollerController::GetNumberOfCells(Kestrune& scroller) {
    const int32_t count = ScrollerController::GetNumberOfCells(scroller);
    _lines.resize(static_cast<size_t>(count));
    return count;
}

float ChatScrollerController::GetCellViewSize(Kestrune& scroller, int32_t dataIndex) {
    const float width = Owner().Area.size.x - scroller.padding.left - scroller.padding.right;
    if (width != std::exchange(_width, width)) _lines.assign(_lines.size(), {});
    Line& line = _lines.at(static_cast<size_t>(dataIndex));
    const Ref<ModelBase> item = ItemAt(dataIndex);
    if (line.item != item) line = {item, MeasureHeight(*ChooseTemplate(dataIndex), item.As<IChatMessage>())};
    return line.height;
}

float ChatScrollerController::MeasureHeight(const SceneObject& cellTemplate, const Ref<IChatMessage>& message) {
    const float min = cellTemplate.Place.size.y;
    if (!message || !cellTemplate.Get<ChatItem>()) return min;
    Handle<ChatItem>& item = _measuring[KestruneCellView::Of(cellTemplate).cellIdentifier];
    if (!item) {
        const Ref<SceneObject> copy = cellTemplate.Instantiate(&Owner());
        copy->Name = "ChatItem(Template)";
        copy->Place.position = {0, 100000};
        if (auto* container = copy->Get<RelativeBindingContainer>()) container->SetBindingPermitted(false);
        item = copy->Get<ChatItem>();
    }
    if (!item->VerticalLayout || !item->MessageText) return min;
    item->MessageText->_text = message->GetMessageText();
    SceneObject& layout = *item->VerticalLayout;
    const float width = &layout == &item->Owner() ? _width : SizeIn(layout, {_width, 0}).x;
    return std::max(min, WantedHeightOf(layout, width).preferred);
}

} // namespace Brackwen::Client
