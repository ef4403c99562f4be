#pragma once
// The context of the expressions with which content describes a running download to the player. Each expression returns
// a text or the value of a progress bar, and the condition on which the next expression replaces it.
//
//     "status_updates": ["Text(^Downloading^, Last([DelaySeconds(3), WaitRemoteBytesRemaining(0)]))",
//                        "Text(^Unpacking {UnpackRequestsRemaining}^, Next())"]
//
//     auto context = New<DownloadContext>(clock);
//     context->SetStatus(progress);                                // whenever the progress changes
//     const auto [text, next] = updates[i]->Evaluate(context);
//     if (next->ShouldUpdate(*context)) ++i;
#include "content/Names.h"
#include "core/localization/LocalizedString.h"
#include "core/numbers/FixedPointNumber.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/time/Clock.h"
#include "runtime/types/Array.h"

namespace Brackwen::Sim::Proto {

enum class DownloadState : int32_t { None, RemoteDownload, LocalDownload, Unpacking, Done };
void Describe(DescriptionOf<DownloadState>& type);

class IDownloadStatus {
public:
    static void Describe(DescriptionOf<IDownloadStatus>& type);

    virtual ~IDownloadStatus() = default;
    virtual DownloadState State() const = 0;
    virtual int64_t TotalRemoteBytes() const = 0;
    virtual int64_t TotalLocalBytes() const = 0;
    virtual int64_t RemoteBytesRemaining() const = 0;
    virtual int64_t LocalBytesRemaining() const = 0;
    virtual int32_t UnpackRequestsRemaining() const = 0;
};

class DownloadContext;

class NextDownloadUpdate final : public Object {
public:
    using Condition = std::function<bool(const DownloadContext& context)>;
    explicit NextDownloadUpdate(Condition condition) : _condition(std::move(condition)) {}
    static void Describe(DescriptionOf<NextDownloadUpdate>& type);

    // Not const, because a condition may count its calls.
    bool ShouldUpdate(const DownloadContext& context) { return _condition(context); }

private:
    Condition _condition;
};

// Forwards to the latest status. SetStatus() must be called first.
class DownloadContext : public Object, public IDownloadStatus {
public:
    using Next = Ref<NextDownloadUpdate>;

    // The clock must outlive the context.
    explicit DownloadContext(const IClock& clock) : _clock(clock) {}
    static void Describe(DescriptionOf<DownloadContext>& type);

    const Ref<IDownloadStatus>& Status() const noexcept { return _status; }
    void SetStatus(const Ref<IDownloadStatus>& status);
    DownloadState State() const override { return _status->State(); }
    int64_t TotalRemoteBytes() const override { return _status->TotalRemoteBytes(); }
    int64_t TotalLocalBytes() const override { return _status->TotalLocalBytes(); }
    int64_t RemoteBytesRemaining() const override { return _status->RemoteBytesRemaining(); }
    int64_t LocalBytesRemaining() const override { return _status->LocalBytesRemaining(); }
    int32_t UnpackRequestsRemaining() const override { return _status->UnpackRequestsRemaining(); }

    int32_t MaxUnpackRequests() const noexcept { return _maxUnpackRequests; }
    // The number of unpack requests that remained when each state began.
    const Dictionary<DownloadState, int32_t>& UnpackRequestsAtStateStart() const { return _unpackRequestsAtStateStart; }

    Next First(const Array<Next>& updates) const; // due when any update is due; later updates aren't evaluated
    Next Last(const Array<Next>& updates) const;  // due when every update has been due at least once
    Next Immediately() const;                     // called "Next()" in the content
    Next DelayFrames(int32_t count) const;
    Next DelayMilliseconds(int32_t count) const { return Delay(TimeSpan::FromMilliseconds(count)); }
    Next DelayMilliseconds(FixedPointNumber count) const { return Delay(TimeSpan::FromMilliseconds(count.ToDouble())); }
    Next DelaySeconds(int32_t count) const { return Delay(TimeSpan::FromSeconds(count)); }
    Next DelaySeconds(FixedPointNumber count) const { return Delay(TimeSpan::FromSeconds(count.ToDouble())); }
    Next WaitRemoteBytesRemaining(int64_t count) const;
    Next WaitLocalBytesRemaining(int64_t count) const;
    Next WaitUnpackingRequestsRemaining(int32_t count) const;

private:
    Next Delay(TimeSpan delay) const;

    const IClock& _clock;
    Ref<IDownloadStatus> _status;
    DownloadState _lastState = DownloadState::None;
    int32_t _maxUnpackRequests = 0;
    Dictionary<DownloadState, int32_t> _unpackRequestsAtStateStart;
};

using DownloadText = std::tuple<Ref<LocalizedString>, Ref<NextDownloadUpdate>>;
using DownloadProgress = std::tuple<FixedPointNumber, Ref<NextDownloadUpdate>>;

} // namespace Brackwen::Sim::Proto
