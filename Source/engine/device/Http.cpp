#include "engine/device/Http.h"

#include "engine/device/DiskFullException.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/text/Format.h"
#include "runtime/text/Strings.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <curl/curl.h>
#include <filesystem>
#include <list>
#include <mutex>

namespace Qz::Engine {

namespace {

constexpr std::string_view cUnreserved = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";

std::string Escape(std::string_view text, std::string_view allowed) {
    std::string escaped;
    for (const char character : text)
        if (allowed.find(character) != allowed.npos)
            escaped += character;
        else
            escaped += Format("%{0:X2}", static_cast<uint8_t>(character));
    return escaped;
}

// Escapes characters that aren't allowed in a URL. Characters that are already escaped stay unchanged.
std::string EscapeUrl(std::string_view url) {
    static const std::string sAllowed = std::string(cUnreserved) + ":/?#[]@!$&'()*+,;=%";
    return Escape(url, sAllowed);
}

// A single request and its response.
class Transfer {
public:
    // `wake` is called when the request is cancelled.
    Transfer(QzHttpRequest request, CancellationToken token, std::function<void()> wake)
        : _request(std::move(request)), _token(std::move(token)), _easy(::curl_easy_init()),
          _wake(_token, std::move(wake)) {
        for (const auto& [name, value] : _request.Headers) AddHeader(name + ": " + value);
        AddHeader("Expect:"); // otherwise, large requests would wait for "100 Continue"
        const bool isDownload = !_request.Target.empty();
        const TimeSpan timeout = _request.Timeout.value_or(isDownload ? TimeSpan::Zero : TimeSpan::FromSeconds(30));
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_URL, EscapeUrl(_request.Url).c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_DEFAULT_PROTOCOL, "https"); // otherwise, URLs without a scheme would send tokens unencrypted
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 10L);
        Set(CURLOPT_ACCEPT_ENCODING, "");
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L); // otherwise, ending a request could wait for a DNS timeout
        Set(CURLOPT_CONNECTTIMEOUT, 30L);
        Set(CURLOPT_TCP_KEEPALIVE, 1L);
        Set(CURLOPT_TCP_KEEPIDLE, 30L); // detects connections that were lost when the device changed its network
        Set(CURLOPT_TCP_KEEPINTVL, 10L);
        Set(CURLOPT_TIMEOUT_MS, static_cast<long>(timeout.TotalMilliseconds()));
        Set(CURLOPT_HTTPHEADER, _headers);
        Set(CURLOPT_ERRORBUFFER, _error);
        Set(CURLOPT_HEADERFUNCTION, &ReceiveHeader);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &Receive);
        Set(CURLOPT_WRITEDATA, this);
        if (_request.Method != "GET") {
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.Content.size()));
            Set(CURLOPT_POSTFIELDS, _request.Content.c_str());
            if (_request.Method != "POST") Set(CURLOPT_CUSTOMREQUEST, _request.Method.c_str());
            // If the service has moved, repeats the entire request at its new address, but never unencrypted.
            Set(CURLOPT_POSTREDIR, long{CURL_REDIR_POST_301 | CURL_REDIR_POST_302});
            if (!_request.Url.starts_with("http:")) Set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
        }
        if (isDownload || _request.Method == "GET") { // requests with other methods may be long polls
            Set(CURLOPT_LOW_SPEED_LIMIT, 1L);         // bytes per second
            Set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(_request.MaxSilence.TotalSeconds()));
        }
        if (!isDownload) return;
        std::error_code error;
        std::filesystem::create_directories(std::filesystem::path(_request.Target).parent_path(), error);
        _file = std::fopen(PartPath().c_str(), "wb");
        _isDiskFull = !_file && (errno == ENOSPC || error == std::errc::no_space_on_device);
    }
    ~Transfer() {
        DeletePartFile();
        ::curl_easy_cleanup(_easy);
        ::curl_slist_free_all(_headers);
    }
    Transfer(const Transfer&) = delete;

    CURL* Handle() const noexcept { return _easy; }
    bool IsCancelled() const noexcept { return _token.IsCancellationRequested(); }
    Task<QzHttpResponse> GetTask() const { return _outcome.GetTask(); }
    void Cancel() {
        DeletePartFile();
        _outcome.TrySetCancelled();
    }

    void Finish(CURLcode result) {
        long code = 0;
        ::curl_easy_getinfo(_easy, CURLINFO_RESPONSE_CODE, &code);
        _response.ResponseCode = static_cast<int32_t>(code);
        std::string problem = Publish(result);
        DeletePartFile();
        if (_isDiskFull) return _outcome.SetFailure(std::make_exception_ptr(DiskFullException()));
        if (problem.empty() && (_request.Target.empty() ? code != 200 : code >= 400))
            problem = Format("{0} answered {1}.", _request.Url, code);
        if (problem.empty())
            _outcome.SetResult(std::move(_response));
        else
            _outcome.SetFailure(std::make_exception_ptr(QzHttpException(problem, std::move(_response))));
    }

