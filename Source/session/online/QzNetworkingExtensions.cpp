#include "session/online/QzNetworkingExtensions.h"

#include "runtime/tasks/Delay.h"

namespace Brackwen::Client {

Task<Engine::QzHttpResponse> StartRequestWithRetryAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                        Engine::QzHttpRequest request) {
    std::exception_ptr failure;
    for (int32_t retries = 0; retries < 4; ++retries) {
        if (retries > 0) co_await Delay(clock, TimeSpan::FromMilliseconds((retries - 1) * 500));
        try {
            co_return co_await client->StartRequest(request);
        } catch (const Engine::QzHttpException&) {
            failure = std::current_exception();
        }
    }
    throw FetchConfigException("Failed to get API from url - " + request.Url, failure);
}

} // namespace Brackwen::Client
