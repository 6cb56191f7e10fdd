/*
 * Starts another program with its standard output on a pipe, lets the caller wait for a text or
 * read line by line, and kills the program when the object goes. Its error output is dropped.
 */
#pragma once
#include <chrono>
#include <csignal>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

inline double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Follows the link to the real binary, so the path does not depend on the working directory.
inline std::string BesideThisProgram(const std::string& name) {
    return std::filesystem::canonical("/proc/self/exe").parent_path() / name;
}

// Another program; it ends with this object.
class Program {
public:
    explicit Program(const std::vector<std::string>& words) {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        fcntl(ends[0], F_SETFD, FD_CLOEXEC);
        _output = ends[0];
        std::vector<char*> arguments;
        for (const std::string& word : words) arguments.push_back(const_cast<char*>(word.c_str()));
        arguments.push_back(nullptr);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
        posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
        const bool hasStarted = posix_spawnp(&_id, arguments[0], &files, nullptr, arguments.data(), environ) == 0;
        posix_spawn_file_actions_destroy(&files);
        // Without this the pipe would still have a writer here, and reading would never see the
        // end when the program ends.
        close(ends[1]);
        if (!hasStarted) throw std::runtime_error("cannot start " + words[0]);
    }
    ~Program() {
        // Killing alone would leave a zombie; waitpid collects it.
        kill(_id, SIGKILL);
        waitpid(_id, nullptr, 0);
        close(_output);
    }
    Program(const Program&) = delete;

    pid_t Id() const { return _id; }

    // Whether it writes this within some seconds.
    bool WaitFor(std::string_view text, double seconds) {
        std::string written;
        for (const double end = Now() + seconds; Now() < end;) {
            pollfd ready{_output, POLLIN, 0};
            char some[4096];
            if (poll(&ready, 1, 100) <= 0) continue;
            const ssize_t length = read(_output, some, sizeof some);
            if (length <= 0) return false;
            written.append(some, size_t(length));
            if (written.find(text) != written.npos) return true;
            // Keeps a tail as long as the text, so one split over two reads is still found, such
            // as "rea" and then "dy" for "ready".
            written.erase(0, written.size() - std::min(written.size(), text.size()));
        }
        return false;
    }

    // Takes single bytes so that nothing behind the line is swallowed. It blocks without a time
    // limit, and answers an empty string at the end of the output.
    std::string ReadLine() {
        std::string line;
        for (char letter; read(_output, &letter, 1) == 1 && letter != '\n';) line += letter;
        return line;
    }

private:
    pid_t _id = 0;
    int _output = -1;
};
