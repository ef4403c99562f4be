#pragma once
// A long list that only has objects for the cells that are seen, and uses them again for the next ones.
//
//     {"type": "ScrollView", "_horizontal": false}, {"type": "Mask"}, {"type": "Kestrune", "spacing": 12}
//
//     class Songs : public Component, public IKestruneDelegate { … };         // or a ScrollerController: for models
//     list->SetDelegate(songs);                                               // filled in the next frame
//     list->JumpToDataIndex(40, 0.5f, 0.5f, true, TweenType::easeOutQuad, 0.3f, [] { … });     // into the middle
//
// Positions are distances from the start of the content: from its top, or from its left in a horizontal list. Cells
// follow one another; the first one that is seen may begin before the view. An endless list (`loop`) repeats its data
// at least three times, and begins in the middle: cell indexes count all repetitions, data indexes only the data.
#include "core/weak/WeakEvent.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "screens/EngineNames.h"
#include "screens/ui/scroll/TweenType.h"

namespace Brackwen::Client {

class Kestrune;

// The base of components that show a cell.
class KestruneCellView : public Component {
public:
    static void Describe(DescriptionOf<KestruneCellView>& type);
    static KestruneCellView& Of(const SceneObject& cellTemplate); // throws if it isn't one

    std::string cellIdentifier; // identifies the template: a cell is only used again for the same template
    int32_t cellIndex = 0, dataIndex = 0;
    bool active = false;

    virtual void RefreshCellView() {}
};

// Provides the cells of a list.
class IKestruneDelegate {
public:
    virtual ~IKestruneDelegate() = default;
    virtual int32_t GetNumberOfCells(Kestrune& scroller) = 0;
    virtual float GetCellViewSize(Kestrune& scroller, int32_t dataIndex) = 0; // along the list
    // Usually one from the scroller's own GetCellView; null leaves the place empty.
    virtual KestruneCellView* GetCellView(Kestrune& scroller, int32_t dataIndex, int32_t cellIndex) = 0;
};

class Kestrune final : public Component {
public:
    enum class ScrollDirectionEnum : int32_t { Vertical, Horizontal };
    enum class ScrollbarVisibilityEnum : int32_t { OnlyIfNeeded, Always, Never };
    enum class CellViewPositionEnum : int32_t { Before, After };

    static void Describe(DescriptionOf<Kestrune>& type);

    ScrollDirectionEnum scrollDirection = ScrollDirectionEnum::Vertical;
    // For chats: a list that is shorter than its view is at the end of the view. If the last cell is seen when others
    // are added, the list moves on to the new last one.
    bool scrollInversion = false;
    bool autoConfigureScrollRectDirection = true;
    Padding padding;
    float spacing = 0;
    ScrollbarVisibilityEnum scrollbarVisibility = ScrollbarVisibilityEnum::OnlyIfNeeded;
    // The object that contains the cells; if null, the list creates one. If it is a Row or Column, the list copies its
    // spacing and padding, and needs a delegate that returns no cells: the object's children are the cells.
    Handle<SceneObject> customContainer;

    bool snapping = false;                                // the list always comes to rest at a cell
    float snapVelocityThreshold = 0;                      // the speed at which it begins to do so
    float snapWatchOffset = 0;                            // the point of the view, from 0 to 1, whose cell is chosen
    float snapJumpToOffset = 0, snapCellCenterOffset = 0; // where the cell comes to rest: see JumpToDataIndex
    bool snapUseCellSpacing = false;
    TweenType snapTweenType = TweenType::immediate;
    float snapTweenTime = 0;

    Core::WeakEvent<Ref<KestruneCellView>> CellViewVisibilityChanged, CellViewWillRecycle;
    Core::WeakEvent<Ref<Kestrune>> ScrollerScrolled;
    Core::WeakEvent<Ref<Kestrune>, int32_t, int32_t> ScrollerSnapped; // the cell's index, and that of its data
    Core::WeakEvent<Ref<Kestrune>, bool> ScrollerScrollingChanged, ScrollerTweeningChanged;

    void SetDelegate(IKestruneDelegate* delegate); // a component; the list doesn't keep it alive
    int32_t NumberOfCells();