private:
    template<class T> void Set(CURLoption option, T value) { ::curl_easy_setopt(_easy, option, value); }
    void AddHeader(const std::string& line) { _headers = ::curl_slist_append(_headers, line.c_str()); }
    std::string PartPath() const { return _request.Target + ".part"; }

    // Must be called before the outcome is reported, because the caller may immediately download the same file again.
    void DeletePartFile() {
        if (!_file) return;
        std::fclose(std::exchange(_file, nullptr));
        std::remove(PartPath().c_str());
    }

    // Checks the result, and gives a complete download its final name. Returns an error message, or an empty string.
    std::string Publish(CURLcode result) {
        if (_received > _request.MaxSize)
            return Format("{0} is larger than {1} bytes.", _request.Url, _request.MaxSize);
        if (result != CURLE_OK) return _error[0] ? _error : ::curl_easy_strerror(result);
        if (_request.Target.empty() || _response.ResponseCode >= 400) return {};
        if (_file && std::fflush(_file) == 0 && std::rename(PartPath().c_str(), _request.Target.c_str()) == 0) {
            std::fclose(std::exchange(_file, nullptr));
            return {};
        }
        _isDiskFull |= errno == ENOSPC;
        return _request.Target + " can't be written.";
    }

    static size_t ReceiveHeader(const char* text, size_t, size_t length, Transfer* self) {
        const std::string_view line(text, length);
        if (line.starts_with("HTTP/")) self->_response.Headers.Clear(); // drops the headers of a redirect
        if (const size_t colon = line.find(':'); colon != line.npos)
            self->_response.Headers[ToLower(line.substr(0, colon))] = Trim(line.substr(colon + 1));
        return length;
    }

    static size_t Receive(const char* bytes, size_t, size_t length, Transfer* self) {
        if (const auto& progress = self->_request.Progress) {
            curl_off_t total = 0;
            ::curl_easy_getinfo(self->_easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
            progress->Total = std::max<int64_t>(total, 0);
            progress->Received += static_cast<int64_t>(length);
        }
        self->_received += static_cast<int64_t>(length);
        if (self->_received > self->_request.MaxSize) return 0;
        if (self->_request.Target.empty()) {
            self->_response.Content.append(bytes, length);
            return length;
        }
        const size_t written = self->_file ? std::fwrite(bytes, 1, length, self->_file) : 0;
        self->_isDiskFull |= written < length && errno == ENOSPC;
        return written; // curl ends the transfer if this is less than `length`
    }

    const QzHttpRequest _request;
    const CancellationToken _token;
    const TaskCompletionSource<QzHttpResponse> _outcome;
    QzHttpResponse _response;
    CURL* const _easy;
    curl_slist* _headers = nullptr;
    FILE* _file = nullptr;
    int64_t _received = 0;
    bool _isDiskFull = false;
    char _error[CURL_ERROR_SIZE] = "";
    const CancellationCallback _wake;
};

} // namespace

// All requests of a client, and the thread that runs them.
class HttpClient::Transfers {
public:
    Transfers() {
        [[maybe_unused]] static const CURLcode sIsReady = ::curl_global_init(CURL_GLOBAL_DEFAULT);
        _multi = ::curl_multi_init();
        _thread = std::thread([this] { Run(); });
    }
    ~Transfers() {
        _isStopping = true;
        Wake();
        _thread.join();
        for (const auto* list : {&_running, &_new})
            for (const auto& transfer : *list) transfer->Cancel();
        for (const auto& transfer : _running) ::curl_multi_remove_handle(_multi, transfer->Handle());
        _running.clear(); // before the cleanup, because cancelled requests call Wake()
        _new.clear();
        ::curl_multi_cleanup(_multi);
    }

    Task<QzHttpResponse> Start(QzHttpRequest request, CancellationToken token) {
        auto transfer = std::make_unique<Transfer>(std::move(request), std::move(token), [this] { Wake(); });
        Task<QzHttpResponse> task = transfer->GetTask();
        {
            const std::lock_guard lock(_mutex);
            _new.push_back(std::move(transfer));
        }
        Wake();
        return task;
    }

private:
    using List = std::list<std::unique_ptr<Transfer>>;

    void Wake() noexcept { ::curl_multi_wakeup(_multi); }

    void Run() {
        while (!_isStopping) {
            AddNewTransfers();
            int count = 0;
            ::curl_multi_perform(_multi, &count);
            FinishEnded();
            _running.remove_if([&](const auto& transfer) {
                if (!transfer->IsCancelled()) return false;
                ::curl_multi_remove_handle(_multi, transfer->Handle());
                transfer->Cancel();
                return true;
            });
            ::curl_multi_poll(_multi, nullptr, 0, 60'000, nullptr);
        }
    }
    void AddNewTransfers() {
        const std::lock_guard lock(_mutex);
        for (const auto& transfer : _new) ::curl_multi_add_handle(_multi, transfer->Handle());
        _running.splice(_running.end(), _new);
    }
    void FinishEnded() {
        int left = 0;
        while (const CURLMsg* message = ::curl_multi_info_read(_multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            const CURLcode result = message->data.result;
            const auto ended = std::ranges::find(_running, message->easy_handle, &Transfer::Handle);
            ::curl_multi_remove_handle(_multi, (*ended)->Handle());
            const std::unique_ptr<Transfer> transfer = std::move(*ended);
            _running.erase(ended);
            transfer->Finish(result);
        }
    }

    CURLM* _multi;
    List _running; // only accessed by the thread
    std::mutex _mutex;
    List _new; // guarded by `_mutex`
    std::atomic<bool> _isStopping = false;
    std::thread _thread;
};

HttpClient::HttpClient() : _transfers(std::make_unique<Transfers>()) {}
HttpClient::~HttpClient() = default;

Task<QzHttpResponse> HttpClient::StartRequest(QzHttpRequest request, CancellationToken token) {
    return _transfers->Start(std::move(request), std::move(token));
}

std::string EscapeUrlPart(std::string_view text) { return Escape(text, cUnreserved); }

std::string BuildFormURLEncodedContent(const Dictionary<std::string, std::string>& fields) {
    std::string content;
    for (const auto& [name, value] : fields) {
        if (!content.empty()) content += '&';
        content += Escape(name, cUnreserved);
        if (!value.empty()) content += '=' + Escape(value, cUnreserved);
    }
    return content;
}

} // namespace Qz::Engine
