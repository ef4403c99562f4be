#include "session/online/OnlineSession.h"

#include "core/config/Json.h"
#include "core/events/Publish.h"
#include "core/localization/QzLocale.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Parse.h"
#include "runtime/time/SystemClock.h"

#include <random>

namespace Brackwen::Client {

using Engine::QzHttpException;
using Engine::QzHttpResponse;

static constexpr int32_t cMaxAttempts = 3, cMaxTimeRequests = 4;

std::string InstallId(Engine::Preferences& preferences) {
    static constexpr std::string_view cKey = "install_timestamp";
    std::string id = preferences.GetText(cKey);
    if (!id.empty()) return id;
    std::random_device random;
    for (int32_t part = 0; part < 4; ++part) id += Format("{0:x8}", static_cast<uint32_t>(random()));
    id += Format("@{0}", (SystemClock::Now() - DateTime::UnixEpoch).ticks / TimeSpan::cTicksPerMillisecond);
    preferences.SetText(cKey, id);
    return id;
}

// Returns how far the server's clock is ahead of the device's, or zero if all requests fail. Tries several times,
// because the game isn't playable with the wrong time.
static Task<TimeSpan> MeasureCTOffset(const OnlineLogin& login) {
    for (int32_t tries = 0; tries < cMaxTimeRequests; ++tries) {
        const DateTime sent = login.Clock.UtcNow();
        try {
            const QzHttpResponse reply =
                co_await login.Http->StartRequest({.Url = login.Config->GetValue<std::string>("appUrl") + "/now"});
            const TimeSpan roundTrip = login.Clock.UtcNow() - sent;
            if (roundTrip >= TimeSpan::FromSeconds(5) && login.ReportProblem)
                login.ReportProblem(Format("High latency ({0}) in {1}", roundTrip, "MeasureCTOffset"));
            // No request takes this long, so the phone must have been asleep. If it fell asleep before it sent the
            // request, the offset would include the time asleep.
            if (roundTrip > TimeSpan::FromMinutes(1)) continue;
            if (const auto ticks = TryParse<int64_t>(reply.Content)) co_return TimeSpan{*ticks - sent.Ticks()};
        } catch (const QzHttpException& e) {
            QzLogger::LogWarning("LoginFlow", "The server doesn't say what time it is: {0}", e.Message());
        }
    }
    co_return TimeSpan();
}

// Returns "English" for "en-US", and the code itself for a language that the game doesn't support.
static std::string NameOfLanguage(const std::string& code) {
    Core::QzLocale locale;
    return Core::LocalizationUtils::TryConvertPrefixToLocale(code.substr(0, 2), locale) ? TextOf(locale) : code;
}

static RESTfulConnection::FormFields MakeForm(const OnlineLogin& login, TimeSpan offset) {
    const auto config = [&](std::string_view key) { return login.Config->GetValue<std::string>(key); };
    const std::string installId = InstallId(*login.Preferences);
    const size_t at = installId.find('@');
    const DateTime now = SystemClock::Now();
    const auto minutesBehind = static_cast<int32_t>((now - now.ToLocalTime()).TotalMinutes());
    const JsonValue time = JsonObject{{"offset", offset.ticks}, {"scale", login.TimeScale.ToExactString()}};
    const JsonValue client = JsonObject{{"install_id", installId},
                                        {"version", config("bundleVersion")},
                                        {"device_model", login.Device.Model},
                                        {"platform", config("appPlatform")},
                                        {"environment", config("environment")},
                                        {"language", NameOfLanguage(login.Device.Language)},
                                        {"install_ts", TryParse<int64_t>(installId.substr(at + 1)).value_or(0)}};
    return {{"bundle_id", config("bundleIdentifier")},
            {"version", config("bundleVersion")},
            {"platform", config("appPlatform")},
            {"access_token", login.AuthData.AccessToken},
            {"verify_state", ""},
            {"device_model", login.Device.Model},
            {"device_os", login.Device.System},
            {"lang", ""},
            {"tz_offset", std::to_string(minutesBehind)},
            {"time_coord", time.ToJson()},
            {"client_params", client.ToJson()},
            {"client_user_id", installId.substr(0, at)},
            {"install_id", installId},
            {"adjust_id", login.AttributionId},
            {"apple_adjust_id", ""},
            {"google_adjust_id", login.PlatformAdId},
            {"dynamic_hash", login.DynamicHash},
            {"segmented_info", login.SegmentedInfo}};
}

static Task<QzHttpResponse> RequestSession(const OnlineLogin& login, TimeSpan offset) {
    const std::string url = login.Config->GetValue<std::string>("appUrl") + "/game/create_session";
    std::exception_ptr failure;
    int32_t code = 0;
    try {
        co_return co_await login.Http->StartRequest(
            {.Url = url,
             .Method = "POST",
             .Content = Engine::BuildFormURLEncodedContent(MakeForm(login, offset)),
             .Headers = {{"qz-client", login.Config->GetValue<std::string>("client")}}});
    } catch (const QzHttpException& e) {
        failure = std::current_exception();
        code = e.Response.ResponseCode;
    }
    if (code >= 400) throw CreateSessionException(Format("Create session returned HTTP response code: {0}", code));
    throw CreateSessionException("Failed to create session at url - " + url, failure);
}

static JsonObject ReadReply(const QzHttpResponse& reply) {
    if (reply.Content.empty()) throw CreateSessionException("Server did not provide any content");
    try {
        return JsonValue::Parse(reply.Content).As<JsonObject>();
    } catch (const Exception&) {
        throw CreateSessionException("The server's answer isn't an object.", std::current_exception());
    }
}

static Ref<RESTfulConnection> CreateConnection(const OnlineLogin& login, const std::string& sessionToken,
                                               const QzHttpResponse& reply) {
    const auto config = [&](std::string_view key) { return login.Config->GetValue<std::string>(key); };
    auto connection = New<RESTfulConnection>(login.Http, config("appUrl"));
    connection->Fields = {{"bundle_id", config("bundleIdentifier")},
                          {"version", config("bundleVersion")},
                          {"platform", config("appPlatform")},
                          {"access_token", login.AuthData.AccessToken},
                          {"session_token", sessionToken}};
    connection->Headers = {{"qz-client", config("client")}};
    const std::string* version = reply.Headers.Find("qz-version"); // determines which servers handle later requests
    if (version && !version->empty()) connection->Headers.Add("qz-version", *version);
    return connection;
}

Task<Ref<IMetaServerSession>> CreateOnlineSession(OnlineLogin login) {
    const TimeSpan start = login.Clock.Elapsed();
    const auto report = [&](const char* step) {
        if (login.ReportStep) login.ReportStep(step, login.Clock.Elapsed() - start);
    };
    for (int32_t attempts = 1;; ++attempts) {
        const TimeSpan offset = co_await MeasureCTOffset(login);
        report("measure_ct_offset");
        PublishGlobal(login.Presentation, NextSessionEvent());
        const QzHttpResponse reply = co_await RequestSession(login, offset);
        report("start_request_async");
        const JsonObject content = ReadReply(reply);
        const auto error = Json::GetValue<std::string>(content, "error");
        if (error == "Banned") throw BannedUserException();
        if (error == "Account_Deleted" && attempts < cMaxAttempts) {
            if (login.DeleteCachedAuthData) login.DeleteCachedAuthData();
            login.Preferences->DeleteAll();
            continue;
        }
        if (error == "Account_Deleted")
            QzLogger::LogError("Create Session",
                               "Reach max recurring create session value is 1 but retried {0} times with error string "
                               "{1}",
                               attempts - 1, error);
        else if (!error.empty())
            throw CreateSessionException("Create session returned error string: " + error);
        const auto token = Json::GetValue<std::string>(content, "session_token");
        if (token.empty())
            throw CreateSessionException(Format("Field session_token was missing or invalid. Server response: {0}",
                                                JsonValue(content).ToJson()));
        const auto session = New<RESTfulMetaServerSession>(
            RESTfulMetaServerSession::Services{.Clock = login.Clock,
                                               .Connection = CreateConnection(login, token, reply),
                                               .Config = login.Config,
                                               .AuthData = login.AuthData,
                                               .Content = login.Content,
                                               .Store = login.Store,
                                               .Presentation = login.Presentation,
                                               .Device = login.Device,
                                               .ClientExceptionSalt = token,
                                               .Player = login.Player},
            content);
        report("initialize_from_response");
        co_return session;
    }
}

} // namespace Brackwen::Client
