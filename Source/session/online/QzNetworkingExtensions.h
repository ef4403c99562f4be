#pragma once
// For requests that the client can't do without, and that can be repeated.
//
//     const QzHttpResponse manifest = co_await StartRequestWithRetryAsync(clock, http, {.Url = url});
#include "content/Names.h"
#include "engine/device/Http.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Client {

QZ_EXCEPTION(FetchConfigException, Exception, "Failed to get API");

// Sends the request up to four times, with breaks of a second and a half in all. Then throws FetchConfigException. What
// it gets may be a file, so each GET has five minutes.
Task<Engine::QzHttpResponse> StartRequestWithRetryAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                        Engine::QzHttpRequest request);

// Repeats the request for up to ten seconds if nobody answers. Then throws the QzHttpException of the last attempt.
Task<Engine::QzHttpResponse> StartRequestUntilAnsweredAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                            Engine::QzHttpRequest request);

// Whether the network is to blame: the request, or the last one of several, got no answer, an incomplete one, or one
// from a gateway that can't reach the server either.
bool IsWithoutAnswer(const std::exception_ptr& failure);

} // namespace Brackwen::Client
