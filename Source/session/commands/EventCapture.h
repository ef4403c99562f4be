#pragma once
// Captures events until Submit() releases them for playback. Without Submit(), the destructor discards them, because
// the work that caused them has failed.
//
//     EventCapture capture(*capturer);
//     handler->Handle(*command);
//     capture.Submit();
#include "content/Names.h"
#include "screens/frame/EventPlaybackProcessor.h"

namespace Brackwen::Client {

class EventCapture {
public:
    explicit EventCapture(DeferredClient::EventCapturer& capturer) : _capturer(&capturer) { capturer.StartCapture(); }
    ~EventCapture() {
        if (_capturer) _capturer->AbortCapture();
    }
    EventCapture(const EventCapture&) = delete;

    void Submit() { std::exchange(_capturer, nullptr)->StopAndSubmitCapture(); }

private:
    DeferredClient::EventCapturer* _capturer;
};

} // namespace Brackwen::Client
