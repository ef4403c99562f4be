#include "session/chat/ChatFlow.h"

#include "core/config/Json.h"
#include "core/localization/QzLocale.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Device.h"
#include "game/EventDomains.h"
#include "runtime/tasks/Delay.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/frame/TaskExtensions.h"
#include "session/chat/ChatManager.h"
#include "session/online/QzNetworkingExtensions.h"

namespace Brackwen::Client {

static constexpr TimeSpan cRetryDelay = TimeSpan::FromSeconds(5); // after an unanswered request

void ChatFlow::Initialize() {
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &ChatFlow::OnSimulationHosted});
}

void ChatFlow::OnSimulationHosted(const DeferredClient::SimulationHostedEvent& event) {
    const Ref<Container> services = _services.Lock();
    const bool isOnline = services->Resolve<EnginePrefsDrivenConfig>()->ConnectionMode == SessionConnectionMode::Online;
    if (isOnline && event.HostedSim.As<MetaSimulation>()) DeferredClient::ForgetTask(InitializeChatAsync(_services));
}

static Engine::QzHttpRequest RequestForChannel(Container& services) {
    const auto config = [&](std::string_view key) {
        return services.Resolve<Config::QzConfig>()->GetValue<std::string>(key);
    };
    const AuthenticationData account = services.Resolve<MetaSessionProvider>()->Session()->AuthData();
    return {.Url = config("appUrl") + "/game/chat_channel",
            .Method = "POST",
            .Content = Engine::BuildFormURLEncodedContent({{"version", config("bundleVersion")},
                                                           {"platform", config("appPlatform")},
                                                           {"access_token", account.AccessToken},
                                                           {"qzid", std::to_string(account.QzID)},
                                                           {"chat_server", config("chat_server")},
                                                           {"lang", ""}}),
            .Headers = {{"qz-client", config("client")}}};
}

Task<> ChatFlow::InitializeChatAsync(WeakRef<Container> services) {
    const auto clock = services.Lock()->Resolve<IClock>();
    const auto http = services.Lock()->Resolve<Engine::IQzHttpClient>();
    Task<Engine::QzHttpResponse> channelRequest;
    for (;; co_await Delay(*clock, cRetryDelay)) {
        if (!services.IsAlive()) co_return; // the game has restarted
        channelRequest = http->StartRequest(RequestForChannel(*services.Lock()));
        co_await channelRequest.End();
        if (!IsWithoutAnswer(channelRequest.Failure())) break;
    }
    JsonValue reply;
    try {
        reply = JsonValue::Parse(channelRequest.Result().Content);
    } catch (const Engine::QzHttpException& e) {
        QzLogger::LogError("InitializeChatBlock", "Get chat channel  error {0}, error code {1}", e.Message(),
                           e.Response.ResponseCode);
        co_return;
    } catch (const FormatException& e) {
        QzLogger::LogError("InitializeChatBlock", "Get chat channel  error {0}, error code {1}", e.Message(), 200);
        co_return;
    }
    const QzLocale locale = LocalizationUtils::PrefixToLocale(Engine::Device::ThisOne().Language.substr(0, 2));
    if (const Ref<Container> running = services.Lock())
        running->Resolve<ChatManager>()->Initialize(std::string(LocalizationUtils::LocaleToPrefix(locale)),
                                                    Json::GetValue<std::string>(reply, "chan"),
                                                    Json::GetValue<std::string>(reply, "url"));
}

} // namespace Brackwen::Client
