#include "screens/ui/scroll/Kestrune.h"

#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace Brackwen::Client {

using ScrollDirectionEnum = Kestrune::ScrollDirectionEnum;
using ScrollbarVisibilityEnum = Kestrune::ScrollbarVisibilityEnum;
QZ_ENUMERATION(ScrollDirectionEnum, Vertical, Horizontal)
QZ_ENUMERATION(ScrollbarVisibilityEnum, OnlyIfNeeded, Always, Never)

QZ_COMPONENT(KestruneCellView, Component, cellIdentifier)
QZ_COMPONENT(Kestrune, Component, scrollDirection, scrollInversion, autoConfigureScrollRectDirection, padding, spacing,
             loop, scrollbarVisibility, customContainer, snapping, snapVelocityThreshold, snapWatchOffset,
             snapJumpToOffset, snapCellCenterOffset, snapUseCellSpacing, snapTweenType, snapTweenTime)

KestruneCellView& KestruneCellView::Of(const SceneObject& cellTemplate) {
    if (auto* view = cellTemplate.Get<KestruneCellView>()) return *view;
    throw ArgumentException(cellTemplate.Name + " can't be a cell: it has no KestruneCellView.");
}

void Kestrune::Created() {
    _view = Owner().Get<ScrollView>();
    if (!_view) throw InvalidOperationException(Owner().Name + " has a Kestrune, but no ScrollView for it.");
    if (autoConfigureScrollRectDirection) {
        _view->_horizontal = IsHorizontal();
        _view->_vertical = !IsHorizontal();
    }
    _container = customContainer;
    if (!_container) {
        if (_view->_content) GetWorld().DestroyNow(*_view->_content);
        const Ref<SceneObject> container = New<SceneObject>();
        container->Name = "Container";
        container->Place = {.anchorMin = {0, IsHorizontal() ? 0.0f : 1.0f},
                            .anchorMax = {IsHorizontal() ? 0.0f : 1.0f, 1},
                            .pivot = {0, 1},
                            .size = {}};
        container->SetParent(&Owner());
        _container = container.Get();
    } else if (const auto* group = _container->Get<Line>()) {
        spacing = group->_spacing;
        padding = group->_padding;
    }
    _view->_content = _container;
}

void Kestrune::SetDelegate(IKestruneDelegate* delegate) {
    _delegate = delegate;
    _delegateOwner = dynamic_cast<Component*>(delegate);
    _reloadData = true;
}

int32_t Kestrune::NumberOfCells() { return _delegateOwner ? _delegate->GetNumberOfCells(*this) : 0; }

int32_t Kestrune::DataIndexOf(int32_t cellIndex) {
    const int32_t count = NumberOfCells();
    return count > 0 ? cellIndex % count : cellIndex;
}

float Kestrune::ScrollRectSize() const { return IsHorizontal() ? Owner().Area.size.x : Owner().Area.size.y; }

float Kestrune::ContentSize() const {
    const Vec2 content = AreaInParent(*_container).size;
    return IsHorizontal() ? content.x : content.y;
}
float Kestrune::ScrollSize() const { return std::max(0.0f, ContentSize() - ScrollRectSize()); }

float Kestrune::ScrollPosition() const {
    const Rect view = Owner().Area, content = AreaInParent(*_container);
    return IsHorizontal() ? view.min.x - content.min.x : content.min.y + content.size.y - view.min.y - view.size.y;
}

void Kestrune::SetScrollPosition(float position) {
    const float by = std::clamp(position, 0.0f, ScrollSize()) - ScrollPosition();
    _view->Shift(IsHorizontal() ? Vec2{-by, 0} : Vec2{0, by});
    _isSetByCode = true;
}

float Kestrune::Velocity() const { return IsHorizontal() ? -_view->Velocity.x : _view->Velocity.y; }

void Kestrune::SetLoop(bool isEndless) {
    if (isEndless == std::exchange(loop, isEndless) || !_container) return;
    const auto startOfData = [this] { return GetScrollPositionForDataIndex(0, CellViewPositionEnum::Before); };
    const float offsetFromStart = ScrollPosition() - startOfData();
    ForceResize(false);
    SetScrollPosition(startOfData() + offsetFromStart);
}

// Positions and sizes.

void Kestrune::MeasureCells() {
    _ends.clear();
    _blockCells = 0;
    float end = 0;
    const int32_t count = NumberOfCells();
    for (int32_t i = 0; i < count; ++i) {
        end += _delegate->GetCellViewSize(*this, i) + (i > 0 ? spacing : 0);
        _ends.push_back(end);
    }
    if (!loop || end <= 0) return;
    // A block is at least as long as the view, so that its start and its end are never seen together.
    const auto copies = 1 + (end < ScrollRectSize() ? static_cast<int32_t>(std::ceil(ScrollRectSize() / end)) : 0);
    _blockCells = count * copies;
    while (CellCount() < 3 * _blockCells) _ends.push_back(_ends[_ends.size() - count] + end + spacing);
}

