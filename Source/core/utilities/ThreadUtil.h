#pragma once
// Tags for threads, to find out whether the current thread is a certain one.
//
//     ThreadUtil::ThreadTag tag("RemoteSimProcessing");            // this thread has it to the end of the block
//     if (ThreadUtil::IsTaggedThreadActive("RemoteSimProcessing")) …
//
// A tag belongs to one thread at a time.
#include <string>
#include <string_view>

namespace Qz::Core::ThreadUtil {

bool TagThread(std::string_view tag); // false if the tag is empty, or a thread has it already
bool RemoveTag(std::string_view tag); // false if no thread has it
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
