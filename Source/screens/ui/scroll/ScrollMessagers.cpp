#include "screens/ui/scroll/ScrollMessagers.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/UIActionRegistry.h"

namespace Brackwen::Client {

QZ_COMPONENT(ScrollViewIndexChangeMessager, ScrollMessager)
QZ_COMPONENT(ScrollViewVisibilityChangedMessager, ScrollMessager)

void ScrollRectSnap::Describe(DescriptionOf<ScrollRectSnap>& type) {
    using Self = ScrollRectSnap;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, TweenType, TweenTime, ContainerIndexes)
    type.Method("SnapTo", &Self::SnapTo, {"index"});
}

void ScrollMessager::Describe(DescriptionOf<ScrollMessager>& type) {
    type.Base<Component>();
    type.Field("Action", &ScrollMessager::Action);
    type.Injects(&ScrollMessager::_actionRegistry);
}

void ScrollMessager::SendAction(Value param) const { _actionRegistry->TriggerAction(Action, param); }

void ScrollViewIndexChangeMessager::Created() {
    if (auto* list = Owner().Get<Kestrune>())
        list->ScrollerSnapped.Add({this, &ScrollViewIndexChangeMessager::OnSnapped});
}

void ScrollViewIndexChangeMessager::OnSnapped(const Ref<Kestrune>&, int32_t, int32_t dataIndex) {
    SendAction(Value(IntParam{dataIndex}));
}

void ScrollViewVisibilityChangedMessager::Created() {
    if (auto* list = Owner().Get<Kestrune>())
        list->CellViewVisibilityChanged.Add({this, &ScrollViewVisibilityChangedMessager::OnVisibilityChanged});
}

void ScrollViewVisibilityChangedMessager::OnVisibilityChanged(const Ref<KestruneCellView>&) {
    auto* list = Owner().Get<Kestrune>();
    SendAction(Value(IntParams{{list->StartDataIndex(), list->EndDataIndex()}}));
}

void ScrollRectSnap::Start() {
    _list = Owner().Get<Kestrune>();
    if (_list) _list->SetDelegate(this);
}

void ScrollRectSnap::SnapTo(int32_t index) {
    if (_list && index >= 0 && index < std::ssize(ContainerIndexes))
        _list->JumpToDataIndex(ContainerIndexes[static_cast<size_t>(index)], 0, 0, true, TweenType, TweenTime);
}

int32_t ScrollRectSnap::GetNumberOfCells(Kestrune& scroller) {
    const auto& content = scroller.Owner().Get<ScrollView>()->_content;
    return content ? static_cast<int32_t>(content->Children().size()) : 0;
}

float ScrollRectSnap::GetCellViewSize(Kestrune& scroller, int32_t dataIndex) {
    return scroller.Owner().Get<ScrollView>()->_content->Children().at(static_cast<size_t>(dataIndex))->Place.size.y;
}

} // namespace Brackwen::Client