void Kestrune::PlaceContent() {
    const float length = (_ends.empty() ? 0 : _ends.back()) + LeadingPadding() + TrailingPadding();
    _slack = scrollInversion ? std::max(0.0f, ScrollRectSize() - length) : 0;
    Vec2& size = _container->Place.size;
    (IsHorizontal() ? size.x : size.y) = length + _slack;
}

void Kestrune::PlaceCell(KestruneCellView& view) const {
    const auto index = static_cast<size_t>(view.cellIndex);
    const float start = _slack + LeadingPadding() + (index > 0 ? _ends[index - 1] + spacing : 0);
    const float end = _slack + LeadingPadding() + _ends[index];
    Placement& place = view.Owner().Place;
    place.anchorMin = {0, IsHorizontal() ? 0.0f : 1.0f};
    place.anchorMax = {IsHorizontal() ? 0.0f : 1.0f, 1};
    if (IsHorizontal())
        SetOffsets(place, {{start, padding.bottom}, {end, -padding.top}});
    else
        SetOffsets(place, {{padding.left, -end}, {-padding.right, -start}});
}

float Kestrune::GetScrollPositionForCellViewIndex(int32_t cellViewIndex, CellViewPositionEnum insertPosition) const {
    const bool isBefore = insertPosition == CellViewPositionEnum::Before;
    if (_ends.empty() || (cellViewIndex <= 0 && isBefore)) return 0;
    const auto index = static_cast<size_t>(std::clamp(cellViewIndex, 0, CellCount() - 1));
    return LeadingPadding() + (isBefore ? (index > 0 ? _ends[index - 1] + spacing : 0) : _ends[index]);
}

float Kestrune::GetScrollPositionForDataIndex(int32_t dataIndex, CellViewPositionEnum insertPosition) const {
    return GetScrollPositionForCellViewIndex(_blockCells + dataIndex, insertPosition);
}

int32_t Kestrune::GetCellViewIndexAtPosition(float position) const {
    const auto found = std::ranges::lower_bound(_ends, position - LeadingPadding());
    return static_cast<int32_t>(std::min(found - _ends.begin(), std::ssize(_ends) - 1));
}

// An endless list jumps by one block before its end comes into view. All blocks look the same, so players don't notice.
void Kestrune::Wrap() {
    if (_blockCells == 0) return;
    const auto first = static_cast<size_t>(_blockCells);
    const float block = _ends[2 * first - 1] - _ends[first - 1], view = ScrollRectSize();
    const float start = LeadingPadding() + _ends[first - 1], position = ScrollPosition();
    const float by = position < start - view ? block : position > start + block ? -block : 0;
    if (by != 0) _view->Shift(IsHorizontal() ? Vec2{-by, 0} : Vec2{0, by});
}

// The cells.

void Kestrune::ReloadData(bool keepPosition, float scrollPositionFactor) {
    _reloadData = false;
    RecycleAll();
    ForceResize(keepPosition);
    if (!keepPosition && !loop) SetScrollPosition(ScrollSize() * scrollPositionFactor);
    ShowCells();
}

void Kestrune::ForceResize(bool keepPosition) {
    if (ScrollRectSize() <= 0) LayOutNow(Owner()); // a new list has no size yet
    const float before = ScrollPosition();
    const bool staysAtEnd = keepPosition && scrollInversion && before + _lastViewSize >= ContentSize() - 1;
    MeasureCells();
    PlaceContent();
    SetScrollPosition(staysAtEnd     ? ScrollSize()
                      : keepPosition ? before
                                     : GetScrollPositionForDataIndex(0, CellViewPositionEnum::Before));
    _lastViewSize = ScrollRectSize();
    ShowCells();
    for (KestruneCellView* view : GetActiveCellViews()) PlaceCell(*view);

    _lastScrollbarVisibility = scrollbarVisibility;
    const Handle<SceneObject>& bar = IsHorizontal() ? _view->_horizontalBar : _view->_verticalBar;
    const bool isNeeded = scrollbarVisibility == ScrollbarVisibilityEnum::OnlyIfNeeded && ScrollSize() > 0;
    if (bar) bar->SetActive(isNeeded || scrollbarVisibility == ScrollbarVisibilityEnum::Always);
}

