#pragma once
// Names for threads, to ask whether this is a certain one.
//
//     ThreadUtil::ThreadTag tag("RemoteSimProcessing");            // this thread has it to the end of the block
//     if (ThreadUtil::IsTaggedThreadActive("RemoteSimProcessing")) …
//
// One thread at a time has a tag.
#include <string>
#include <string_view>

namespace Qz::Core::ThreadUtil {

bool TagThread(std::string_view tag); // false if some thread has it, or for an empty one
bool RemoveTag(std::string_view tag); // false if none has
bool IsTaggedThreadActive(std::string_view tag);

class ThreadTag {
public:
    explicit ThreadTag(std::string tag); // InvalidOperationException where TagThread gives false
    ~ThreadTag() { RemoveTag(_tag); }
    ThreadTag(const ThreadTag&) = delete;
    ThreadTag& operator=(const ThreadTag&) = delete;

    const std::string& Tag() const noexcept { return _tag; }

private:
    std::string _tag;
};

} // namespace Qz::Core::ThreadUtil
