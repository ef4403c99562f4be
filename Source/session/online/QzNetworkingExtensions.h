#pragma once
// Functions that retry failed requests. Use them only for requests that the client can't do without, and that do no
// harm if the server receives them twice.
//
//     const QzHttpResponse manifest = co_await StartRequestWithRetryAsync(clock, http, {.Url = url});
#include "content/Names.h"
#include "engine/device/Http.h"
#include "runtime/time/Clock.h"

namespace Brackwen::Client {

QZ_EXCEPTION(FetchConfigException, Exception, "Failed to get API");

// Sends the request up to four times, with pauses of 1.5 seconds in total, and then throws FetchConfigException. Each
// attempt of a GET request may take five minutes, because files can be large, unless the request sets a timeout.
Task<Engine::QzHttpResponse> StartRequestWithRetryAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                        Engine::QzHttpRequest request);

// Retries the request for up to ten seconds if there is no answer, and then throws the QzHttpException of the last
// attempt.
Task<Engine::QzHttpResponse> StartRequestUntilAnsweredAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                            Engine::QzHttpRequest request);

// Returns whether a request has failed because of the network: there was no response, the response was incomplete, or a
// gateway couldn't reach the server. `failure` is the request's exception, or one that it has caused.
bool IsWithoutAnswer(const std::exception_ptr& failure);

} // namespace Brackwen::Client
