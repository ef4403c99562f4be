#pragma once
// A scrolling list that only has objects for its visible cells. Cells that leave the view are reused for new ones.
//
//     {"type": "ScrollView", "_horizontal": false}, {"type": "Mask"}, {"type": "Kestrune", "spacing": 12}
//
//     class Songs : public Component, public IKestruneDelegate { … };         // or a ScrollerController for models
//     list->SetDelegate(songs);                                               // filled in the next frame
//     list->JumpToDataIndex(40, 0.5f, 0.5f, true, TweenType::easeOutQuad, 0.3f, [] { … });     // centres it
//
// Positions are distances from the start of the content: from its top, or from its left edge in a horizontal list. The
// first visible cell may start before the view. An endless list (`loop`) repeats its data at least three times and
// starts in the middle. Cell indexes count all repetitions, data indexes only the data.
#include "core/weak/WeakEvent.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "screens/EngineNames.h"
#include "screens/ui/scroll/TweenType.h"

namespace Brackwen::Client {

class Kestrune;

// Base class of the components that show a cell.
class KestruneCellView : public Component {
public:
    static void Describe(DescriptionOf<KestruneCellView>& type);
    static KestruneCellView& Of(const SceneObject& cellTemplate); // throws if the template has no KestruneCellView

    std::string cellIdentifier; // identifies the template; a cell is only reused for the same template
    int32_t cellIndex = 0, dataIndex = 0;
    bool active = false;

    virtual void RefreshCellView() {}
};

// Provides the cells of a list.
class IKestruneDelegate {
public:
    virtual ~IKestruneDelegate() = default;
    virtual int32_t GetNumberOfCells(Kestrune& scroller) = 0;
    virtual float GetCellViewSize(Kestrune& scroller, int32_t dataIndex) = 0; // in the scroll direction
    // Returns a cell, usually from Kestrune::GetCellView(). If it returns null, the cell's place stays empty.
    virtual KestruneCellView* GetCellView(Kestrune& scroller, int32_t dataIndex, int32_t cellIndex) = 0;
};

class Kestrune final : public Component {
public:
    enum class ScrollDirectionEnum : int32_t { Vertical, Horizontal };
    enum class ScrollbarVisibilityEnum : int32_t { OnlyIfNeeded, Always, Never };
    enum class CellViewPositionEnum : int32_t { Before, After };

    static void Describe(DescriptionOf<Kestrune>& type);

    ScrollDirectionEnum scrollDirection = ScrollDirectionEnum::Vertical;
    // For chats: a list that is shorter than its view is aligned to the end of the view. If the last cell is visible
    // when others are added, the list scrolls to the new last cell.
    bool scrollInversion = false;
    bool autoConfigureScrollRectDirection = true;
    Padding padding;
    float spacing = 0;
    ScrollbarVisibilityEnum scrollbarVisibility = ScrollbarVisibilityEnum::OnlyIfNeeded;
    // The object that contains the cells. If null, the list creates one. If it is a Row or Column, its children are the
    // cells: the list copies its spacing and padding, and the delegate must return null for all cells.
    Handle<SceneObject> customContainer;

    bool snapping = false;                                // the list always comes to rest at a cell
    float snapVelocityThreshold = 0;                      // maximum speed at which the list snaps
    float snapWatchOffset = 0;                            // point of the view, from 0 to 1, that selects the cell
    float snapJumpToOffset = 0, snapCellCenterOffset = 0; // where the cell comes to rest, as in JumpToDataIndex()
    bool snapUseCellSpacing = false;
    TweenType snapTweenType = TweenType::immediate;
    float snapTweenTime = 0;

    Core::WeakEvent<Ref<KestruneCellView>> CellViewVisibilityChanged, CellViewWillRecycle;
    Core::WeakEvent<Ref<Kestrune>> ScrollerScrolled;
    Core::WeakEvent<Ref<Kestrune>, int32_t, int32_t> ScrollerSnapped; // arguments: the cell index and the data index
    Core::WeakEvent<Ref<Kestrune>, bool> ScrollerScrollingChanged, ScrollerTweeningChanged;

    void SetDelegate(IKestruneDelegate* delegate); // must be a component; the list doesn't keep it alive
    int32_t NumberOfCells();

    bool Loop() const noexcept { return loop; }
    void SetLoop(bool isEndless); // visible cells stay where they are

    float ScrollPosition() const;
    void SetScrollPosition(float position); // clamped to the valid range
    float ScrollSize() const;               // the maximum scroll position
    float ScrollRectSize() const;           // length of the view in the scroll direction
    bool IsScrolling() const noexcept { return _isScrolling; }
    bool IsTweening() const { return GetWorld().Animations.IsRunning(_tween); }

