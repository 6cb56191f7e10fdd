/*
 * Keeps whole files in one data folder, which is settled on first use; absolute names bypass it.
 * Write prepares a new file beside the old one and swaps it in by renaming, keeping the old
 * content as a copy. WriteLater hands the same Write to the worker and remembers the newest
 * result, which Finish waits for. Changing the folder and removing a file call Finish first, so
 * queued writing cannot interfere with them.
 */
#include "engine/data/Files.h"

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/Worker.h"

namespace engine {

namespace {

namespace fs = std::filesystem;

constexpr mode_t OwnerOnly = 0600;
const char* const PreviousCopy = ".previous";

// Empty means that no folder has been chosen yet. Being local to the function, the string exists
// whenever it is first asked for, even during static initialization.
std::string& Folder() {
    static std::string folder;
    return folder;
}

std::string UsualFolder() {
    // A relative or empty value is passed over in favour of the home folder.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/')
        return std::string(data) + "/tumblegrove";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/tumblegrove";
}

// Works upwards until it meets a folder that exists, then makes the missing ones on the way back.
// With only /a present, /a/b/c makes b, then c.
bool MakeFolder(const fs::path& folder) {
    std::error_code error;
    if (folder.empty() || fs::is_directory(folder, error)) return true;
    if (!MakeFolder(folder.parent_path())) return false;
    // EEXIST counts as success, as another process may have made the folder since the check above.
    if (mkdir(folder.c_str(), 0700) == 0 || errno == EEXIST) return true;
    Log::ErrorOnce("cannot make the folder {}: {}", folder.string(), std::strerror(errno));
    return false;
}

// Absolute names pass unchanged, which lets WriteLater settle the path early and still call Write.
std::string PathOf(const std::string& name) { return name.starts_with('/') ? name : Files::DataFolder() + "/" + name; }

// Owns one descriptor. Copying is ruled out because two owners would close the same number.
class OpenFile {
public:
    OpenFile(const std::string& path, int flags) : _number(open(path.c_str(), flags | O_CLOEXEC, OwnerOnly)) {}
    ~OpenFile() { Close(); }
    OpenFile(const OpenFile&) = delete;

