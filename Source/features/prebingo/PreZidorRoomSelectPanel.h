#pragma once
// The screen that shows the rooms of a casino in a scrollable row.
//
//     {"type": "PreZidorRoomSelectPanel", "_roomScroller": "Rooms:ScrollView", "_bookendTemplate": "UI/PreZidor/Bookend"}
//
// The row's ScrollSnapBinder calls OnRoomsScrollViewPopulate after it has filled the row.
#include "engine/ui/ScrollView.h"
#include "features/prebingo/PrebingoPanel.h"
#include "screens/ui/transitions/TimelineTransitions.h"

namespace Brackwen::Client {

class PreZidorRoomSelectPanel final : public PrebingoPanel {
public:
    static void Describe(DescriptionOf<PreZidorRoomSelectPanel>& type);

    Handle<ScrollView> _roomScroller;
    Ref<SceneObject> _bookendTemplate;                  // shown after the last room; may be null
    Handle<DialogTransitionTimeline> _dialogTransition; // may be null
    Handle<TimelinePlayer> _backButtonOutro;            // played when the back button closes the screen; may be null

    void Created() override;
    void Show() override;
    void OnBackButtonPressed() override;
    void OnRoomsScrollViewPopulate();

private:
    int32_t RoundelLayer() const override { return 45; }
    void Listen() override;
    void OnClose();
    void OnScrollTo(int32_t page);
    void OnSelection(int32_t page);

    Handle<SceneObject> _bookend;
};

} // namespace Brackwen::Client
