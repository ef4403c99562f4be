#pragma once
// Tags that identify threads. Use them to check whether code runs on a specific thread.
//
//     ThreadUtil::ThreadTag tag("RemoteSimProcessing");            // tags this thread until the end of the block
//     if (ThreadUtil::IsTaggedThreadActive("RemoteSimProcessing")) …
//
// A tag belongs to one thread at a time.
#include <string>
#include <string_view>

namespace Qz::Core::ThreadUtil {

bool TagThread(std::string_view tag); // returns false if the tag is empty or already in use
bool RemoveTag(std::string_view tag); // returns false if no thread has the tag
bool IsTaggedThreadActive(std::string_view tag);

class ThreadTag {
public:
    explicit ThreadTag(std::string tag); // throws InvalidOperationException if TagThread returns false
    ~ThreadTag() { RemoveTag(_tag); }
    ThreadTag(const ThreadTag&) = delete;
    ThreadTag& operator=(const ThreadTag&) = delete;

    const std::string& Tag() const noexcept { return _tag; }

private:
    std::string _tag;
};

} // namespace Qz::Core::ThreadUtil
