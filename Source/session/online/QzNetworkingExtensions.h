#pragma once
// Functions that repeat failed requests. Only for requests that the client can't do without, and that may arrive twice.
//
//     const QzHttpResponse manifest = co_await StartRequestWithRetryAsync(clock, http, {.Url = url});
#include "content/Names.h"
#include "engine/device/Http.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Client {

QZ_EXCEPTION(FetchConfigException, Exception, "Failed to get API");

// Sends the request up to four times, with breaks of a second and a half in all. Then throws FetchConfigException. A
// GET may download a large file, so each attempt has five minutes, unless the request sets a timeout.
Task<Engine::QzHttpResponse> StartRequestWithRetryAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                        Engine::QzHttpRequest request);

// Repeats the request for up to ten seconds if nobody answers. Then throws the QzHttpException of the last attempt.
Task<Engine::QzHttpResponse> StartRequestUntilAnsweredAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                            Engine::QzHttpRequest request);

// Whether a request failed because of the network: there was no response, it was incomplete, or it came from a gateway
// that couldn't reach the server. The request's exception may also be the cause of `failure`.
bool IsWithoutAnswer(const std::exception_ptr& failure);

} // namespace Brackwen::Client