void Kestrune::ShowCells() {
    _shownPosition = ScrollPosition();
    std::erase_if(_active, [](const auto& view) { return !view; });
    if (_ends.empty()) return RecycleAll();
    _firstActive = GetCellViewIndexAtPosition(ScrollPosition());
    _lastActive = GetCellViewIndexAtPosition(ScrollPosition() + ScrollRectSize());
    for (KestruneCellView* view : GetActiveCellViews())
        if (view->cellIndex < _firstActive || view->cellIndex > _lastActive) Recycle(*view);
    const int32_t kept = _active.empty() ? _firstActive : _active.front()->cellIndex;
    for (int32_t i = kept - 1; i >= _firstActive; --i) AddCell(i, 0); // in reverse, as each cell goes to the front
    for (int32_t i = kept; i <= _lastActive; ++i) {
        const auto at = std::ranges::lower_bound(_active, i, {}, [](const auto& view) { return view->cellIndex; });
        if (at == _active.end() || (*at)->cellIndex != i) AddCell(i, static_cast<size_t>(at - _active.begin()));
    }
}

void Kestrune::AddCell(int32_t cellIndex, size_t place) {
    if (NumberOfCells() == 0) return; // the data was removed after the list was measured
    const int32_t dataIndex = DataIndexOf(cellIndex);
    KestruneCellView* const view = _delegate->GetCellView(*this, dataIndex, cellIndex);
    if (!view) return;
    view->cellIndex = cellIndex;
    view->dataIndex = dataIndex;
    view->active = true;
    view->Owner().SetParent(_container.Get(), place == 0 ? 0 : SIZE_MAX); // later cells are drawn over earlier ones
    _active.insert(_active.begin() + static_cast<ptrdiff_t>(place), view);
    PlaceCell(*view);
    view->Owner().SetActive(true); // the delegate may have returned a recycled cell
    CellViewVisibilityChanged.Invoke(RefTo(view));
}

void Kestrune::Recycle(KestruneCellView& view) {
    const Ref<KestruneCellView> kept = RefTo(&view);
    CellViewWillRecycle.Invoke(kept);
    std::erase_if(_active, [&](const auto& each) { return each.Get() == &view; });
    _recycled.emplace_back(&view);
    view.Owner().SetActive(false);
    view.active = false;
    view.cellIndex = view.dataIndex = 0;
    CellViewVisibilityChanged.Invoke(kept);
}

// Puts the recycled cells before those that were already free. When the list is reloaded, each element then gets its
// own cell back, even while a finger touches it.
void Kestrune::RecycleAll() {
    const auto free = static_cast<ptrdiff_t>(_recycled.size());
    for (KestruneCellView* view : GetActiveCellViews()) Recycle(*view);
    std::rotate(_recycled.begin(), _recycled.begin() + free, _recycled.end());
    _firstActive = _lastActive = 0;
}

KestruneCellView& Kestrune::GetCellView(const SceneObject& cellTemplate) {
    const std::string& identifier = KestruneCellView::Of(cellTemplate).cellIdentifier;
    std::erase_if(_recycled, [](const auto& view) { return !view; });
    const auto found =
        std::ranges::find_if(_recycled, [&](const auto& view) { return view->cellIdentifier == identifier; });
    if (found == _recycled.end()) return *cellTemplate.Instantiate(_container.Get())->Get<KestruneCellView>();
    KestruneCellView& view = **found;
    _recycled.erase(found);
    return view;
}

std::vector<KestruneCellView*> Kestrune::GetActiveCellViews() const {
    std::vector<KestruneCellView*> views;
    for (const auto& view : _active)
        if (view) views.push_back(view.Get());
    return views;
}

KestruneCellView* Kestrune::GetCellViewByDataIndex(int32_t dataIndex) const {
    const std::vector<KestruneCellView*> views = GetActiveCellViews();
    const auto found = std::ranges::find(views, dataIndex, &KestruneCellView::dataIndex);
    return found == views.end() ? nullptr : *found;
}

void Kestrune::RefreshActiveCellViews() {
    for (KestruneCellView* view : GetActiveCellViews()) view->RefreshCellView();
}

void Kestrune::ClearAll() {
    for (auto* views : {&_active, &_recycled})
        for (const Handle<KestruneCellView>& view : std::exchange(*views, {}))
            if (view) GetWorld().DestroyNow(view->Owner());
}

// Each frame.

void Kestrune::Update() {
    if (_reloadData && _view) ReloadData();
}