    explicit operator bool() const { return _number >= 0; }
    bool Write(std::string_view bytes) {
        // The system may take fewer bytes than offered, so the rest is offered again. An
        // interrupted call is repeated; one that takes nothing ends as a failure instead of
        // looping forever.
        while (!bytes.empty()) {
            ssize_t written = write(_number, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            if (written <= 0) return false;
            bytes.remove_prefix(size_t(written));
        }
        return true;
    }
    bool Flush() { return fsync(_number) == 0; }
    bool Close() {
        // The number is given up before closing, so the destructor does nothing after an explicit
        // Close, whose result the caller can check.
        int number = std::exchange(_number, -1);
        return number < 0 || close(number) == 0;
    }

private:
    int _number;
};

// The newest result is enough to wait for, because the worker has one queue and the earlier jobs
// come before it.
std::optional<WorkerResult<bool>> newestWriting;

// The initializer matters here, not the value: it registers Finish for the shutdown phase.
const bool finishesAtTheEnd = [] {
    Loop::Join(Loop::Phase::Shutdown, 100, Files::Finish);
    return true;
}();

// Reads errno, so it must come before any clean-up call that could change it. It returns false so
// that callers can pass the failure straight on.
bool Failed(const std::string& path) {
    Log::ErrorOnce("cannot write {}: {}", path, std::strerror(errno));
    return false;
}

std::optional<std::string> ReadPath(const std::string& path) {
    std::error_code error;
    uintmax_t size = fs::file_size(path, error);
    if (error) return {};
    std::string bytes(size, '\0');
    std::ifstream file(path, std::ios::binary);
    // An empty file gives an empty text, not none. A file that shrank after its size was taken
    // gives none.
    if (!file.read(bytes.data(), std::streamsize(bytes.size()))) return {};
    return bytes;
}

}  // namespace

const std::string& Files::DataFolder() {
    if (Folder().empty()) SetDataFolder(UsualFolder());
    return Folder();
}

void Files::SetDataFolder(std::string folder) {
    // Queued jobs carry full paths into the old folder; they are waited for before the folder
    // changes.
    Finish();
    MakeFolder(folder);
    Folder() = std::move(folder);
}

std::string Files::SharedFolder() {
    fs::path parent = fs::path(DataFolder()).parent_path();
    // From /x/profiles/2 this gives /x; a folder whose parent has another name is itself the
    // shared one.
    return parent.filename() == "profiles" ? parent.parent_path().string() : DataFolder();
}

std::optional<std::string> Files::Read(const std::string& name) { return ReadPath(PathOf(name)); }
std::optional<std::string> Files::ReadPrevious(const std::string& name) {
    return ReadPath(PathOf(name) + PreviousCopy);
}
bool Files::Exists(const std::string& name) { return access(PathOf(name).c_str(), F_OK) == 0; }

bool Files::Write(const std::string& name, std::string_view bytes) {
    std::string path = PathOf(name), fresh = path + ".new", previous = path + PreviousCopy;
    MakeFolder(fs::path(path).parent_path());
    {
        OpenFile file(fresh, O_WRONLY | O_CREAT | O_TRUNC);
        // The content must be on the disk before the rename below, or a power cut could leave the
        // final name on an incomplete file. Closing can report a late error as well, so it is
        // checked too.
        if (!file || !file.Write(bytes) || !file.Flush() || !file.Close()) {
            Failed(path);
            unlink(fresh.c_str());  // on a full disk it would take the last room
            return false;
        }
    }
    // The old file keeps its name until the new one takes it, and its copy until another can. Where it is missing, that
    // copy stays.
    if (Exists(path)) {
        const std::string copy = previous + ".new";
        std::error_code ignored;
        // A leftover from an interrupted run would make the link fail.
        unlink(copy.c_str());
        // A link gives the old content a second name without copying it. When the new file takes
        // over the first name, the old content lives on under the second.
        if (link(path.c_str(), copy.c_str()) != 0) fs::copy_file(path, copy, ignored);  // no links here
        fs::rename(copy, previous, ignored);
        unlink(copy.c_str());  // which stays when both were the same file already
    }
    if (rename(fresh.c_str(), path.c_str()) != 0) return Failed(path);
    // Flushing the folder makes the rename itself last. Its failure does not change the answer, as
    // the new file is already in place.
    OpenFile folder(fs::path(path).parent_path(), O_RDONLY | O_DIRECTORY);
    if (folder) folder.Flush();
    return true;
}

void Files::WriteLater(const std::string& name, std::string bytes) {
    // The path is settled on the calling thread, so the job does not read the shared folder name
    // and a later change of folder cannot redirect it.
    newestWriting = Worker::Run([path = PathOf(name), bytes = std::move(bytes)] { return Write(path, bytes); });
}

void Files::Finish() {
    if (newestWriting) newestWriting->Get();
    newestWriting.reset();
}

bool Files::Append(const std::string& name, std::string_view bytes) {
    std::string path = PathOf(name);
    MakeFolder(fs::path(path).parent_path());
    // Adds to the file in place, without the flush, the swap and the kept copy of Write.
    OpenFile file(path, O_WRONLY | O_CREAT | O_APPEND);
    return (file && file.Write(bytes) && file.Close()) || Failed(path);
}

void Files::SetAside(const std::string& name) {
    std::string path = PathOf(name);
    if (rename(path.c_str(), (path + ".unreadable").c_str()) == 0) Log::Warning("{} was set aside", path);
}

void Files::Remove(const std::string& name) {
    // Otherwise a queued writing could bring the file back after it was removed.
    Finish();
    unlink(PathOf(name).c_str());
    unlink((PathOf(name) + PreviousCopy).c_str());
}

}  // namespace engine
