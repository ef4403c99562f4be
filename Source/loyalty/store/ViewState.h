#pragma once
// The states of the store: what it shows, why it closed, and what it says when the service refuses.
//
//     const AwardsViewState state = ReadViewState("Details:1234");
//     const AwardsDialog dialog = DialogFor(answer.Get());
#include "core/localization/Translated.h"
#include "loyalty/network/Records.h"

namespace Orvenna {

enum class AwardsView : int32_t {
    None,
    Login,
    Info,
    Home,
    Explore,
    Partner,
    Collection,
    Category,
    Price,
    Saved,
    Awards,
    Wallet,
    History,
    Destination,
    Details,
    WalletDetails,
    Purchase,
    Celebrate
};
void Describe(DescriptionOf<AwardsView>& type);

// Finds a view by its name or number. `ignoresCase` applies to the name.
std::optional<AwardsView> FindView(std::string_view name, bool ignoresCase);

enum class AwardsStoreCloseReason : int32_t {
    None,   // the store is open
    Closed, // the player has closed it
    NetworkError,
    AuthenticationRequired // a player without an account wants to buy
};
void Describe(DescriptionOf<AwardsStoreCloseReason>& type);

struct AwardsViewState {
    AwardsView View = AwardsView::None;
    std::string ID; // the id of the section, offer or transaction that the view is about
    AwardsStoreCloseReason CloseReason = AwardsStoreCloseReason::None;

    std::string Name() const;
    std::string Title() const; // as players read it on the button that leads back there
};

// "Details:1234", or {"AwardsView": 14, "ID": "1234"}. Anything else is read as AwardsView::None.
AwardsViewState ReadViewState(std::string_view context);

struct AwardsDialog {
    std::string Title, Body;
    std::string Action = Translated("Okay");
};

// `answer` is what the service refused with, or null if there was no answer.
AwardsDialog DialogFor(const ResponseModel* answer);

} // namespace Orvenna
