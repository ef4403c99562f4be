#include "session/SharedValueFetcher.h"

#include "game/MetaSimulation.h"
#include "runtime/text/Format.h"

namespace Brackwen::Client {

FetchedValueNotInResponseException::FetchedValueNotInResponseException(Ref<FetchRequest> request)
    : Exception(Format("The fetch request '{0}' did not get a response with key '{1}'", request,
                       request ? request->SharedKey().ToString() : "")),
      Request(std::move(request)) {}

Task<FetchedValues> SharedValueFetcher::Fetch(FetchRequests requests, FetchOption option) const {
    const Ref<IMetaServerSession>& session = _sessionProvider->Session();
    if (!session) throw InvalidOperationException("Fetch request made before the player has signed in");
    return session->Fetch(std::move(requests), option);
}

Task<JsonValue> SharedValueFetcher::FetchDocument(Ref<FetchRequest> request, FetchOption option) {
    const FetchedValues values = co_await Fetch({request}, option);
    if (const JsonValue* document = values.Find(&request->SharedKey())) co_return *document;
    throw FetchedValueNotInResponseException(request);
}

SharedKeyExternalIDs SharedValueFetcher::ExternalIDs() const {
    Ref<MetaSimulation> sim;
    if (!_persistencyStore->TryLoad<MetaSimulation>(MetaSimulation::PID(), PersistentLoadOp::ReadOnly, sim))
        throw InvalidOperationException("Fetch request made before the meta sim was ready");
    return sim->SharedExternalIDs();
}

Task<SharedViews> SharedValueFetcher::FetchViewsAsync(FetchRequests requests, FetchOption option) {
    SharedViews views;
    for (const auto& [key, document] : co_await Fetch(std::move(requests), option))
        views.Add(key, _viewResolver->ResolveView(*key, document));
    co_return views;
}

} // namespace Brackwen::Client
