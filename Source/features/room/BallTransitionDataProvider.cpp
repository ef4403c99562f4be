#include "features/room/BallTransitionDataProvider.h"

namespace Brackwen::Client {

void BallTransitionDataProvider::Describe(DescriptionOf<BallTransitionDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
}

void ZidorFTUEDataProvider::Describe(DescriptionOf<ZidorFTUEDataProvider>& type) {
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
}

void BallTransitionDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto transition = intent.As<BallTransitionIntent>())
        AddModel("LoadingText", New<StringModel>(transition->LoadingText));
}

} // namespace Brackwen::Client
