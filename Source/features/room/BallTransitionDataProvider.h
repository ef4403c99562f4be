#pragma once
// The loading screen between the lobby and a room: a curtain of balls with a line of text.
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

// An empty data provider for ZidorFTUEPanel, because the panel needs no data. Currently unused.
class ZidorFTUEDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<ZidorFTUEDataProvider>& type);
    void Initialize(const Ref<IIntent>&) override {}
};

} // namespace Brackwen::Client
