#include "game/downloads/DownloadContext.h"

#include "expressions/EnumRegistry.h"
#include "serialization/Markup.h"

namespace Brackwen::Sim::Proto {

void Describe(DescriptionOf<DownloadState>& type) {
    using Self = DownloadState;
    type.Mark(Express::EnumRegistryName{"ProtoContentDownload.DownloadState"});
    QZ_ENUMERATORS(None, RemoteDownload, LocalDownload, Unpacking, Done)
}

void IDownloadStatus::Describe(DescriptionOf<IDownloadStatus>& type) {
    type.Property("State", &IDownloadStatus::State);
    type.Property("TotalRemoteBytes", &IDownloadStatus::TotalRemoteBytes);
    type.Property("TotalLocalBytes", &IDownloadStatus::TotalLocalBytes);
    type.Property("RemoteBytesRemaining", &IDownloadStatus::RemoteBytesRemaining);
    type.Property("LocalBytesRemaining", &IDownloadStatus::LocalBytesRemaining);
    type.Property("UnpackRequestsRemaining", &IDownloadStatus::UnpackRequestsRemaining);
}

// Instances of these classes are never serialized, but the types of serialized expressions contain the class names.
void NextDownloadUpdate::Describe(DescriptionOf<NextDownloadUpdate>& type) {
    type.Mark(Serialization::SerializedType());
}
void DownloadContext::Describe(DescriptionOf<DownloadContext>& type) {
    type.Implements<IDownloadStatus>().Mark(Serialization::SerializedType());
    type.Property("Status", &DownloadContext::Status);
    type.Property("MaxUnpackRequests", &DownloadContext::MaxUnpackRequests);
    type.Property("UnpackRequestsAtStateStart", &DownloadContext::UnpackRequestsAtStateStart);

    type.Method("First", &DownloadContext::First, {"updates"});
    type.Method("Last", &DownloadContext::Last, {"updates"});
    type.Method("Next", &DownloadContext::Immediately);
    type.Method("DelayFrames", &DownloadContext::DelayFrames, {"count"});
    using ByWhole = Next (DownloadContext::*)(int32_t) const;
    using ByFraction = Next (DownloadContext::*)(FixedPointNumber) const;
    type.Method("DelayMilliseconds", ByWhole{&DownloadContext::DelayMilliseconds}, {"count"});
    type.Method("DelayMilliseconds", ByFraction{&DownloadContext::DelayMilliseconds}, {"count"});
    type.Method("DelaySeconds", ByWhole{&DownloadContext::DelaySeconds}, {"count"});
    type.Method("DelaySeconds", ByFraction{&DownloadContext::DelaySeconds}, {"count"});
    type.Method("WaitRemoteBytesRemaining", &DownloadContext::WaitRemoteBytesRemaining, {"count"});
    type.Method("WaitLocalBytesRemaining", &DownloadContext::WaitLocalBytesRemaining, {"count"});
    type.Method("WaitUnpackingRequestsRemaining", &DownloadContext::WaitUnpackingRequestsRemaining, {"count"});
    type.Method("Text", +[](const Ref<LocalizedString>& text, const Next& next) { return DownloadText(text, next); },
                {"text", "next"});
    type.Method("Progress",
                +[](FixedPointNumber progress, const Next& next) { return DownloadProgress(progress, next); },
                {"progress", "next"});
}

void DownloadContext::SetStatus(const Ref<IDownloadStatus>& status) {
    _status = status;
    const int32_t requests = status->UnpackRequestsRemaining();
    if (const DownloadState state = status->State(); state != _lastState) {
        _unpackRequestsAtStateStart[state] = requests;
        _lastState = state;
    }
    _maxUnpackRequests = std::max(_maxUnpackRequests, requests);
}

DownloadContext::Next DownloadContext::First(const Array<Next>& updates) const {
    return New<NextDownloadUpdate>([updates](const DownloadContext& context) {
        return std::ranges::any_of(updates, [&](const Next& update) { return update->ShouldUpdate(context); });
    });
}

DownloadContext::Next DownloadContext::Last(const Array<Next>& updates) const {
    return New<NextDownloadUpdate>([remaining = updates](const DownloadContext& context) mutable {
        std::erase_if(remaining, [&](const Next& update) { return update->ShouldUpdate(context); });
        return remaining.empty();
    });
}

DownloadContext::Next DownloadContext::Immediately() const {
    return New<NextDownloadUpdate>([](const DownloadContext&) { return true; });
}

DownloadContext::Next DownloadContext::DelayFrames(int32_t count) const {
    return New<NextDownloadUpdate>([remaining = count](const DownloadContext&) mutable {
        if (remaining < 2) return true;
        --remaining;
        return false;
    });
}

DownloadContext::Next DownloadContext::Delay(TimeSpan delay) const {
    return New<NextDownloadUpdate>(
        [&clock = _clock, end = _clock.Elapsed() + delay](const DownloadContext&) { return clock.Elapsed() >= end; });
}

DownloadContext::Next DownloadContext::WaitRemoteBytesRemaining(int64_t count) const {
    return New<NextDownloadUpdate>([limit = std::max<int64_t>(count, 0)](const DownloadContext& context) {
        return context.RemoteBytesRemaining() <= limit;
    });
}
DownloadContext::Next DownloadContext::WaitLocalBytesRemaining(int64_t count) const {
    return New<NextDownloadUpdate>([limit = std::max<int64_t>(count, 0)](const DownloadContext& context) {
        return context.LocalBytesRemaining() <= limit;
    });
}
DownloadContext::Next DownloadContext::WaitUnpackingRequestsRemaining(int32_t count) const {
    return New<NextDownloadUpdate>([limit = std::max(count, 0)](const DownloadContext& context) {
        return context.UnpackRequestsRemaining() <= limit;
    });
}

} // namespace Brackwen::Sim::Proto
