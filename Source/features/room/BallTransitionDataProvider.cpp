#include "features/room/BallTransitionDataProvider.h"

#include "core/logging/QzLogger.h"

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
    const auto transition = intent.As<BallTransitionIntent>();
    if (!transition) return;
    QzLogger::LogVerbose("BallTransitionDataProvider", "{0}", transition->LoadingText);
    AddModel("LoadingText", New<StringModel>(transition->LoadingText));
}

} // namespace Brackwen::Client
