#pragma once
// The data providers that exist while a screen is open.
//
//     _providers.Add(*container, service, {{&TypeOf<ShopDataProvider>(), New<ShopIntent>()}});
//     _providers.Remove();
#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "screens/binding/IDataProvidingService.h"

namespace Brackwen::Client {

class ScreenDataProviders {
public:
    // Creates the data providers, initializes them with their intents, and adds them to the service, so that the screen
    // can find them. If a data provider fails, the screen opens without it.
    void Add(Container& container, const Ref<IDataProvidingService>& service, std::span<const TypeAndIntent> wanted) {
        _service = service;
        for (const TypeAndIntent& each : wanted) {
            try {
                const auto provider = container.Create(*each.type).Cast<BrackwenDataProviderBase>();
                provider->Initialize(each.intent);
                _active.push_back(provider);
                service->AddDataProvider(provider);
            } catch (...) {
                QzLogger::LogError("ScreenDataProviders", "Unable to instantiate data provider {0}: {1}",
                                   each.type->FullName(), MessageOf(std::current_exception()));
            }
        }
    }
    void Remove() {
        for (const auto& provider : std::exchange(_active, {})) _service->RemoveDataProvider(provider);
    }
    void RemoveAndDispose() {
        const auto removed = _active;
        Remove();
        for (const auto& provider : removed) provider->Dispose();
    }

    const std::vector<Ref<BrackwenDataProviderBase>>& Active() const noexcept { return _active; }

private:
    Ref<IDataProvidingService> _service;
    std::vector<Ref<BrackwenDataProviderBase>> _active;
};

} // namespace Brackwen::Client
