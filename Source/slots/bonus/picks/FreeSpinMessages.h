#pragma once
// Messages about free spins and respins. A message isn't shown if the last reply doesn't contain the number for it.
//
//     "Banner": {"Type": "FreeSpinBannerMessageStrategy", "Tags": {"MessageObject": "Banner"}}
//     "wait Banner ShowInitialTriggerMessage"          after winning ten spins: shows "Value10" in "FreeSpinCounts"
//
//     "More": {"Type": "RetriggerMessageStrategy", "Tags": {"MessageObject": "More"},
//              "MetaData": {"MessageText": "<total> more free spins!", "SingleRetriggerMessageText": "One more free spin!"}}
//     "Total": {"Type": "FreeSpinTotalWinMessageStrategy", "Tags": {"MessageObject": "Total"},
//               "MetaData": {"MessageText": "You won <total>!", "MessageTextIfNoWin": "Better luck next time!"}}
//     "wait More Init", …, "wait More ShowMessage"     then HideMessage, as for all messages (MessageStrategy.h)
#include "slots/controls/MessageStrategy.h"

namespace ZodaDerira2::Strategies {

class FreeSpinBannerMessageStrategy final : public AMessageStrategy {
public:
    static void Describe(DescriptionOf<FreeSpinBannerMessageStrategy>& type);
    Routine Init() override { return HideMessage(); }
    Routine ShowMessage() override { return HideMessage(); } // the banner is shown by ShowInitialTriggerMessage
    Routine HideMessage() override;

private:
    Routine ShowInitialTriggerMessage();
    Routine ShowRetriggerMessage() { return ShowInitialTriggerMessage(); }
    void SetTextMesh() {} // called by sequences; does nothing, because the banner has no text

    Handle<SceneObject> MessageObject;
    std::string FreeSpinValuePrefix = "Value", FreeSpinCountsName = "FreeSpinCounts";
};

class RetriggerMessageStrategy : public MessageStrategy {
public:
    static void Describe(DescriptionOf<RetriggerMessageStrategy>& type);
    Routine ShowMessage() override;
    bool EvaluateRetriggerComponent() const { return Game().Models.IsTriggered(FreeSpinTriggerName); }
    int32_t GetTotalRetriggerAmount() const; // number of spins added by the last reply, or -1

protected:
    std::string FreeSpinTriggerName = "FreeSpinState", SingleRetriggerMessageText;
    bool IsBoostedRetrigger = false; // whether the spins are in the model of boosted free spins
};
class BoostedRetriggerMessageStrategy final : public RetriggerMessageStrategy {
public:
    static void Describe(DescriptionOf<BoostedRetriggerMessageStrategy>& type);
    BoostedRetriggerMessageStrategy() { IsBoostedRetrigger = true; }
};

class RespinTotalMessageStrategy final : public MessageStrategy {
public:
    static void Describe(DescriptionOf<RespinTotalMessageStrategy>& type);
    Routine ShowMessage() override;
};

class FreeSpinTotalWinMessageStrategy final : public MessageStrategy {
public:
    static void Describe(DescriptionOf<FreeSpinTotalWinMessageStrategy>& type);
    Routine ShowMessage() override;

private:
    std::string MessageTextIfNoWin;
    bool OnlyShowOnWin = false;
};

} // namespace ZodaDerira2::Strategies
