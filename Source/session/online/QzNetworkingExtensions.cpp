#include "session/online/QzNetworkingExtensions.h"

#include "runtime/tasks/Delay.h"

namespace Brackwen::Client {

Task<Engine::QzHttpResponse> StartRequestWithRetryAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                        Engine::QzHttpRequest request) {
    // Files can be large, and each attempt starts from scratch. Over a slow connection, none would finish within the
    // default timeout.
    if (request.Method == "GET" && !request.Timeout) request.Timeout = TimeSpan::FromSeconds(300);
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

Task<Engine::QzHttpResponse> StartRequestUntilAnsweredAsync(IClock& clock, Ref<Engine::IQzHttpClient> client,
                                                            Engine::QzHttpRequest request) {
    static constexpr TimeSpan cTimeout = TimeSpan::FromSeconds(10), cRetryDelay = TimeSpan::FromSeconds(1);
    for (const TimeSpan start = clock.Elapsed();; co_await Delay(clock, cRetryDelay)) {
        const Task<Engine::QzHttpResponse> sent = client->StartRequest(request);
        co_await sent.End();
        if (!IsWithoutAnswer(sent.Failure()) || clock.Elapsed() - start >= cTimeout) co_return sent.Result();
    }
}

bool IsWithoutAnswer(const std::exception_ptr& failure) {
    if (!failure) return false;
    try {
        std::rethrow_exception(failure);
    } catch (const Engine::QzHttpException& e) {
        constexpr int32_t cNone = 0, cSuccess = 200; // 200 is only a failure if the response was cut off
        constexpr int32_t cBadGateway = 502, cUnavailable = 503, cGatewayTimeout = 504;
        constexpr int32_t cSilent[] = {cNone, cSuccess, cBadGateway, cUnavailable, cGatewayTimeout};
        return std::ranges::find(cSilent, e.Response.ResponseCode) != std::end(cSilent);
    } catch (const Exception& e) {
        return IsWithoutAnswer(e.Cause());
    } catch (...) {
        return false;
    }
}

} // namespace Brackwen::Client
