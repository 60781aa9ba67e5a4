#include "game/net/LocalServer.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <stdexcept>
#include <vector>

extern char** environ;

namespace duskvale {
namespace {

// The first line that the server prints, or less when it ends before.
std::string ReadLine(int pipe) {
    std::string line;
    for (char c; read(pipe, &c, 1) == 1 && c != '\n';) line += c;
    return line;
}

}  // namespace

LocalServer::LocalServer(const Files& files) : files(files) {
    Start();
}

void LocalServer::Start() {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("no pipe to the local server");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, files.log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);

    std::vector<std::string> words = {files.program, "--database", files.database, "--tables", files.tables,
                                      "--rules",     files.rules,  "--port",       port,       "--end-with-parent"};
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    const int failure = posix_spawn(&process, files.program.c_str(), &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    const std::string greeting = "listening on ";
    const std::string line = failure == 0 ? ReadLine(ends[0]) : "";
    close(ends[0]);
    if (line.rfind(greeting, 0) != 0) {
        if (failure == 0) waitpid(process, nullptr, 0);
        process = 0;
        throw std::runtime_error("the local server did not start; see " + files.log);
    }
    address = line.substr(greeting.size());
    const std::size_t colon = address.rfind(':');
    port = address.substr(colon + 1, address.find('/', colon) - colon - 1);
}

bool LocalServer::HasEnded() {
    return process == 0 || waitpid(process, nullptr, WNOHANG) != 0;
}

void LocalServer::KeepAlive() {
    if (HasEnded()) Start();
}

void LocalServer::Stop() {
    if (HasEnded()) return;
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
    process = 0;
}

LocalServer::~LocalServer() {
    Stop();
}

}  // namespace duskvale
