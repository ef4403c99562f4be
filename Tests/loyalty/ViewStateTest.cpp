#include "loyalty/store/ViewState.h"

namespace Orvenna::Testing {

TEST(ViewState, IsParsedFromTheGamesContextString) {
    const struct {
        const char* context;
        AwardsView view;
        const char* id;
    } cases[] = {
        {"Details:1234", AwardsView::Details, "1234"},
        {" Wallet ", AwardsView::Wallet, ""},
        {"14:7:8", AwardsView::Details, "7"},
        {R"({"AwardsView": 14, "ID": "9", "CloseReason": 2})", AwardsView::Details, "9"},
        {"wallet:1", AwardsView::None, ""},
        {":1", AwardsView::None, ""},
    };
    for (const auto& [context, view, id] : cases) {
        const AwardsViewState state = ReadViewState(context);
        EXPECT_EQ(state.View, view) << context;
        EXPECT_EQ(state.ID, id) << context;
        EXPECT_EQ(state.CloseReason, AwardsStoreCloseReason::None) << context;
    }
}

TEST(ViewState, ErrorDialogsShowTheServicesTextOrADefault) {
    const struct {
        const char *title, *message, *shownTitle, *shownBody;
    } cases[] = {
        {"", "", "Rewards Error", "We can't connect"},
        {"Oh", "failed: SPErrorTypeID = 9400", "Oh", "This reward is sold out!  Try back later."},
        {"", "SPErrorTypeID=9550", "Email Already in Use", "That email is already in use"},
        {"", "SPErrorTypeID=99999999999999", "Rewards Error", "Sorry, something went wrong."},
        {"", "Closed on Sundays", "Rewards Error", "Closed on Sundays"},
    };
    for (const auto& [title, message, shownTitle, shownBody] : cases) {
        const Ref<ResponseModel> answer = New<ResponseModel>();
        answer->DisplayTitle = title, answer->Message = message;
        const AwardsDialog dialog = DialogFor(answer.Get());
        EXPECT_EQ(dialog.Title, shownTitle) << message;
        EXPECT_TRUE(dialog.Body.starts_with(shownBody)) << dialog.Body;
        EXPECT_EQ(dialog.Action, "Okay");
    }
    EXPECT_TRUE(DialogFor(nullptr).Body.starts_with("We can't connect with our servers right now.  Please"));
}

} // namespace Orvenna::Testing
