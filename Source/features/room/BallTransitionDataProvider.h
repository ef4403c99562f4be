#pragma once
// The curtain of balls between the lobby and a room, with a line of text on it.
//
//     const auto intent = New<BallTransitionIntent>();
//     intent->LoadingText = "Loading...";
//     panels->Open<BallTransitionDataProvider>(intent);
#include "screens/binding/Models.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

class BallTransitionIntent final : public Object, public IIntent {
public:
    std::string LoadingText;
};

class BallTransitionDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr DialogPlace cDialog{"GenericLoadingPanels/BallTransitionDialog", UILayerId::LoadingScreenLayer};
    static void Describe(DescriptionOf<BallTransitionDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
};

// An empty provider, because the panel of the first round's tutorial needs no data.
class ZidorFTUEDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<ZidorFTUEDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override {}
};

} // namespace Brackwen::Client