void Kestrune::Animate() {
    if (!_view) return;
    if (ScrollRectSize() != _lastViewSize || scrollbarVisibility != _lastScrollbarVisibility) ForceResize();
    Wrap();
    const bool isScrolling = Velocity() != 0;
    if (isScrolling != std::exchange(_isScrolling, isScrolling))
        ScrollerScrollingChanged.Invoke(RefTo(this), isScrolling);
    const float position = ScrollPosition();
    const bool isSetByCode = std::exchange(_isSetByCode, false);
    if (position != std::exchange(_lastPosition, position)) {
        _isUnsettled = _isUnsettled || !isSetByCode;
        ScrollerScrolled.Invoke(RefTo(this));
    }
    if (ScrollPosition() != _shownPosition) ShowCells();
    const bool isSlow = !_view->IsDragged() && std::abs(Velocity()) <= snapVelocityThreshold;
    if (snapping && _isUnsettled && isSlow && !_inertiaBeforeSnap) Snap();
}

// Jumps.

void Kestrune::JumpToDataIndex(int32_t dataIndex, float scrollerOffset, float cellOffset, bool useSpacing,
                               TweenType tweenType, float tweenTime, std::function<void()> jumpComplete) {
    EndSnap(); // the jump replaces a snap in progress
    Jump(dataIndex, scrollerOffset, cellOffset, useSpacing, tweenType, tweenTime, std::move(jumpComplete));
}

void Kestrune::Jump(int32_t dataIndex, float scrollerOffset, float cellOffset, bool useSpacing, TweenType tweenType,
                    float tweenTime, std::function<void()> jumpComplete) {
    if (_reloadData) ReloadData();
    float offsetInCell = 0;
    if (cellOffset != 0 && dataIndex >= 0 && dataIndex < NumberOfCells()) {
        const bool isBetween = dataIndex > 0 && dataIndex < NumberOfCells() - 1;
        const float space = useSpacing ? spacing * (isBetween ? 2 : 1) : 0;
        offsetInCell = (_delegate->GetCellViewSize(*this, dataIndex) + space) * cellOffset;
    }
    const float end = FindJumpTarget(dataIndex, offsetInCell - scrollerOffset * ScrollRectSize(), useSpacing);

    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_tween);
    _view->Velocity = {};
    if (tweenType == TweenType::immediate || tweenTime <= 0) {
        SetScrollPosition(end);
        return EndTween(jumpComplete);
    }
    const auto step = [this, tweenType, start = ScrollPosition(), end](float t) {
        SetScrollPosition(t == 1 ? end : TweenBetween(tweenType, start, end, t));
    };
    _tween = tweens.Start({.target = this,
                           .seconds = tweenTime,
                           .ease = Ease::Linear,
                           .isUnscaled = true,
                           .step = step,
                           .done = [this, jumpComplete] { EndTween(jumpComplete); }});
    ScrollerTweeningChanged.Invoke(RefTo(this), true);
}

// Returns the scroll position to jump to. In an endless list, chooses the nearest copy of the cell.
float Kestrune::FindJumpTarget(int32_t dataIndex, float offset, bool useSpacing) {
    const auto before = CellViewPositionEnum::Before;
    const auto distance = [&](float target) { return std::abs(target - ScrollPosition()); };
    float target = GetScrollPositionForCellViewIndex(dataIndex, before) + offset;
    const int32_t step = _blockCells > 0 ? NumberOfCells() : 0;
    for (int32_t i = dataIndex + step; step > 0 && i < CellCount(); i += step)
        if (const float other = GetScrollPositionForCellViewIndex(i, before) + offset;
            distance(other) <= distance(target))
            target = other;
    return std::clamp(useSpacing ? target - spacing : target, 0.0f, ScrollSize());
}

void Kestrune::EndTween(const std::function<void()>& complete) {
    const Ref<Kestrune> keepAlive = RefTo(this);
    if (complete) complete();
    ScrollerTweeningChanged.Invoke(keepAlive, false);
}

void Kestrune::SnapBy(int32_t cells) {
    if (NumberOfCells() == 0 || _ends.empty()) return;
    const float watched = ScrollPosition() + ScrollRectSize() * std::clamp(snapWatchOffset, 0.0f, 1.0f);
    SnapToCell(GetCellViewIndexAtPosition(watched) + cells);
}

void Kestrune::SnapToCell(int32_t cellIndex) {
    EndSnap(); // cancels a snap to another cell
    _isUnsettled = false;
    _inertiaBeforeSnap = std::exchange(_view->_inertia, false);
    const int32_t cell = std::clamp(cellIndex, 0, CellCount() - 1), data = DataIndexOf(cell);
    Jump(data, snapJumpToOffset, snapCellCenterOffset, snapUseCellSpacing, snapTweenType, snapTweenTime,
         [this, cell, data] {
             EndSnap();
             ScrollerSnapped.Invoke(RefTo(this), cell, data);
         });
}

void Kestrune::EndSnap() {
    if (_inertiaBeforeSnap) _view->_inertia = *std::exchange(_inertiaBeforeSnap, std::nullopt);
}

} // namespace Brackwen::Client
