#pragma once
// Fetches documents that are shared between players, and returns them as typed views (game/shared/SharedKey.h).
//
//     const auto club = co_await fetcher->FetchViewAsync<ClubZidorSharedView>(request, FetchOption::RetrieveValuesOnly);
//     const auto known = co_await fetcher->GetOrFetchViewAsync<ClubZidorSharedView>(request, …);   // fetches if needed
#include "game/shared/SharedValueViewResolver.h"
#include "session/MetaSessionProvider.h"

namespace Brackwen::Client {

// Thrown if the server's response doesn't contain the requested document.
class FetchedValueNotInResponseException : public Exception {
public:
    explicit FetchedValueNotInResponseException(Ref<FetchRequest> request = nullptr);
    const Ref<FetchRequest> Request;
};

class SharedValueFetcher final : public Object {
public:
    SharedValueFetcher(Ref<MetaSessionProvider> sessionProvider, Ref<SharedValueViewResolver> viewResolver,
                       Ref<IPersistencyStore> persistencyStore)
        : _sessionProvider(std::move(sessionProvider)), _viewResolver(std::move(viewResolver)),
          _persistencyStore(std::move(persistencyStore)) {}

    // Throws FetchedValueNotInResponseException if the server doesn't have the document.
    template<class TView> Task<Ref<TView>> FetchViewAsync(Ref<FetchRequest> request, FetchOption option) {
        const JsonValue document = co_await FetchDocument(request, option);
        co_return _viewResolver->ResolveView<TView>(request->SharedKey(), document);
    }
    // Returns a view of the stored document, or fetches the document if it isn't stored.
    template<class TView> Task<Ref<TView>> GetOrFetchViewAsync(Ref<FetchRequest> request, FetchOption option) {
        if (_persistencyStore->Contains(request->SharedKey().PersistenceID()))
            co_return GetLocalView<TView>(request->SharedKey());
        co_return co_await FetchViewAsync<TView>(request, option);
    }
    template<class TView> Ref<TView> GetLocalView(const ISharedKey& key) const {
        return _viewResolver->ResolveView<TView>(key);
    }
    // Returns the ids of the player and the player's club, read from the stored state.
    SharedKeyExternalIDs ExternalIDs() const;
    // Returns the document as JSON instead of a typed view.
    Task<JsonValue> FetchDocument(Ref<FetchRequest> request, FetchOption option);
    // Omits documents that the server doesn't have.
    Task<SharedViews> FetchViewsAsync(FetchRequests requests, FetchOption option);

private:
    Task<FetchedValues> Fetch(FetchRequests requests, FetchOption option) const;

    const Ref<MetaSessionProvider> _sessionProvider;
    const Ref<SharedValueViewResolver> _viewResolver;
    const Ref<IPersistencyStore> _persistencyStore;
};

} // namespace Brackwen::Client
