#include "engine/device/Files.h"

#include "engine/device/DiskFullException.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

namespace Qz::Engine {

namespace fs = std::filesystem;

namespace {

[[noreturn]] void RaiseFailure(const std::string& path, int error = errno) {
    if (error == ENOSPC) throw DiskFullException(path + " can't be written: Disk full.");
    throw UnwritableFileException(path + " can't be written: " + std::strerror(error) + ".");
}

// A temporary file for the new content of a file. Publish replaces the old file with it. If Publish isn't called, the
// destructor deletes the draft. A draft that was left by a crash is overwritten by the next one.
class Draft {
public:
    explicit Draft(const std::string& path) : _path(path), _name(path + ".draft"), _file(Open(_name)) {
        if (_file < 0) RaiseFailure(path);
    }
    ~Draft() {
        if (!_name.empty()) ::unlink(_name.c_str());
        ::close(_file);
    }
    Draft(const Draft&) = delete;

    bool TrySetAccess(FileAccess access) { return ::fchmod(_file, static_cast<mode_t>(access)) == 0; }
    void Write(std::string_view content) {
        if (::ftruncate(_file, 0) != 0) RaiseFailure(_path);
        while (!content.empty()) {
            const ssize_t written = ::write(_file, content.data(), content.size());
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) RaiseFailure(_path);
            content.remove_prefix(static_cast<size_t>(written));
        }
    }
    void Publish() {
        if (::fsync(_file) != 0 || ::rename(_name.c_str(), _path.c_str()) != 0) RaiseFailure(_path);
        _name.clear();
    }

private:
    // Waits while another Draft has the same path open. Afterwards, the file that was opened here has been renamed or
    // deleted, so a new one is opened.
    static int Open(const std::string& name) {
        for (;;) {
            const int file = ::open(name.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
            if (file < 0) return file;
            struct stat opened = {}, there = {};
            ::flock(file, LOCK_EX);
            if (::fstat(file, &opened) == 0 && ::stat(name.c_str(), &there) == 0 && opened.st_ino == there.st_ino)
                return file;
            ::close(file);
        }
    }

    const std::string _path;
    std::string _name;
    const int _file;
};

// Flushes the folder to disk. Until then, a power failure could undo the renaming of a file.
void SyncFolder(const fs::path& folder) {
    const int file = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY);
    if (file < 0) return;
    ::fsync(file);
    ::close(file);
}

// Throws if the permissions of an old draft can't be set, because it may belong to another user and be readable by
// everyone. If the permissions of a new draft can't be set, the file system doesn't support permissions, and the file
// is written without them.
void Write(const std::string& path, std::string_view content, FileAccess access, bool isNewDraft) {
    const fs::path folder = fs::absolute(path).parent_path();
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) RaiseFailure(folder.string(), error.value());
    Draft draft(path);
    if (!draft.TrySetAccess(access) && !isNewDraft) RaiseFailure(path);
    draft.Write(content);
    draft.Publish();
    SyncFolder(folder);
}

} // namespace

void WriteFileWhole(const std::string& path, std::string_view content, FileAccess access) {
    try {
        Write(path, content, access, false);
    } catch (const UnwritableFileException&) {
        Write(path, content, access, true); // retries, because the old draft is deleted now or the error was temporary
    }
}

std::string JoinBelow(const std::string& root, std::string_view path) {
    const fs::path part(path);
    const bool leadsUp = std::ranges::find(part, fs::path("..")) != part.end();
    const std::string joined = (fs::path(root) / part).lexically_normal().string();
    const bool isName = part.has_filename() && part.filename() != ".";
    if (!isName || leadsUp || part.is_absolute() || path.find('\0') != path.npos)
        throw ArgumentException("\"" + std::string(path) + "\" isn't a path below " + root + ".", "path");
    return joined;
}

std::string InProject(const std::string& path) {
    const fs::path program = fs::read_symlink("/proc/self/exe").parent_path();
    for (fs::path folder : {program, fs::current_path()})
        for (; folder.has_relative_path(); folder = folder.parent_path())
            if (fs::exists(folder / "Data/fonts")) return folder / path;
    throw IOException("The game's Data is missing: it is looked for in " + program.string() + ", in " +
                      fs::current_path().string() + ", and in the folders above them.");
}

} // namespace Qz::Engine