    bool Loop() const noexcept { return loop; }
    void SetLoop(bool isEndless); // visible cells stay where they are

    float ScrollPosition() const;
    void SetScrollPosition(float position); // clamped to the possible ones
    float ScrollSize() const;               // the greatest scroll position
    float ScrollRectSize() const;           // the length of the view, along the list
    bool IsScrolling() const noexcept { return _isScrolling; }
    bool IsTweening() const { return GetWorld().Animations.IsRunning(_tween); }

    // The cells that are seen now.
    int32_t StartCellViewIndex() const noexcept { return _firstActive; }
    int32_t EndCellViewIndex() const noexcept { return _lastActive; }
    int32_t StartDataIndex() { return DataIndexOf(_firstActive); }
    int32_t EndDataIndex() { return DataIndexOf(_lastActive); }
    std::vector<KestruneCellView*> GetActiveCellViews() const; // from the first to the last
    KestruneCellView* GetCellViewByDataIndex(int32_t dataIndex) const;

    // Returns a free cell of the same template, or else a new one.
    KestruneCellView& GetCellView(const SceneObject& cellTemplate);

    void ReloadData(bool keepPosition = false, float scrollPositionFactor = 0); // fills all cells again
    void ForceResize(bool keepPosition = true); // requests all sizes again; cells that stay in view aren't filled again
    void RefreshActiveCellViews();
    void ClearAll(); // destroys all cells, until the list is reloaded

    // Moves the point `cellOffset` of the cell to the point `scrollerOffset` of the view. In both, 0 is the start and 1
    // the end.
    void JumpToDataIndex(int32_t dataIndex, float scrollerOffset, float cellOffset, bool useSpacing,
                         TweenType tweenType, float tweenTime, std::function<void()> jumpComplete = nullptr);
    void Snap() { SnapBy(0); }
    void SnapBy(int32_t cells);         // this many cells beyond the one at which it would come to rest
    void SnapToCell(int32_t cellIndex); // the list mustn't be empty

    float GetScrollPositionForCellViewIndex(int32_t cellViewIndex, CellViewPositionEnum insertPosition) const;
    float GetScrollPositionForDataIndex(int32_t dataIndex, CellViewPositionEnum insertPosition) const;
    int32_t GetCellViewIndexAtPosition(float position) const;

    void Created() override;
    void Update() override;
    void Animate() override; // new cells are started right after this, and bound before they are drawn

private:
    bool IsHorizontal() const noexcept { return scrollDirection == ScrollDirectionEnum::Horizontal; }
    float LeadingPadding() const noexcept { return IsHorizontal() ? padding.left : padding.top; }
    float TrailingPadding() const noexcept { return IsHorizontal() ? padding.right : padding.bottom; }
    int32_t CellCount() const noexcept { return static_cast<int32_t>(_ends.size()); }
    int32_t DataIndexOf(int32_t cellIndex);
    float Velocity() const;
    float ContentSize() const; // along the list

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
    IKestruneDelegate* _delegate = nullptr; // implemented by that component
    bool _reloadData = false;

    std::vector<float> _ends; // the end of each cell, as the distance from the leading padding
    int32_t _blockCells = 0;  // cells in each of the three blocks of an endless list; else 0
    float _slack = 0;         // the empty space before a short list at the end of its view

    std::vector<Handle<KestruneCellView>> _active, _recycled; // the active ones in order
    int32_t _firstActive = 0, _lastActive = 0;

    float _lastViewSize = 0, _lastPosition = 0;
    ScrollbarVisibilityEnum _lastScrollbarVisibility = ScrollbarVisibilityEnum::OnlyIfNeeded;
    bool _isScrolling = false;
    bool _isSetByCode = false; // SetScrollPosition was called since the last frame
    bool _isUnsettled = false; // the player has moved it since it last came to rest at a cell
    TweenId _tween;
    std::optional<bool> _inertiaBeforeSnap; // the view's own setting, stored while the list snaps
};
void Describe(DescriptionOf<Kestrune::ScrollDirectionEnum>& type);
void Describe(DescriptionOf<Kestrune::ScrollbarVisibilityEnum>& type);

} // namespace Brackwen::Client