    // The range of visible cells.
    int32_t StartCellViewIndex() const noexcept { return _firstActive; }
    int32_t EndCellViewIndex() const noexcept { return _lastActive; }
    int32_t StartDataIndex() { return DataIndexOf(_firstActive); }
    int32_t EndDataIndex() { return DataIndexOf(_lastActive); }
    std::vector<KestruneCellView*> GetActiveCellViews() const; // from the first to the last
    KestruneCellView* GetCellViewByDataIndex(int32_t dataIndex) const;

    // Returns a free cell of the same template, or a new one if there is none.
    KestruneCellView& GetCellView(const SceneObject& cellTemplate);

    void ReloadData(bool keepPosition = false, float scrollPositionFactor = 0); // refills all cells
    void ForceResize(bool keepPosition = true); // measures all cells again, but doesn't refill those that stay visible
    void RefreshActiveCellViews();
    void ClearAll(); // destroys all cells; they are created again when the list is reloaded

    // Scrolls the list so that the point `cellOffset` of the cell is at the point `scrollerOffset` of the view. For
    // both, 0 is the start and 1 the end.
    void JumpToDataIndex(int32_t dataIndex, float scrollerOffset, float cellOffset, bool useSpacing,
                         TweenType tweenType, float tweenTime, std::function<void()> jumpComplete = nullptr);
    void Snap() { SnapBy(0); }
    void SnapBy(int32_t cells);         // snaps to the cell that is `cells` after the one that Snap() chooses
    void SnapToCell(int32_t cellIndex); // the list mustn't be empty

    float GetScrollPositionForCellViewIndex(int32_t cellViewIndex, CellViewPositionEnum insertPosition) const;
    float GetScrollPositionForDataIndex(int32_t dataIndex, CellViewPositionEnum insertPosition) const;
    int32_t GetCellViewIndexAtPosition(float position) const;

    void Created() override;
    void Update() override;
    void Animate() override; // new cells are started right after this call, so they are bound before they are drawn

private:
    bool IsHorizontal() const noexcept { return scrollDirection == ScrollDirectionEnum::Horizontal; }
    float LeadingPadding() const noexcept { return IsHorizontal() ? padding.left : padding.top; }
    float TrailingPadding() const noexcept { return IsHorizontal() ? padding.right : padding.bottom; }
    int32_t CellCount() const noexcept { return static_cast<int32_t>(_ends.size()); }
    int32_t DataIndexOf(int32_t cellIndex);
    float Velocity() const;
    float ContentSize() const; // in the scroll direction

    void MeasureCells();
    void PlaceContent();
    void PlaceCell(KestruneCellView& view) const;
    void Wrap();

    void ShowCells();
    void AddCell(int32_t cellIndex, size_t place);
    void Recycle(KestruneCellView& view);
    void RecycleAll();

    void Jump(int32_t dataIndex, float scrollerOffset, float cellOffset, bool useSpacing, TweenType tweenType,
              float tweenTime, std::function<void()> jumpComplete);
    float FindJumpTarget(int32_t dataIndex, float offset, bool useSpacing);
    void EndTween(const std::function<void()>& complete);
    void EndSnap();

    bool loop = false;
    Handle<ScrollView> _view;
    Handle<SceneObject> _container;
    Handle<Component> _delegateOwner;
    IKestruneDelegate* _delegate = nullptr; // implemented by `_delegateOwner`
    bool _reloadData = false;

    std::vector<float> _ends; // the end of each cell, measured from the leading padding
    int32_t _blockCells = 0;  // number of cells in each of the three blocks of an endless list; otherwise 0
    float _slack = 0;         // empty space before a short list that is aligned to the end of its view

    std::vector<Handle<KestruneCellView>> _active, _recycled; // _active is in the order of the list
    int32_t _firstActive = 0, _lastActive = 0;

    float _lastViewSize = 0, _lastPosition = 0;
    float _shownPosition = 0; // the scroll position for which the cells were last placed
    ScrollbarVisibilityEnum _lastScrollbarVisibility = ScrollbarVisibilityEnum::OnlyIfNeeded;
    bool _isScrolling = false;
    bool _isSetByCode = false; // SetScrollPosition() has been called since the last frame
    bool _isUnsettled = false; // the player has moved the list since it last snapped to a cell
    TweenId _tween;
    std::optional<bool> _inertiaBeforeSnap; // the view's own setting; only stored while the list snaps
};
void Describe(DescriptionOf<Kestrune::ScrollDirectionEnum>& type);
void Describe(DescriptionOf<Kestrune::ScrollbarVisibilityEnum>& type);

} // namespace Brackwen::Client
