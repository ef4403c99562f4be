#pragma once
// Components that trigger actions when a list is scrolled, and ScrollRectSnap for scrolling to given cells.
//
//     {"type": "ScrollViewIndexChangeMessager", "Action": "song_chosen"}       // passes the index that it snapped to
//     {"type": "ScrollViewVisibilityChangedMessager", "Action": "songs_seen"}  // passes the visible range of indexes
//
//     {"type": "ScrollRectSnap", "ContainerIndexes": [0, 3, 6]}                   // SnapTo(2) scrolls to the seventh
//     {"type": "TapTipButton", "Pressed": [{"target": "List:ScrollRectSnap", "method": "SnapTo", "arguments": [2]}]}
#include "screens/ui/scroll/Kestrune.h"

namespace Brackwen::Client {

class UIActionRegistry;

class ScrollMessager : public Component {
public:
    static void Describe(DescriptionOf<ScrollMessager>& type);
    std::string Action;

protected:
    void SendAction(Value param) const;

private:
    Ref<UIActionRegistry> _actionRegistry;
};

class ScrollViewIndexChangeMessager final : public ScrollMessager {
public:
    static void Describe(DescriptionOf<ScrollViewIndexChangeMessager>& type);
    void Created() override;

private:
    void OnSnapped(const Ref<Kestrune>&, int32_t, int32_t dataIndex);
};

class ScrollViewVisibilityChangedMessager final : public ScrollMessager {
public:
    static void Describe(DescriptionOf<ScrollViewVisibilityChangedMessager>& type);
    void Created() override;

private:
    void OnVisibilityChanged(const Ref<KestruneCellView>& view);
};

// Scrolls a Kestrune whose cells are the existing children of its content.
class ScrollRectSnap final : public Component, public IKestruneDelegate {
public:
    static void Describe(DescriptionOf<ScrollRectSnap>& type);
    Client::TweenType TweenType = Client::TweenType::linear;
    float TweenTime = 0.25f;
    std::vector<int32_t> ContainerIndexes; // the children to which SnapTo() can scroll

    bool CanSnap() const { return static_cast<bool>(_list); }
    void SnapTo(int32_t index); // an index in ContainerIndexes; does nothing if it is out of range

    void Start() override;
    int32_t GetNumberOfCells(Kestrune& scroller) override;
    float GetCellViewSize(Kestrune& scroller, int32_t dataIndex) override;
    KestruneCellView* GetCellView(Kestrune&, int32_t, int32_t) override { return nullptr; }

private:
    Handle<Kestrune> _list;
};

} // namespace Brackwen::Client
