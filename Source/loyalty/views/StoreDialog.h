#pragma once
// The base class of the store's dialogs. The store's template contains all dialogs. They are inactive until they open.
//
//     co_await dialog->Display({"Sold Out", "Try back later."});       // until the dialog has closed
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "loyalty/network/AwardsRecords.h"
#include "loyalty/store/ViewState.h"

namespace Orvenna {

class Award;

class StoreDialog : public Component {
public:
    static void Describe(DescriptionOf<StoreDialog>& type);

    bool IsOpen() const { return Owner().IsActiveSelf(); }
    bool HandleBackButtonPressed(); // closes the dialog; returns false if it wasn't open

    void Created() override;
    void Destroyed() override { _closed.reset(); } // destroys the coroutines that await the dialog

protected:
    Task<> Open();
    void Close();
    void Report(const std::string& event) const;
    virtual std::string Subject() const = 0; // name of the dialog in analytics events
    virtual Ref<Award> ReportedAward() const { return nullptr; }

private:
    std::optional<TaskCompletionSource<>> _closed;
};

class AwardControllerDialog : public StoreDialog {
public:
    static void Describe(DescriptionOf<AwardControllerDialog>& type);
    Handle<Label> _titleLabel, _bodyLabel, _actionLabel;
    Handle<ScrollView> _scrollRect; // scrolls a long body

    Task<> Display(AwardsDialog content);

private:
    std::string Subject() const override { return _title; }
    std::string _title;
};

} // namespace Orvenna
