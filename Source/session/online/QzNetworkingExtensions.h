#pragma once
// For what the client can't do without, and can ask for twice.
//
//     const QzHttpResponse manifest = co_await StartRequestWithRetryAsync(clock, http, {.Url = url});
#include "content/Names.h"
#include "engine/device/Http.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Client {

QZ_EXCEPTION(FetchConfigException, Exception, "Failed to get API");

// Sends the request up to four times, in a second and a half. Then it raises FetchConfigException.
Task<Engine::QzHttpResponse> StartRequestWithRetryAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                        Engine::QzHttpRequest request);

// Whether the network is to blame: nobody answered the request, or the last one of several, or not to the end, or only
// a gateway that doesn't reach the server either.
bool IsWithoutAnswer(const std::exception_ptr& failure);

} // namespace Brackwen::Client
