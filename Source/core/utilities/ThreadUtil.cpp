#include "core/utilities/ThreadUtil.h"

#include "runtime/Exception.h"

#include <map>
#include <mutex>
#include <thread>

namespace Qz::Core::ThreadUtil {

namespace {

struct Tags {
    std::mutex lock;
    std::map<std::string, std::thread::id, std::less<>> threads;
};
Tags& GetTags() {
    static Tags tags;
    return tags;
}

} // namespace

bool TagThread(std::string_view tag) {
    Tags& tags = GetTags();
    std::lock_guard guard(tags.lock);
    return !tag.empty() && tags.threads.emplace(tag, std::this_thread::get_id()).second;
}

bool RemoveTag(std::string_view tag) {
    Tags& tags = GetTags();
    std::lock_guard guard(tags.lock);
    const auto entry = tags.threads.find(tag);
    if (entry == tags.threads.end()) return false;
    tags.threads.erase(entry);
    return true;
}

bool IsTaggedThreadActive(std::string_view tag) {
    Tags& tags = GetTags();
    std::lock_guard guard(tags.lock);
    const auto entry = tags.threads.find(tag);
    return entry != tags.threads.end() && entry->second == std::this_thread::get_id();
}

ThreadTag::ThreadTag(std::string tag) : _tag(std::move(tag)) {
    if (!TagThread(_tag)) throw InvalidOperationException("tag cannot be null or already in use");
}

} // namespace Qz::Core::ThreadUtil
